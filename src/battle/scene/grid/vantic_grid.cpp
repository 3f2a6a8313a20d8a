/*
 * Builds the visible board and keeps it in step with the battle record. `SetupLayout` sizes and
 * places it, `CreateSlots` makes the areas that take taps, and `CreateView` gets item views from
 * pools. The engine's `_grid` can be ahead of the screen, so changes to items without a view wait
 * in `_changedUnseen` until `CreateItem`. Handlers that return false let the playback go on; those
 * that return true start a routine that waits for animations and then confirms the command.
 * `PreBattleInit` or `Init` must set `_grid` before the board is used, and `ReturnToPool` clears
 * it.
 */
#include "battle/scene/grid/vantic_grid.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/grid_effect.h"
#include "battle/scene/grid/grid_frame.h"
#include "battle/scene/items/item_behaviours.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/prefab_pool.h"
#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/mask.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/pools/prefab_pools_manager.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick::BattleScene {

namespace {

constexpr float kSecondsToAppear = 0.2F;

const Platform::Registered<VanticSlot, VanticGrid> registered;

}  // namespace

void VanticSlot::Init(Battle::Point2Int position, TapAction onTap) {
  _position = position;
  _onTap = std::move(onTap);
  _tutorialTag = &Object().GetOrAdd<Ui::TutorialTag>();
  // The slot in column 3 of row 5 gets the tag `GridSlot_3_5`.
  _tutorialTag->SetupTag(Base::Format("GridSlot_{0}_{1}", position.X, position.Y));
}

void VanticSlot::OnPointerDown(Platform::PointerEvent& /*event*/) {
  Tap(true);
}
void VanticSlot::OnPointerClick(Platform::PointerEvent& /*event*/) {
  Tap(false);
}

// A tap arrives both as a press and as a click, but acts only once. If `BlocksMatchOnTouch` isn't
// 0, the press acts and the click is ignored. If it is 0, it is the other way round.
void VanticSlot::Tap(bool isPress) {
  if (isPress != (Services().DataRoot()->GameSettings().BlocksMatchOnTouch() != 0)) return;
  _onTap(_position);
  _tutorialTag->OnClick();
}

void VanticGrid::CustomAwake() {
  SceneObject::CustomAwake();
  // Clips the items to the board, so that new ones are invisible until they enter it.
  _itemsContainer->Object().GetOrAdd<Platform::RectMask>();
  // Not inside the items' container, so the mask doesn't clip effects at the edge of the board.
  _effectsContainer = &Platform::GameObject::Create("Effects", &Object());
}

void VanticGrid::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(
      FIELDS(_slotLayout, _itemsContainer, _maxGrayscaleItem, _defaultWarmUpCount, _above, _edge));
  fields.Optional(FIELDS(_gridBackground, _inPlaceOfGrid));
}

// Before the fight, only the size of the board is known.
void VanticGrid::PreBattleInit(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _grid = &controller.GameConfig().GridController().Grid();
  SetupLayout();
}

void VanticGrid::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  _grid = &controller.GameConfig().GridController().Grid();
  _bombsControllerConfig = &controller.GameConfig().GridController().BombsController().Config();
  // A fade that is still running would change the grayscale again after the reset.
  _fading.Kill();
  _currentGrayScaleForItems = 0;
  _createdItemsCount.clear();
  VanticCommandsManager& commands = controller.VanticCommandsManager();
  commands.Listen(this, &VanticGrid::CreateItem);
  commands.Listen(this, &VanticGrid::LastCommand);
  commands.Listen(this, &VanticGrid::EndGridCommand);
  commands.Listen(this, &VanticGrid::GridGravityCommand);
  commands.Listen(this, &VanticGrid::GroupCreateAndMoveCommand);
  commands.Listen(this, &VanticGrid::DestroyItem);
  // For these commands, `OnChange` just notes the items that have no view yet.
  commands.Listen(this, &VanticGrid::OnChange<Battle::CommandMoveItem>);
  commands.Listen(this, &VanticGrid::OnChange<Battle::CommandReshuffleItem>);
  commands.Listen(this, &VanticGrid::OnChange<Battle::CommandRemoveItem>);
  commands.Listen(this, &VanticGrid::RotateBomb);
  commands.Listen(this, &VanticGrid::OnMatch);
  commands.Listen(this, &VanticGrid::OnReshuffle);
  commands.Listen(this, &VanticGrid::OnWrongClick);
  SetupLayout();
  CreateSlots();
  CreateItems();
  auto& tiles = _itemsContainer->Object().GetOrAdd<Platform::CanvasGroup>();
  // Not 0, so that the tiles are visible at once, even if the next frame comes late.
  tiles.SetAlpha(0.4F);
  Platform::Tweens::Alpha(tiles, 1, kSecondsToAppear).SetOwner(*this);
}

