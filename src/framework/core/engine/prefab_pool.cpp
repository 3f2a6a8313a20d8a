/*
 * Lends out copies of a template object and takes them back. The bookkeeping is done by an
 * ObjectsPool, which InstantiatePool supplies with callbacks to create, destroy, check and put
 * away a copy. WarmUp fills it in advance, and DestroyPool empties it, runs the destroy action and
 * reports the id to the destroyer. For a null template, `_pool` stays empty, and the methods that
 * need it do nothing or log a warning.
 */
#include "framework/core/engine/prefab_pool.h"

#include <utility>

#include "base/format.h"
#include "framework/core/engine/game_object_extensions.h"

namespace Ostrel::Vantic {

PrefabPool::PrefabPool(GameObject* prefab, GameObject* poolParent,
                       std::shared_ptr<Core::IOstrelLogger> logger,
                       std::shared_ptr<ResourceManager> resourceManager,
                       IPrefabPoolDestroyer* destroyer, std::string name)
    : _id(GenerateID(prefab)),
      _name(std::move(name)),
      _template(prefab),
      _poolParent(poolParent),
      _logger(std::move(logger)),
      _resourceManager(std::move(resourceManager)),
      _destroyer(destroyer) {
  // A null template gives id 0, and `_pool` then remains empty for good.
  if (!IsValid()) return;
  InstantiatePool();
  _logger->Info("not initialized pool", poolParent);
}

int32_t PrefabPool::GenerateID(const GameObject* prefab) {
  return prefab ? prefab->InstanceId() : 0;
}

void PrefabPool::InstantiatePool() {
  _logger->Info(Base::Format("initializing prefab pool, id {0}", _id));
  // The callbacks capture `this`, so the PrefabPool must stay at the same address as long as
  // `_pool` exists. The third callback lets the ObjectsPool recognise copies that were destroyed
  // elsewhere.
  _pool.emplace(
      _logger, [this] { return InstantiateObject(); },
      [this](const Object& object) { _resourceManager->Destroy(object.Get()); },
      [](const Object& object) { return !GameObjectExtensions::DestroyedOrNull(object); },
      [this](const Object& object) { BeforeObjectReturn(object); });
}

PrefabPool::Object PrefabPool::InstantiateObject() {
  // The template can be destroyed while the pool lives on. GetOrCreate then logs a warning and
  // returns null.
  if (!_template) return nullptr;
  GameObject& copy = _resourceManager->Instantiate(*_template, _poolParent.Get());
  if (_deactivateOnInstantiate) copy.SetActive(false);
  return &copy;
}

// Hides the copy before moving it, so that it isn't seen under the pool's parent. The parent is
// set only if it differs, which spares copies that never left.
void PrefabPool::BeforeObjectReturn(const Object& object) {
  GameObjectExtensions::ChangeActive(object, false);
  if (object->Parent() != _poolParent.Get()) object->SetParent(_poolParent.Get());
}

Platform::GameObject* PrefabPool::GetOrCreate(GameObject* parent) {
  if (!_pool) {
    _logger->Warning(Base::Format(
        "Can't get or create instance from pool id: {0} because {1} is null", _id, "_pool"));
    return nullptr;
  }
  GameObject* const object = _pool->GetOrCreate().Get();
  if (!object) {
    _logger->Warning(Base::Format(
        "Can't get or create instance from pool id: {0} because returned instance is null", _id));
    return nullptr;
  }
  // Without `parent`, the copy stays where it is, which is under the pool's parent for a new or
  // returned one. Its active state isn't changed here, so callers have to activate it themselves
  // if needed.
  if (parent && object->Parent() != parent) object->SetParent(parent);
  return object;
}

void PrefabPool::Return(GameObject* object) {
  if (object && _pool) _pool->Return(object);
}

void PrefabPool::ReturnAll() {
  if (_pool) _pool->ReturnAll();
}

void PrefabPool::DestroyPool() {
  // Keeps this pool alive if all other owners release it during the calls below.
  const auto self = weak_from_this().lock();
  if (_pool) _pool->ClearAll();
  // A second call ends here. Otherwise, it could remove a new pool for the same template from
  // `_destroyer`.
  if (std::exchange(_isDestroyed, true)) return;
  if (_onDestroyAction) _onDestroyAction();
  _logger->Info(Base::Format("destroying pool id: {0}", _id));
  // `_destroyer` is a weak reference, so a pool that outlives its destroyer skips this step.
  if (_destroyer) _destroyer->DestroyPool(_id);
}

// `amount` is a total, not an increase: with 3 free copies and 2 in use, WarmUp(10) creates 5 and
// WarmUp(5) creates none.
void PrefabPool::WarmUp(uint32_t amount) {
  if (amount == 0) return;
  if (!_pool) return _logger->Warning("cannot warmup pool, ObjectPool is null");
  const size_t free = _pool->FreeItemsCount();
  const size_t dispatched = _pool->DispatchedItemsCount();
  const size_t existing = free + dispatched;
  if (amount <= existing) {
    _logger->Info(Base::Format("skipping warm up amount {0}, objects already created, free={1} "
                               "dispatched={2}",
                               amount, free, dispatched),
                  _template.Get());
    return;
  }
  // Copies made in advance must start inactive, whereas GetOrCreate creates them in the template's
  // state. The previous setting is put back afterwards.
  const bool deactivated = std::exchange(_deactivateOnInstantiate, true);
  // `existing` is less than `amount` here, so the cast loses nothing and the subtraction can't
  // wrap around.
  const uint32_t added = _pool->WarmUp(amount - static_cast<uint32_t>(existing));
  _deactivateOnInstantiate = deactivated;
  _logger->Info(Base::Format("warm up pool, amount: {0} (current:{1})", added, existing),
                _template.Get());
}

IPrefabPool::Objects PrefabPool::GetDispatchedObjects() const {
  return _pool ? _pool->GetDispatchedObjects() : Objects();
}

// Concerns free copies only; those in use are left alone.
void PrefabPool::DestroyFreeInstancesToValue(uint32_t value) {
  if (!_pool) {
    return _logger->Warning("cannot destroy free instances to value, because ObjectPool is null");
  }
  _pool->TrimFreeInstancesToValue(value);
}

void PrefabPool::SetOnDestroyPoolAction(Base::Callback<void()> action) {
  _onDestroyAction = std::move(action);
}

}  // namespace Ostrel::Vantic
