#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/engine/resource_manager.h"
#include "framework/core/threading/objects_pool.h"
#include "platform/scene/handle.h"

namespace Ostrel::Vantic {

// Keeps copies of one template object for reuse. Copies that aren't in use are inactive.
class IPrefabPool {
 public:
  using GameObject = Platform::GameObject;
  using Objects = std::vector<Platform::Handle<GameObject>>;

  virtual ~IPrefabPool() = default;

  // The template's instance id, or 0 if there is no template.
  virtual int32_t ID() const = 0;
  virtual const std::string& Name() const = 0;
  virtual bool IsValid() const = 0;

  // Returns null if there is no free copy and none can be created. The returned copy is inactive if
  // it was used before or was created by WarmUp.
  virtual GameObject* GetOrCreate(GameObject* parent = nullptr) = 0;
  virtual void Return(GameObject* object) = 0;
  virtual void ReturnAll() = 0;
  // Destroys the pool with all copies, including those in use.
  virtual void DestroyPool() = 0;
  // Creates copies in advance until `amount` exist, including those in use.
  virtual void WarmUp(uint32_t amount) = 0;
  virtual Objects GetDispatchedObjects() const = 0;
  virtual void DestroyFreeInstancesToValue(uint32_t value) = 0;
  virtual void SetOnDestroyPoolAction(Base::Callback<void()> action) = 0;
};

// Is notified when a pool is destroyed.
class IPrefabPoolDestroyer : public Base::Living {
 public:
  virtual ~IPrefabPoolDestroyer() = default;
  virtual void DestroyPool(int32_t id) = 0;
};

class PrefabPool final : public IPrefabPool, public std::enable_shared_from_this<PrefabPool> {
 public:
  PrefabPool(GameObject* prefab, GameObject* poolParent,
             std::shared_ptr<Core::IOstrelLogger> logger,
             std::shared_ptr<ResourceManager> resourceManager, IPrefabPoolDestroyer* destroyer,
             std::string name);

  static int32_t GenerateID(const GameObject* prefab);

  int32_t ID() const override { return _id; }
  const std::string& Name() const override { return _name; }
  bool IsValid() const override { return _id != 0; }
  GameObject* GetOrCreate(GameObject* parent) override;
  void Return(GameObject* object) override;
  void ReturnAll() override;
  void DestroyPool() override;
  void WarmUp(uint32_t amount) override;
  Objects GetDispatchedObjects() const override;
  void DestroyFreeInstancesToValue(uint32_t value) override;
  void SetOnDestroyPoolAction(Base::Callback<void()> action) override;

 private:
  using Object = Platform::Handle<GameObject>;

  void InstantiatePool();
  Object InstantiateObject();
  void BeforeObjectReturn(const Object& object);

  const int32_t _id;
  const std::string _name;
  const Object _template;
  const Object _poolParent;
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<ResourceManager> _resourceManager;
  const Base::Weak<IPrefabPoolDestroyer> _destroyer;
  std::optional<Core::Utils::ObjectsPool<Object>> _pool;
  Base::Callback<void()> _onDestroyAction;
  bool _deactivateOnInstantiate = false;
  bool _isDestroyed = false;
};

}  // namespace Ostrel::Vantic