void VanticGrid::SetupLayout() {
  const Platform::Vector2 size{kSlotSize * static_cast<float>(_grid->Size().X),
                               kSlotSize * static_cast<float>(_grid->Size().Y)};
  _slotLayout->SetSize(size);
  _itemsContainer->SetSize(size);
  FitIntoFrame();
}

// The frame has room for 8 columns and 7 rows. Larger boards are scaled down. The space that a low
// board leaves free belongs to the enemies.
void VanticGrid::FitIntoFrame() {
  if (!_grid) return;
  const Platform::Vector2 frame = Transform().AsRectangle()->Size();
  const Platform::Vector2 size = _slotLayout->Size();
  constexpr float kColumns = 8;
  constexpr float kRows = 7;
  if (size.X <= 0 || size.Y <= 0 || frame.X <= 0 || frame.Y <= 0) return;
  // With slots of 100 units and a frame of 800 x 700, a board of 10 x 7 gets the scale 0.8. A
  // board of 6 x 5 gets 1, because `max` treats it as 8 x 7, so small boards don't get larger
  // tiles.
  const float scale = std::min(frame.X / std::max(size.X, kColumns * kSlotSize),
                               frame.Y / std::max(size.Y, kRows * kSlotSize));
  // Half of the free height. Moving the centred parts down by this puts the board on the frame's
  // lower edge. In the same frame, the board of 6 x 5 leaves 200 units free and moves down by 100.
  const float lowered = (frame.Y - size.Y * scale) / 2;
  for (Platform::Transform* const part : {static_cast<Platform::Transform*>(_slotLayout.Get()),
                                          static_cast<Platform::Transform*>(_itemsContainer.Get()),
                                          &_effectsContainer->Transform()}) {
    part->SetLocalScale({scale, scale, 1});
    part->SetLocalPosition({0, -lowered, 0});
  }
  // The upper edge of the board, plus `_edge`. In the same example the board ends 350 - 200 = 150
  // units above the frame's centre.
  const float top = frame.Y / 2 - 2 * lowered + _edge;
  const Platform::RectTransform& panel = *Transform().Parent()->AsRectangle();
  // The same edge as a height above the bottom of the parent panel, because the anchors below are
  // fractions of that panel.
  const float edge = panel.ToLocal(Transform().ToWorld({0, top, 0})).Y - panel.Rect().Y;
  // Puts the lower edge of these panels on the board's edge. Offsets count from the anchor, so the
  // anchor's height is subtracted: an edge at 900 in a panel of 1600, with the anchor at 0.5,
  // gives 100.
  for (const auto& other : _above)
    other->SetOffsetMin({other->OffsetMin().X, edge - panel.Height() * other->AnchorMin().Y});
  if (_inPlaceOfGrid) {
    const float offset = edge - panel.Height() * _inPlaceOfGrid->AnchorMax().Y;
    _inPlaceOfGrid->SetOffsetMax({_inPlaceOfGrid->OffsetMax().X, offset});
  }
  // The background isn't scaled with the parts above, so it gets the slot size with the scale
  // included.
  if (_gridBackground) _gridBackground->Setup(_grid->Size(), kSlotSize * scale);
}

Platform::RectTransform& VanticGrid::GridRect() const {
  return *_slotLayout;
}

// Measured from the centre of the board in unscaled units, with row 0 at the top. On a board of 8
// x 7, the slot (0, 0) is 3.5 slots to the left and 3 slots up.
Platform::Vector2 VanticGrid::PlaceOf(Battle::Point2Int position) const {
  const Battle::Point2Int size = _grid->Size();
  return {(static_cast<float>(position.X) - static_cast<float>(size.X - 1) / 2) * kSlotSize,
          (static_cast<float>(size.Y - 1) / 2 - static_cast<float>(position.Y)) * kSlotSize};
}

Platform::Vector3 VanticGrid::GetPosition(Battle::Point2Int position) const {
  const Platform::Vector2 place = PlaceOf(position);
  // Goes through the container, so the result includes its scale and its shift.
  return _itemsContainer->ToWorld({place.X, place.Y, 0});
}

