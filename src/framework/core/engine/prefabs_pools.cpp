/*
 * Keeps one pool for each template, under the template's instance id. Each new pool gets this
 * object as its destroyer, so destroying the pool leads back to DestroyPool here, which removes
 * the entry. The next request for that template then creates a new pool.
 */
#include "framework/core/engine/prefabs_pools.h"

#include <utility>

namespace Ostrel::Vantic {

PrefabsPools::PrefabsPools(std::shared_ptr<Core::IOstrelLogger> logger,
                           std::shared_ptr<ResourceManager> resourceManager)
    : _logger(std::move(logger)), _resourceManager(std::move(resourceManager)) {}

std::shared_ptr<IPrefabPool> PrefabsPools::InstantiatePool(Platform::GameObject* prefab,
                                                           Platform::GameObject* poolParent,
                                                           std::string name) {
  if (!prefab) return nullptr;
  const int32_t id = PrefabPool::GenerateID(prefab);
  // For a known template, `poolParent` and `name` are ignored, and the pool keeps those from its
  // creation.
  if (const auto* present = _pools.Find(id)) {
    _logger->Info("prefabs pool already initialized");
    return *present;
  }
  const auto pool = std::make_shared<PrefabPool>(prefab, poolParent, _logger, _resourceManager,
                                                 this, std::move(name));
  if (!pool->IsValid()) {
    _logger->Error("cannot generate prefab pool");
    return nullptr;
  }
  _pools.Set(id, pool);
  return pool;
}

void PrefabsPools::DestroyPool(int32_t id) {
  // Gives up only this map's share of the pool; other owners can still hold it.
  _pools.Remove(id);
}

}  // namespace Ostrel::Vantic
