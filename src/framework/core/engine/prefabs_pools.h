#pragma once

#include <memory>
#include <string>

#include "base/ordered_map.h"
#include "framework/core/engine/prefab_pool.h"

namespace Ostrel::Vantic {

// The pools of one run of the game, one for each template.
class PrefabsPools final : public IPrefabPoolDestroyer {
 public:
  PrefabsPools(std::shared_ptr<Core::IOstrelLogger> logger,
               std::shared_ptr<ResourceManager> resourceManager);

  // Returns the pool for copies of `prefab`, and creates it if necessary. Returns null if `prefab`
  // is null. Unused copies are children of `poolParent`.
  std::shared_ptr<IPrefabPool> InstantiatePool(Platform::GameObject* prefab,
                                               Platform::GameObject* poolParent, std::string name);
  // Called when a pool is destroyed. Removes it from the list of pools.
  void DestroyPool(int32_t id) override;

 private:
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  const std::shared_ptr<ResourceManager> _resourceManager;
  Base::OrderedMap<int32_t, std::shared_ptr<IPrefabPool>> _pools;
};

}  // namespace Ostrel::Vantic