void VanticGrid::CreateSlots() {
  Platform::GameObject& layout = _slotLayout->Object();
  // Goes backwards, so that the remaining indices stay valid even if a child leaves the list at
  // once.
  for (size_t i = layout.ChildCount(); i-- > 0;)
    Destroy(&layout.Child(i));
  _slotsCached.clear();
  const Battle::Point2Int size = _grid->Size();
  for (int32_t y = 0; y < size.Y; ++y) {
    for (int32_t x = 0; x < size.X; ++x) {
      Platform::GameObject& object =
          Platform::GameObject::Create(Base::Format("Slot ({0};{1})", x, y), &layout);
      object.Transform().AsRectangle()->SetSize({kSlotSize, kSlotSize});
      const Platform::Vector2 place = PlaceOf({x, y});
      object.Transform().SetLocalPosition({place.X, place.Y, 0});
      object.Add<Platform::InvisibleGraphic>();
      auto& slot = object.Add<VanticSlot>();
      // The order matters: `GetVanticSlot` computes the index from the position. On a board 8
      // slots wide, the slot (3, 2) has the index 2 * 8 + 3 = 19.
      _slotsCached.emplace_back(&slot);
      slot.Init({x, y}, {_controller, &BattleScene::VanticGameController::OnGridSlotClick});
    }
  }
}

void VanticGrid::CreateItems() {
  for (Battle::Slot* const slot : _grid->GetAllSlots()) {
    for (Battle::ItemBase* const item : slot->GetItems({&Battle::ItemsGenerator::kClass})) {
      // An item can cover several slots. Only the first of them creates the view, so that the item
      // doesn't get more than one.
      if (item->Slots().front() == slot) CreateView(*item, slot->Position(), false, true);
    }
  }
}

// Makes a template when a class of items is first needed and keeps it. Pools are looked up by
// template, so items of the same class share one.
Platform::GameObject& VanticGrid::TemplateOf(const Battle::ItemBase& item) {
  auto& itemTemplate = _templates[item.Class().name];
  if (!itemTemplate) itemTemplate = &MakeItemTemplate(item, Object());
  return *itemTemplate;
}

// Asks for the pools before the views are needed, with a count for each class of items on the
// given grid. Needs `_controller`, so `PreBattleInit` or `Init` must come first.
void VanticGrid::Prepare(const Battle::BattleGrid& grid) {
  std::map<std::string_view, uint32_t> counts;
  for (const Battle::Slot* const slot : grid.GetAllSlots()) {
    for (const Battle::ItemBase* const item : slot->GetItems({&Battle::ItemsGenerator::kClass})) {
      TemplateOf(*item);
      ++counts[item->Class().name];
    }
  }
  for (const auto& [name, count] : counts)
    _controller->PrefabPoolsManager().GetPool(_templates.at(name).Get(), count);
}

void VanticGrid::CreateView(Battle::ItemBase& item, Battle::Point2Int position, bool needsMove,
                            bool isInstant) {
  const auto pool =
      _controller->PrefabPoolsManager().GetPool(&TemplateOf(item), _defaultWarmUpCount);
  Platform::GameObject* const object =
      pool ? pool->GetOrCreate(&_itemsContainer->Object()) : nullptr;
  if (!object) {
    GLog::Error(Base::Format("Can't get pool for vantic prefab {0}", item.Class().name));
    return;
  }
  object->SetActive(true);
  VanticItemBase& view = *object->Get<VanticItemBase>();
  const VanticItemBase::Place place{this, position, pool, isInstant};
  if (needsMove) {
    // The number of items that have already entered at this slot since the counts were last
    // cleared: 0 for the first, then 1, then 2.
    const int before = _createdItemsCount[{position.X, position.Y}]++;
    view.InitWithMove(item, place, GetEndPositionOffsetForInitMoveAnimation(before));
  } else {
    view.Init(item, place);
  }
  // `SetGrayscale` of the grid reaches only the cached views, so a new view must take over the
  // current value.
  view.SetGrayscale(_currentGrayScaleForItems);
  if (auto* const tile = item.As<Battle::ColorItem>()) {
    view.Picture().SetIcon(_bombsControllerConfig->GetIcon(*tile));
  }
}

