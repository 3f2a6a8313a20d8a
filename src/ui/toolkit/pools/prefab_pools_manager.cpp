#include "ui/toolkit/pools/prefab_pools_manager.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "base/format.h"
#include "framework/core/engine/prefab_pool.h"
#include "framework/core/engine/prefabs_pools.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<PrefabPoolsManager, PrefabPoolsManagerService, PrefabsPoolInitializer>
    registered;

}  // namespace

void PrefabPoolsManager::CustomAwake() {
  SceneObject::CustomAwake();
  if (!_initOnAwake) return;
  Clear();
  Init();
}

void PrefabPoolsManager::Init() {
  for (const PoolConfig& config : _poolConfigs) {
    const Pool pool = CreatePool(config);
    if (pool && std::ranges::find(_pools, pool) == _pools.end()) _pools.push_back(pool);
  }
}

void PrefabPoolsManager::Clear() {
  for (const Pool& pool : std::exchange(_pools, {}))
    pool->DestroyPool();
  for (const Pool& pool : std::exchange(_temporaryPools, {}))
    pool->DestroyPool();
}

PrefabPoolsManager::Pool PrefabPoolsManager::CreatePool(const PoolConfig& config) {
  Platform::GameObject* const parent =
      config.PoolParent ? config.PoolParent.Get() : _rootForPools.Get();
  const Pool pool =
      Services().PrefabsPools()->InstantiatePool(config.Template.Get(), parent, config.PoolName);
  if (!pool || !pool->IsValid()) return nullptr;
  pool->WarmUp(config.WarmUpCount);
  return pool;
}

template <class Test>
PrefabPoolsManager::Pool PrefabPoolsManager::Find(const Test& test) const {
  for (const auto* const pools : {&_pools, &_temporaryPools}) {
    const auto found = std::ranges::find_if(
        *pools, [&](const Pool& pool) { return pool->IsValid() && test(*pool); });
    if (found != pools->end()) return *found;
  }
  return nullptr;
}

PrefabPoolsManager::Pool PrefabPoolsManager::GetPool(std::string_view poolName) {
  if (poolName.empty()) {
    GLog::Error("cannot get prefabs pool with empty name");
    return nullptr;
  }
  const Pool pool = Find([&](const auto& each) { return each.Name() == poolName; });
  if (!pool) GLog::Error("Can't find pool with name: " + std::string(poolName), this);
  return pool;
}

PrefabPoolsManager::Pool PrefabPoolsManager::GetPool(Platform::GameObject* objectTemplate,
                                                     uint32_t warmUpCount) {
  if (!objectTemplate) {
    GLog::Error("Can't get pool with null game object");
    return nullptr;
  }
  const int32_t id = Ostrel::Vantic::PrefabPool::GenerateID(objectTemplate);
  if (const Pool known = Find([&](const auto& each) { return each.ID() == id; })) return known;
  const std::string name = "TEMPORARY_" + objectTemplate->Name();
  GLog::Info("Create temporary pool with name: " + name);
  const Pool pool = CreatePool({name, objectTemplate, nullptr, warmUpCount});
  if (pool) _temporaryPools.push_back(pool);
  return pool;
}

void PrefabPoolsManager::DestroyPool(const Pool& pool) {
  if (!pool) return;
  const Pool destroyed = pool;  // a copy, since `pool` may refer to an entry that is erased below
  std::erase(_pools, destroyed);
  std::erase(_temporaryPools, destroyed);
  destroyed->DestroyPool();
}

void PrefabPoolsManager::UnloadUnusedAssets() {
  UnloadTemporaryPools();
  TrimStandardPools();
}

void PrefabPoolsManager::UnloadTemporaryPools() {
  const std::vector<Pool> pools = _temporaryPools;
  for (const Pool& pool : pools) {
    const size_t inUse = pool->GetDispatchedObjects().size();
    if (inUse == 0) {
      DestroyPool(pool);
    } else {
      GLog::Error(
          Base::Format("Pool with name: {0} is still in use. {1} can't destroy it because "
                       "there are dispatched objects: {2}",
                       pool->Name(), "PrefabPoolsManager", inUse));
    }
  }
}

void PrefabPoolsManager::TrimStandardPools() {
  for (const PoolConfig& config : _poolConfigs) {
    const auto pool = std::ranges::find_if(_pools, [&](const Pool& each) {
      return each->IsValid() && each->Name() == config.PoolName;
    });
    if (pool != _pools.end()) (*pool)->DestroyFreeInstancesToValue(config.WarmUpCount);
  }
}

void PrefabPoolsManager::PoolConfig::Describe(Platform::Fields& fields) {
  fields(FIELDS(PoolName, WarmUpCount));
  fields.Optional(FIELDS(Template, PoolParent));
}

void PrefabPoolsManager::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_initOnAwake, _rootForPools));
  fields.Optional(FIELDS(_poolConfigs));
}

void PrefabPoolsManagerService::CustomAwake() {
  SceneObject::CustomAwake();
  // There are no services yet if a developer has started the game in this scene. `BootSceneGuard`
  // then loads the boot scene, and later this scene again.
  auto* const services = ServiceLocator();
  if (!services || !_manager) return;
  services->SetPrefabPoolsManager(_manager.Get());
  _manager->Init();
}

void PrefabPoolsManagerService::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_manager));
}

void PrefabsPoolInitializer::CustomAwake() {
  SceneObject::CustomAwake();
  Initialize();
}

void PrefabsPoolInitializer::Initialize() {
  if (_pool) return;
  GLog::Info("initialize prefab pool: " + _name, this);
  _pool = Services().PrefabsPools()->InstantiatePool(_template.Get(), _poolParent.Get(), _name);
  if (_pool) _pool->WarmUp(_warmUpCount);
}

void PrefabsPoolInitializer::OnDestroyed() {
  if (const auto pool = std::exchange(_pool, nullptr)) pool->DestroyPool();
}

void PrefabsPoolInitializer::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_name, _warmUpCount));
  fields.Optional(FIELDS(_template, _poolParent));
}

}  // namespace Brannick::Ui
