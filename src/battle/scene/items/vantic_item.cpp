/*
 * Binds a pooled view to an item and its slot, and releases it again. Init resets what the last
 * use left behind and subscribes the behaviours, which then play the item's commands. Retire ends
 * the subscriptions while a last animation may still run, and ReturnToPool clears the item and
 * hands the object back. Init adds the view to the grid's cache and Retire removes it, so
 * SetSortingOrder compares a view only with those in use.
 */
#include "battle/scene/items/vantic_item.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "battle/engine/grid/items.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/items/item_behaviours.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "framework/core/engine/prefab_pool.h"
#include "framework/services/assets/asset_handle.h"
#include "model/events/event_data.h"
#include "model/events/events.h"
#include "model/items/item_template.h"
#include "platform/animation/animator.h"
#include "platform/animation/tween.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/scene/game_object.h"
#include "platform/scene/transform.h"
#include "ui/toolkit/assets/safe_asset_loader.h"

namespace Brannick::BattleScene {

namespace {

const Platform::Registered<VanticItemBase> registered;

}  // namespace

void VanticItemBase::CustomAwake() {
  SceneObject::CustomAwake();
  _behaviourComponents = Object().GetAll<IVanticItemBehaviour>();
  _itemDestroyBehaviours = Object().GetAll<IVanticItemDestroyBehaviour>();
  _picture = Object().GetInChildren<VanticItemPicture>(true);
  _animator = Object().Get<Platform::Animator>();
}

// Called when the board becomes visible again. If the view was playing its last animation when
// another screen hid the board, it now returns to its pool.
void VanticItemBase::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (_isRetired) ReturnToPool();
}

void VanticItemBase::Init(Battle::ItemBase& item, Place place) {
  _item = &item;
  _place = std::move(place);
  _mover = nullptr;
  _isRetired = false;
  Platform::Tween::KillAllOf(Transform());  // stops an earlier flight to a counter
  // The pool may have changed the local scale, because it preserves the view's size in world space.
  Transform().SetLocalScale({1, 1, 1});
  // The last use may have left the picture in the middle of a movement.
  Platform::Transform& picture = _picture->Transform();
  Platform::Tween::KillAllOf(picture);
  picture.SetLocalPosition({});
  picture.SetLocalRotation(0);
  picture.SetLocalScale({1, 1, 1});
  _picture->SetAlpha(1);
  ShowItem(*_picture, item, VanticGrid().VanticGameController());
  _picture->SetIcon(Battle::BombIconType::NoBomb);
  _picture->SetHighlight(false);
  const Platform::Vector2 at = PlaceOf(*this, Position());
  Transform().SetLocalPosition({at.X, at.Y, 0});
  for (IVanticItemBehaviour* const behaviour : _behaviourComponents)
    behaviour->Init(*this);
  VanticGrid().AddVanticItemToCache(*this);
  if (!_place.InstantShow) _animator->SetTrigger("ShowAnimation");
  SetSortingOrder();
}

void VanticItemBase::InitWithMove(Battle::ItemBase& item, Place place, Platform::Vector2 offset) {
  Init(item, std::move(place));
  const Platform::Vector2 end = PlaceOf(*this, Position());
  // Init has put the view in its slot. The shift must come before the movement, which starts at
  // the current position: an end of (50, 200) and an offset of (0, 100) give a start at (50, 300).
  Transform().SetLocalPosition({end.X + offset.X, end.Y + offset.Y, 0});
  if (auto* const move = Object().Get<MoveItemBehaviour>()) move->Move(end);
}

// ReturnToPool calls this even if the view has retired before, so both steps must tolerate a
// repeat.
void VanticItemBase::Retire() {
  _isRetired = true;
  if (_place.Grid) _place.Grid->RemoveVanticItemFromCache(*this);
  for (IVanticItemBehaviour* const behaviour : _behaviourComponents)
    behaviour->Leave();
}

void VanticItemBase::ReturnToPool() {
  // Taking the pool out of _place turns a second call into a no-op. The local pointer keeps the
  // pool alive until Return is done.
  const Pool pool = std::exchange(_place.PrefabPool, nullptr);
  if (!pool) return;  // the view is already back in its pool
  // Deactivation can end running animations, whose handlers still use the item and the grid, so
  // _item is cleared only afterwards.
  Object().SetActive(false);
  Retire();
  _item = nullptr;
  pool->Return(&Object());
}

VanticItemPicture& VanticItemBase::Picture() const {
  return *_picture;
}
Platform::Animator& VanticItemBase::Animator() const {
  return *_animator;
}

// Also true for a view without such behaviours, because all_of accepts an empty list.
bool VanticItemBase::IsDestroyAnimationEnded() const {
  return std::ranges::all_of(_itemDestroyBehaviours,
                             &IVanticItemDestroyBehaviour::IsDestroyAnimationEnded);
}

// Covers only MoveItemBehaviour: a view in a reshuffle or a merge doesn't count as moving.
bool VanticItemBase::IsMoving() const {
  const auto* const move = Object().Get<MoveItemBehaviour>();
  return move && !move->IsAnimationEnded();
}

void VanticItemBase::SetSortingOrder() {
  if (!_item) return;
  size_t next = Object().Parent()->ChildCount();  // sibling index of the first view above this one
  for (const VanticItemBase* const other : VanticGrid().CachedItems()) {
    if (DrawOrder() < other->DrawOrder()) next = std::min(next, other->Object().SiblingIndex());
  }
  // If this view lies below `next`, taking it out shifts the views after it down by one. In A,
  // this, B, C with C as the first view above, `next` is 3 and the new index is 2, which gives A,
  // B, this, C.
  Object().SetSiblingIndex(Object().SiblingIndex() < next ? next - 1 : next);
}

std::pair<int32_t, bool> VanticItemBase::DrawOrder() const {
  // The row counts first, then the overlay flag: (2, false) < (2, true) < (3, false). Each cached
  // view needs an item here, so a view must leave the cache before its _item is cleared.
  return {Position().Y, _item->GetLayer() > Battle::GridLayers::Items};
}

void VanticItemBase::SetGrayscale(float amount) {
  _picture->SetGrayscale(amount);
}
void VanticItemBase::SetHighlight(bool isHighlighted) {
  _picture->SetHighlight(isHighlighted);
}

void ShowItem(VanticItemPicture& picture, const Battle::ItemBase& item,
              const BattleScene::VanticGameController& controller) {
  picture.SetLook(LookOf(item));
  if (!item.Is<Battle::EventKey>()) return picture.SetOwnSprite(nullptr);
  auto& loader = picture.Object().GetOrAdd<Ui::SafeAssetLoader>();
  const auto& event = controller.VanticBattleGameConfig().CurrentBattleEvent;
  const auto counted =
      event
          ? SceneObject::Services().DataRoot()->ItemsTemplates().Find(event->Data()->ScoreItemId())
          : nullptr;
  if (!counted) {
    loader.Clear();
    return picture.SetOwnSprite(nullptr);
  }
  loader.Load(counted->Data().File(),
              {&picture, [&picture](Ui::SafeAssetLoader::AssetHandle& file) {
                 picture.SetOwnSprite(file.GetAsset<Platform::Sprite>());
               }});
  // A load that finishes at once has already set the sprite, which must stay. Otherwise, the usual
  // picture shows until the file arrives.
  if (loader.IsLoading()) picture.SetOwnSprite(nullptr);
}

}  // namespace Brannick::BattleScene