// Returns where an item begins to fall, relative to the slot at which it enters the board. If
// several items enter there, each one starts behind the one before it.
Platform::Vector2 VanticGrid::GetEndPositionOffsetForInitMoveAnimation(int enteredBefore) const {
  // The first item starts one slot away and the second one two. If gravity points down, that is
  // one and two slots above the slot where they enter.
  const float distance = kSlotSize * static_cast<float>(enteredBefore + 1);
  switch (_controller->GameConfig().GridController().Gravity().GravityDirection()) {
    case Battle::Direction::Left:
      return {distance, 0};
    case Battle::Direction::Right:
      return {-distance, 0};
    case Battle::Direction::Up:
      return {0, -distance};
    case Battle::Direction::Down:
      return {0, distance};
    default:
      GLog::Error("Undefined direction for setting end position offset for init animation");
      return {};
  }
}

// Returns null if no cached view shows the item, for example because its creation hasn't been
// played back yet.
VanticItemBase* VanticGrid::GetVanticItem(const Battle::ItemBase* item) const {
  const auto found = std::ranges::find(_cachedItems, item, &VanticItemBase::Item);
  return found == _cachedItems.end() ? nullptr : *found;
}

VanticItemBase* VanticGrid::GetTopItem(Battle::Point2Int position) const {
  const Battle::Slot* const slot = _grid->GetSlot(position);
  return slot ? GetVanticItem(slot->GetTopItem({&Battle::ItemsGenerator::kClass})) : nullptr;
}

void VanticGrid::AddVanticItemToCache(VanticItemBase& item) {
  if (std::ranges::find(_cachedItems, &item) == _cachedItems.end()) _cachedItems.push_back(&item);
}

void VanticGrid::RemoveVanticItemFromCache(VanticItemBase& item) {
  std::erase(_cachedItems, &item);
}

VanticSlot* VanticGrid::GetVanticSlot(Battle::Point2Int position) const {
  const int32_t width = _grid->Size().X;
  // The range check must come before the index is computed. The list is empty until `CreateSlots`
  // has run.
  if (!_grid->IsPointInGridRange(position) || _slotsCached.empty()) return nullptr;
  return _slotsCached[static_cast<size_t>(position.Y * width + position.X)].Get();
}

void VanticGrid::ReturnToPool() {
  // Must come first. A routine that is still waiting would take the empty cache for finished
  // animations and confirm its command.
  _routines.Stop();
  // Searches the object tree, because _cachedItems no longer has the views that are playing their
  // last animation.
  for (VanticItemBase* const view :
       _itemsContainer->Object().GetAllInChildren<VanticItemBase>(true))
    view->ReturnToPool();
  _cachedItems.clear();
  _changedUnseen.clear();
  _newestMoves.clear();
  for (GridEffect* const effect : _effectsContainer->GetAllInChildren<GridEffect>(true))
    effect->Stop();
  _grid = nullptr;
}

// `ReturnToPool` only hides the effects, so that `GridEffect::Take` can use them again. This
// destroys their objects.
void VanticGrid::UnloadEffects() const {
  for (GridEffect* const effect : _effectsContainer->GetAllInChildren<GridEffect>(true))
    Destroy(&effect->Object());
}

void VanticGrid::SetGrayscale(float amount) {
  _currentGrayScaleForItems = amount;
  for (VanticItemBase* const view : _cachedItems)
    view->SetGrayscale(amount);
}

void VanticGrid::FadeTo(float grayscale) {
  constexpr float kSeconds = 0.15F;
  _fading.Kill();
  // Starts from the current value, so a fade that interrupts another one doesn't jump.
  _fading = Platform::Tween::Property(
      *this, [](const VanticGrid& grid) { return grid._currentGrayScaleForItems; },
      &VanticGrid::SetGrayscale, grayscale, kSeconds);
}

// Also returns true while another screen hides the board, because the items can't burst until the
// board is visible again. Until they have burst, no items may fall.
bool VanticGrid::AreItemsPlayingDestroyAnimation() const {
  return !IsActiveAndEnabled() ||
         !std::ranges::all_of(_cachedItems, &VanticItemBase::IsDestroyAnimationEnded);
}

bool VanticGrid::AreItemsMoving() const {
  return std::ranges::any_of(_cachedItems, &VanticItemBase::IsMoving);
}

bool VanticGrid::CreateItem(const Battle::CommandCreateItem& command) {
  for (const auto& item : command.Items) {
    if (!item || item->Is<Battle::ItemsGenerator>()) continue;
    Battle::Point2Int position = command.Position;
    // The item changed before it had a view, so the position in the command is out of date. An
    // item that is no longer in a slot gets no view. Otherwise it appears where the engine has it
    // now. `erase` also removes repeated notes about the same item.
    if (std::erase(_changedUnseen, item) > 0) {
      if (item->Slots().empty()) continue;
      position = item->Slots().front()->Position();
      _newestMoves[item.get()].Reset(_grid->CommandsGatherer().GetNextCommandId());
    }
    if (item->Is<Battle::BombBase>()) PlaySound(Sounds::BombMade);
    CreateView(*item, position, command.NeedMoveAnimation, command.InstantShow);
  }
  return false;
}

