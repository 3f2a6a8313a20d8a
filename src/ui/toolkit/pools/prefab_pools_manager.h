#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {
class IPrefabPool;
}
namespace Platform {
class GameObject;
}

namespace Brannick::Ui {

// The pools of a scene: those that it lists, and temporary ones that are created on request.
class PrefabPoolsManager : public SceneObject {
 public:
  using Pool = std::shared_ptr<Ostrel::Vantic::IPrefabPool>;

  struct PoolConfig {
    std::string PoolName;
    Platform::Handle<Platform::GameObject> Template;
    Platform::Handle<Platform::GameObject> PoolParent;  // if unset, `_rootForPools`
    uint32_t WarmUpCount = 0;  // created in advance, and kept when the pools are trimmed

    void Describe(Platform::Fields& fields);
  };

  // This function and the next one return null and log an error if they fail. If a template has no
  // pool, a temporary one is created.
  Pool GetPool(std::string_view poolName);
  Pool GetPool(Platform::GameObject* objectTemplate, uint32_t warmUpCount);
  void DestroyPool(const Pool& pool);

  void Init();
  void Clear();

  void UnloadUnusedAssets();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Pool CreatePool(const PoolConfig& config);
  template <class Test>
  Pool Find(const Test& test) const;
  void UnloadTemporaryPools();
  void TrimStandardPools();

  bool _initOnAwake = true;
  Platform::Handle<Platform::GameObject> _rootForPools;
  std::vector<PoolConfig> _poolConfigs;

  // Set at run time, not by layouts.
  std::vector<Pool> _pools;
  std::vector<Pool> _temporaryPools;
};

// Makes its manager the game's `PrefabPoolsManager`.
class PrefabPoolsManagerService : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  Platform::Handle<PrefabPoolsManager> _manager;
};

// A pool that a scene needs from the start.
class PrefabsPoolInitializer : public SceneObject {
 public:
  const PrefabPoolsManager::Pool& Pool() const { return _pool; }
  void Initialize();

  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  std::string _name;
  Platform::Handle<Platform::GameObject> _template;
  Platform::Handle<Platform::GameObject> _poolParent;
  uint32_t _warmUpCount = 0;

  // Set at run time, not by layouts.
  PrefabPoolsManager::Pool _pool;
};

}  // namespace Brannick::Ui