// Returns true, so the command stays open until `WaitForDestruction` confirms it.
bool VanticGrid::GridGravityCommand(const Battle::CommandGridGravity& /*command*/) {
  _routines.Start(WaitForDestruction());
  return true;
}

// Waits until all destroyed items have burst. Some may not have begun yet: the explosion of a bomb
// can still be in the internal queue, waiting for the animation of a skill.
Platform::Routine VanticGrid::WaitForDestruction() {
  co_await Platform::WaitWhile([this] {
    const VanticCommandsManager& commands = _controller->VanticCommandsManager();
    return AreItemsPlayingDestroyAnimation() ||
           commands.ContainsInternalCommand<Battle::CommandDestroyItem>() ||
           commands.ContainsInternalCommand<Battle::CommandRotateDiodeBomb>();
  });
  // The items stay grey until `LastCommand` fades them back.
  FadeTo(_maxGrayscaleItem);
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandGridGravity>(
      {this, &VanticGrid::GridGravityCommand});
}

bool VanticGrid::GroupCreateAndMoveCommand(const Battle::CommandGroupCreateAndMove& command) {
  _routines.Start(PlayGroup(command.Commands));
  return true;
}

// Keeps three steps in order: destroyed items burst, the whole group starts together, and its
// movements end. The list comes as a `Ref`, because the routine goes on after the handler has
// returned.
Platform::Routine VanticGrid::PlayGroup(Battle::Ref<Battle::CommandList> commands) {
  co_await Platform::WaitWhile([this] { return AreItemsPlayingDestroyAnimation(); });
  _controller->VanticCommandsManager().PlayAtOnce(*commands);
  co_await Platform::WaitWhile([this] { return AreItemsMoving(); });
  _controller->VanticCommandsManager().ConfirmOfCommandExecution<Battle::CommandGroupCreateAndMove>(
      {this, &VanticGrid::GroupCreateAndMoveCommand});
}

bool VanticGrid::EndGridCommand(const Battle::CommandEndGridActions& /*command*/) {
  // The next items to enter start one slot away again.
  _createdItemsCount.clear();
  return false;
}

bool VanticGrid::LastCommand(const Battle::CommandLast& /*command*/) {
  FadeTo(0);
  return false;
}

template <class Command>
bool VanticGrid::OnChange(const Command& command) {
  // Without this note, `CreateItem` would show the item at the position from its command, although
  // the item has changed since.
  for (const auto& item : command.Items)
    if (!GetVanticItem(item.get())) _changedUnseen.push_back(item);
  return false;
}

// If the item has no view that could burst, the consequences of its destruction are shown at once.
bool VanticGrid::DestroyItem(const Battle::CommandDestroyItem& command) {
  OnChange(command);
  if (!GetVanticItem(command.ItemToDestroy())) {
    _controller->VanticCommandsManager().PlayInternalCommands(*command.ChainedCommands);
  }
  return false;
}

void VanticGrid::OnItemLanded() {
  if (_landing.IsFirst()) PlaySound(Sounds::TilesFall);
}

bool VanticGrid::OnMatch(const Battle::CommandMatchColorItems& command) {
  OnChange(command);
  PlaySound(Sounds::Match);
  return false;
}

bool VanticGrid::OnReshuffle(const Battle::CommandReshuffleItem& /*command*/) {
  // Only the sound is handled here. `Init` also connects this command to `OnChange`, which notes
  // the items without a view.
  if (_shuffle.IsFirst()) PlaySound(Sounds::Shuffle);
  return false;
}

bool VanticGrid::OnWrongClick(const Battle::CommandWrongClickOnGrid& /*command*/) {
  PlaySound(Sounds::TileRefusal);
  return false;
}

bool VanticGrid::RotateBomb(const Battle::CommandRotateDiodeBomb& command) {
  // Without a view there is no rotation to show, so the consequences are shown at once.
  if (!GetVanticItem(command.ItemToDestroy())) {
    _controller->VanticCommandsManager().PlayInternalCommands(*command.ChainedCommands);
  }
  return false;
}

}  // namespace Brannick::BattleScene
