/*
 * Runs the bar of battle items before and during a fight. Before the fight, the slots mirror the
 * first battle set, and a click opens its editor. In the fight, they hold the engine's
 * consumables, arranged to match that set. A click then makes an item active, raises it above the
 * scene, and puts markers on its targets; each marker click leads to OnPicked, which sends the
 * targets to the controller once enough are picked. The active slot, the markers and the changed
 * draw orders live until OnClickCancel, which runs on use, cancel, hide and return to the pool.
 */
#include "battle/scene/consumables/consumable_items.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/hud/battle_hud.h"
#include "battle/scene/hud/marked_target.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/players/player_heroes.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/battle_sets.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/cards/tooltips/battle_consumable_tooltip.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

using TooltipPosition = Ui::BattleConsumableTooltip::Position;

const Platform::Registered<VanticBattleConsumableItem, VanticBattleConsumableMarker,
                           VanticBattleConsumableItems>
    registered;

bool IsBattleItem(const Model::ItemInstance& item) {
  return item.ItemTemplate()->Data().Type() == Tables::ItemType::BattleItem;
}

// The preview, the automatic filling and the order in the fight all rely on this one set, so the
// list of sets must not be empty.
Model::BattleSetModel& FirstBattleSet() {
  return SceneObject::Services().DataRoot()->BattleSets().Sets().front();
}

const auto& Inventory() {
  return SceneObject::Services().DataRoot()->CurrentPlayerItemsInventory().Data();
}

}  // namespace

void VanticBattleConsumableItem::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _countTextSetter, _slotEmptySwitch, _showEmptySlotIconSwitch,
                _noItemsLeftSwitch, _itemTooltipOpener));
  fields.Press("OnClick", &VanticBattleConsumableItem::OnClick);
}

void VanticBattleConsumableItem::Init(BattleScene::VanticGameController& controller,
                                      Battle::BattleConsumableInfo* info, Action onClick) {
  _info = info;
  _vanticBattleConsumableData =
      info ? controller.VanticBattleGameConfig().ConsumablesData.Find(info) : nullptr;
  _onClickAction = std::move(onClick);
  controller.VanticCommandsManager().Listen(this,
                                            &VanticBattleConsumableItem::UsedBattleConsumable);
  _slotEmptySwitch->SetState(!info);
  _showEmptySlotIconSwitch->SetState(false);
  // In the fight, a tap chooses the item, so the tooltip opener of the preview is turned off.
  _itemTooltipOpener->Object().SetActive(false);
  if (info)
    Show(_vanticBattleConsumableData ? _vanticBattleConsumableData->IconFileId() : 0,
         info->Count());
}

void VanticBattleConsumableItem::PreBattleInit(const Model::ItemInstance* item, Action onClick) {
  // Clears _info first, so that Item() is null in the preview and OnClick passes every tap on,
  // whatever the count is.
  Leave();
  _onClickAction = std::move(onClick);
  _slotEmptySwitch->SetState(!item);
  _showEmptySlotIconSwitch->SetState(true);
  _itemTooltipOpener->Object().SetActive(item);
  if (!item) return;
  _itemTooltipOpener->SetItem(item->ItemTemplate());
  const auto& row = item->ItemTemplate()->Data();
  // Shows no more than one stack: with 7 items in the inventory and a stack size of 3, the slot
  // shows 3.
  Show(row.File(), std::min<uint32_t>(item->Data().Amount(), row.BatleStackSize()));
}

// Drops the pointers to the fight's data, so Item() returns null and later commands no longer
// change the count.
void VanticBattleConsumableItem::Leave() {
  _info = nullptr;
  _vanticBattleConsumableData = nullptr;
  _onClickAction = {};
  _noItemsLeftSwitch->SetState(false);
}

void VanticBattleConsumableItem::Show(uint64_t fileId, uint32_t count) {
  _icon->LoadAssetAsync(*Services().AssetsLoader(), fileId);
  _count = count;
  UpdateCount();
}

void VanticBattleConsumableItem::UpdateCount() {
  _countTextSetter->SetText({_count});
  _noItemsLeftSwitch->SetState(_count == 0);
}

bool VanticBattleConsumableItem::UsedBattleConsumable(
    const Battle::CommandUsedBattleConsumable& command) {
  // Each slot hears about the use of any consumable, so it must pick out its own. The count is set
  // from the command rather than reduced by one, so it can't drift from the reported value.
  if (_info && command.Item == Item()) {
    _count = command.UsageLeft;
    UpdateCount();
  }
  return false;
}

Battle::BattleConsumableItem* VanticBattleConsumableItem::Item() const {
  return _info ? &_info->Item() : nullptr;
}

Ui::BattleItem VanticBattleConsumableItem::Description() const {
  // _vanticBattleConsumableData is set only together with a non-null _info, and Leave clears both,
  // so this check also covers the use of _info below.
  if (!_vanticBattleConsumableData)
    return {.Name = "CONSUMABLE NAME", .Description = "CONSUMABLE DESCRIPTION"};
  return {_vanticBattleConsumableData->ItemTemplate(), _vanticBattleConsumableData->Name(),
          _vanticBattleConsumableData->Description(), _info->Count(),
          _vanticBattleConsumableData->MaxStack()};
}

void VanticBattleConsumableItem::OnClick() {
  // Blocks just a used-up item in the fight. A tap on an empty slot passes: in the preview it
  // opens the editor, and in the fight the bar ignores it because Item() is null.
  if (!_info || _count > 0) _onClickAction();
}

void VanticBattleConsumableMarker::Init(Battle::ISkillTarget& target,
                                        const Platform::RectTransform& place,
                                        Base::Callback<void()> onClick) {
  _target = &target;
  _onClickAction = std::move(onClick);
  _isPicked = false;
  _pickedSwitch->SetState(false);
  Platform::RectTransform& own = *Transform().AsRectangle();
  // The bounds are converted to the space of the marker's own parent, because the place is usually
  // somewhere else in the scene hierarchy.
  const Platform::Rect covered = place.BoundsIn(*own.Parent());
  // A hero's card shows his level on its edge. The frame around a card is larger, so that it
  // doesn't cover the level.
  const bool isCard = target.AsHero() && !target.AsHero()->AsEnemy();
  // For example, a hero's card of 100 by 150 gets a marker of 120 by 180 with the same centre,
  // while enemies and slots keep their exact size.
  own.SetSize(covered.Size() * (isCard ? 1.2F : 1.0F));
  own.SetLocalPosition({covered.Center().X, covered.Center().Y, 0});
}

void VanticBattleConsumableMarker::Frame(const Platform::RectTransform& item) const {
  // The bounds are relative to this marker, so Init must have placed and sized the marker before
  // this call.
  const Platform::Rect covered = item.BoundsIn(Transform());
  _frame->SetSize(covered.Size());
  _frame->SetLocalPosition({covered.Center().X, covered.Center().Y, 0});
}

void VanticBattleConsumableMarker::OnClick() {
  // The state changes before the callback, because OnPicked counts the picked markers, including
  // this one. The callback must stay last: when it completes the choice, it destroys all the
  // markers.
  _isPicked = !_isPicked;
  _pickedSwitch->SetState(_isPicked);
  _onClickAction();
}

void VanticBattleConsumableMarker::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_pickedSwitch, _frame));
  fields.Press("OnClick", &VanticBattleConsumableMarker::OnClick);
}

void VanticBattleConsumableItems::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_edgeBeforeFight, _heightBeforeFight, _heightInFight));
  fields(FIELDS(_bar, _activeConsumable, _markersContainer, _battleConsumableTooltip,
                _highlightedSortingOrder));
  fields.Optional(FIELDS(_slots));
  fields.Press("OnClickCancel", &VanticBattleConsumableItems::OnClickCancel);
}

void VanticBattleConsumableItems::PreBattleInit(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  // Fills the set before showing it, so that the added items appear in the bar at once.
  FillEmptyPlaces();
  ShowBattleSet();
}

void VanticBattleConsumableItems::ShowBattleSet() {
  auto& places = FirstBattleSet().Slots();
  // The bar and the set may differ in size, so only the places that both have are set up.
  for (size_t i = 0; i < std::min(_slots.size(), places.size()); ++i) {
    _slots[i]->PreBattleInit(places.at(i).Item().get(),
                             {this, &VanticBattleConsumableItems::OpenBattleSetsEditor});
  }
  ShowBar();
}

void VanticBattleConsumableItems::OpenBattleSetsEditor() {
  // The editor is opened by the callback given to SendSelectedTeamToServer, not directly, so the
  // selected team is handed over for sending first.
  _controller->VanticPlayerHeroes().SendSelectedTeamToServer(
      true, {this, [this] { Open(Ui::EditBattleSetPanelConfig()); }});
}

// Each bit of the setting stands for a slot that may still be filled automatically. With the value
// 5, slots 0 and 2 are open: if slot 0 is already occupied, its bit is cleared, which leaves 4,
// and if slot 2 is empty and gets an item, 0 remains.
void VanticBattleConsumableItems::FillEmptyPlaces() const {
  Model::BattleSetModel& set = FirstBattleSet();
  auto& setting = Services().LocalData()->BattleItemsAutoFillEnabled();
  bool isFilled = false;
  for (size_t i = 0; i < set.Slots().size(); ++i) {
    const int bit = 1 << i;
    if ((setting.Get() & bit) == 0) continue;
    if (set.Slots().at(i).IsEmpty()) {
      const auto item = GetConsumableItem(set);
      // With no suitable item, the bit stays set, so the slot can still be filled before a later
      // battle.
      if (!item) continue;
      set.Slots().at(i).SetItem(item);
      isFilled = true;
    }
    setting.Set(static_cast<int16_t>(setting.Get() - bit));
  }
  // Sends the set once after the loop, and only if an item was added. Clearing a bit for an
  // occupied slot changes just the local setting.
  if (isFilled) set.SendStateToServer(Services(), false);
}

std::shared_ptr<Model::ItemInstance> VanticBattleConsumableItems::GetConsumableItem(
    const Model::BattleSetModel& set) {
  std::shared_ptr<Model::ItemInstance> best;
  for (const auto& [id, item] : Inventory()) {
    // FillEmptyPlaces puts each result into the set before it asks again, so the check against the
    // set keeps one item from filling two slots.
    if (!IsBattleItem(*item) || item->Data().Amount() == 0 || set.IsPartOfSet(item)) continue;
    // The strict comparison keeps the first item found when several have equally few stars.
    if (!best || item->ItemTemplate()->Stars() < best->ItemTemplate()->Stars()) best = item;
  }
  return best;
}

bool VanticBattleConsumableItems::HasBattleItemsInInventory() {
  auto& hasHad = Services().LocalData()->ShowBattleConsumableItems();
  // Once true, the answer is stored in the local data and the inventory isn't searched again, so
  // the bar stays after the last item is used. An entry with an amount of zero counts too, unlike
  // in GetConsumableItem.
  if (!hasHad.Get()) {
    hasHad.Set(std::ranges::any_of(Inventory(),
                                   [](const auto& entry) { return IsBattleItem(*entry.second); }));
  }
  return hasHad.Get();
}

void VanticBattleConsumableItems::ShowBar() const {
  const bool hasItems = HasBattleItemsInInventory();
  _bar->SetActive(_controller->VanticBattleGameConfig().ConsumablesVisible && hasItems);
  Platform::RectTransform& place = *_bar->Transform().AsRectangle();
  const bool isBefore = _controller->IsInPreBattle();
  // The edge moves the anchor, and the height is an offset from it. With the defaults and a screen
  // 1000 units high, the bar is at 82 + 42 = 124 before the fight, and at 45 in the fight.
  const float edge = isBefore ? _edgeBeforeFight : 0;
  place.SetAnchors({0.5F, edge}, {0.5F, edge});
  place.SetAnchoredPosition(
      {place.AnchoredPosition().X, isBefore ? _heightBeforeFight : _heightInFight});
}

std::vector<Battle::BattleConsumableInfo*> VanticBattleConsumableItems::GetSortedBattleItems()
    const {
  // Has one entry per bar slot, and null means an empty slot; Init relies on this size when it
  // indexes the result. For example, with three bar slots and a set of A, an empty place and B,
  // the engine's items B, C and A first give A, null, B. C isn't in the set, so it then takes the
  // free middle entry.
  std::vector<Battle::BattleConsumableInfo*> sorted(_slots.size());
  std::vector<Battle::BattleConsumableInfo*> left;
  const auto& places = FirstBattleSet().Slots();
  for (auto* const info : _controller->GameConfig().BattleConsumablesInfo().Items()) {
    const auto* const data = _controller->VanticBattleGameConfig().ConsumablesData.Find(info);
    const auto place = std::ranges::find_if(places, [&](const auto& each) {
      return data && each.Item() && each.Item()->Data().Id() == data->ReferenceId();
    });
    const auto index = static_cast<size_t>(place - places.begin());
    if (index < sorted.size()) {
      sorted[index] = info;
    } else {
      left.push_back(info);
    }
  }
  for (auto* const info : left) {
    const auto empty = std::ranges::find(sorted, nullptr);
    // When no entry is free, the item is left out of the bar.
    if (empty != sorted.end()) *empty = info;
  }
  return sorted;
}

void VanticBattleConsumableItems::Init(BattleScene::VanticGameController& controller) {
  _controller = &controller;
  const auto items = GetSortedBattleItems();
  for (size_t i = 0; i < _slots.size(); ++i) {
    auto* const view = _slots[i].Get();
    view->Init(controller, items[i], {this, [this, view] { OnClick(*view); }});
  }
  ShowBar();
}

void VanticBattleConsumableItems::ReturnToPool() {
  OnClickCancel();
  for (const auto& view : _slots)
    view->Leave();
  _controller = nullptr;
}

void VanticBattleConsumableItems::OnBattleStart() {
  if (IsTutorialActive(Services())) return;
  const auto seen = Services().LocalData()->SeenItemTooltips().Get();
  Ui::NewBattleItemPopupConfig config;
  for (const auto& view : _slots) {
    if (!view->Item()) continue;
    const Ui::BattleItem item = view->Description();
    // An item is announced if it has an infographic and its id isn't among the seen tooltips. All
    // such items go into one popup.
    const bool isNew = item.ItemTemplate && item.ItemTemplate->Data().Infographic() != 0 &&
                       std::ranges::count(seen, item.ItemTemplate->Data().Id()) == 0;
    if (isNew) config.NewItems.push_back(item);
  }
  if (!config.NewItems.empty()) Open(std::move(config));
}

Platform::Transform* VanticBattleConsumableItems::FindCaster(
    const Battle::ISkillCaster& caster) const {
  const auto* const view = GetVanticBattleConsumableItem(&caster);
  return view ? &view->Transform() : nullptr;
}

VanticBattleConsumableItem* VanticBattleConsumableItems::GetVanticBattleConsumableItem(
    const Battle::ISkillCaster* item) const {
  const auto found =
      std::ranges::find_if(_slots, [=](const auto& view) { return view->Item() == item; });
  // Empty slots return null from Item(), so a null argument would match the first of them. The
  // check of the argument prevents that.
  return item && found != _slots.end() ? found->Get() : nullptr;
}

void VanticBattleConsumableItems::OnClick(VanticBattleConsumableItem& view) {
  if (!view.Item() || _controller->IsGameEnded()) return;
  if (_activeVanticBattleConsumableItem) {  // this item or another one is already chosen
    // Must be read before OnClickCancel, which clears the active item. A second tap on the same
    // item ends here as a plain cancel, and a tap on another item goes on to choose that one.
    const bool isSame = _activeVanticBattleConsumableItem.Get() == &view;
    OnClickCancel();
    if (isSame) return;
  }
  // The cancel above comes before this check and the next one, so the player can drop a choice
  // even when a new one isn't allowed.
  if (!_controller->CanUseBattleItems()) {
    GLog::Info("User clicked on consumable when auto battle is enabled");
    return;
  }
  if (_controller->VanticCommandsManager().IsPlayingCommands()) {
    GLog::Info("User clicked on consumable when VanticCommandsProcessor still is playing commands");
    return;
  }
  const auto& config = _controller->GameConfig();
  const auto& targets = view.Item()->GetTargets(config.BattlePlayerHeroes().Heroes(),
                                                config.EnemiesWaves().CurrentWave().Heroes(),
                                                _controller->VanticGrid().Grid());
  _controller->LowerTiles();
  _activeVanticBattleConsumableItem = &view;
  _validTargetsCount = 0;
  // Counts the targets of every effect in every chain, while markers are made just for the first
  // effect of the first chain. Two effects with 3 and 2 targets give 5, which OnPicked compares
  // with the number that the item needs.
  for (const auto& chain : targets)
    for (const auto& effect : chain)
      _validTargetsCount += effect.Targets.size();
  _activeConsumable->SetActive(true);
  // Stacks the layers for picking. With the default order of 11000, _activeConsumable is at 10999,
  // the item and the marked target at 11000, the markers at 11001 and the tooltip at 11002. The
  // same _drawOrderChanger records them all, so OnClickCancel can undo them with one call.
  const int layer = LayerOf(Object());
  _drawOrderChanger.ChangeDrawOrderForCanvas(_activeConsumable.Get(),
                                             {layer, _highlightedSortingOrder - 1});
  _drawOrderChanger.ChangeDrawOrderForCanvas(&view.Object(), {layer, _highlightedSortingOrder});
  if (const auto* const marked = _controller->FindPart<VanticMarkedTarget>()) {
    _drawOrderChanger.ChangeDrawOrderForCanvas(&marked->Mark(), {layer, _highlightedSortingOrder});
  }
  _drawOrderChanger.ChangeDrawOrderForCanvas(&_markersContainer->Object(),
                                             {layer, _highlightedSortingOrder + 1});
  _drawOrderChanger.ChangeDrawOrderForCanvas(&_battleConsumableTooltip->Object(),
                                             {layer, _highlightedSortingOrder + 2});
  // The first target decides where the tooltip goes: a slot means the grid, an enemy means the
  // enemies, and anything else keeps the position for allies. Without targets, the tooltip still
  // appears, but no marker does.
  TooltipPosition position = TooltipPosition::TargetAllies;
  const bool hasTargets = !targets.empty() && !targets[0].empty() && !targets[0][0].Targets.empty();
  if (hasTargets) {
    Battle::ISkillTarget* const first = targets[0][0].Targets[0];
    if (first->AsSlot()) position = TooltipPosition::TargetGrid;
    if (first->AsHero() && first->AsHero()->AsEnemy()) position = TooltipPosition::TargetEnemies;
    for (Battle::ISkillTarget* const target : targets[0][0].Targets)
      SpawnMarkerInstance(*target);
  }
  // A tooltip for enemies covers the top of the board, whose height varies. Other tooltips are in
  // the same position for all boards.
  const VanticGrid& grid = _controller->VanticGrid();
  _battleConsumableTooltip->Init(position == TooltipPosition::TargetEnemies
                                     ? grid.GridRect()
                                     : *grid.Transform().AsRectangle());
  _battleConsumableTooltip->Show(
      view.Description(),
      {.Position = position, .HasValidTarget = hasTargets, .HideOnPause = true});
}

void VanticBattleConsumableItems::SpawnMarkerInstance(Battle::ISkillTarget& target) {
  // Ends up as the object that the marker surrounds. Each call of lift overwrites it, so the last
  // view that exists wins.
  Platform::GameObject* place = nullptr;
  const auto lift = [&](SceneObject* view) {
    if (!view) return;
    place = &view->Object();
    _drawOrderChanger.ChangeDrawOrderForCanvas(place,
                                               {LayerOf(Object()), _highlightedSortingOrder, true});
  };
  auto* const hero = _controller->GetVanticBattleHero(target.AsHero());
  lift(hero);
  // The view of an enemy overlaps its neighbours, so its middle point is marked instead.
  if (hero && hero->BattleHero().AsEnemy()) place = &hero->MiddlePointTransform().Object();
  const VanticGrid& grid = _controller->VanticGrid();
  const auto* const slot = target.AsSlot();
  if (slot) {
    // A slot may have several items, such as a tile under chains. Lifts all of them above other
    // objects. The marker surrounds the topmost item, which is the last one.
    for (const Battle::ItemBase* const item : slot->GetItems({}))
      lift(grid.GetVanticItem(item));
  }
  // A target without a view on the scene gets no marker, although it is still part of
  // _validTargetsCount.
  if (!place) return;
  const Platform::RectTransform& seen = *place->Transform().AsRectangle();
  auto& marker =
      *Copy(_controller->FindPart<BattleHud>()->TemplateOf("VanticBattleConsumableMarker"),
            &_markersContainer->Object())
           .Get<VanticBattleConsumableMarker>();
  marker.Object().SetActive(true);
  // For a slot, the marker covers the slot itself, and the frame then covers the item, which may
  // be larger. For a hero, the marker covers his view or an enemy's middle point, and the frame
  // isn't changed.
  marker.Init(target,
              slot ? *grid.GetVanticSlot(slot->Position())->Transform().AsRectangle() : seen,
              {this, &VanticBattleConsumableItems::OnPicked});
  if (slot) marker.Frame(seen);
  _markers.emplace_back(&marker);
}

// If the item needs all valid targets, the first tap uses it on all of them.
void VanticBattleConsumableItems::OnPicked() {
  const auto& item = *_activeVanticBattleConsumableItem->Item();
  const auto required = static_cast<size_t>(item.GetValidTargetsCount());
  // This is a separate list, so replacing its first entry below doesn't change the item's cached
  // targets.
  Battle::SkillTargetsList targets = item.GetCachedTargets();
  // If the item needs 2 of 5 valid targets, the first tap gives one picked marker and returns, and
  // the second gives two and uses the item. If it needs all 5, this block is skipped and the
  // cached targets are used as they are.
  if (required != _validTargetsCount) {
    Battle::TargetsDTO picked;
    for (const auto& marker : _markers)
      if (marker->IsPicked()) picked.Targets.push_back(&marker->Target());
    if (picked.Targets.size() != required) return;
    picked.MaxTargets = static_cast<int32_t>(required);
    // Replaces just the targets that had markers; other effects and chains keep their cached
    // targets.
    targets[0][0] = std::move(picked);
  }
  UseBattleConsumable(std::move(targets));
}

void VanticBattleConsumableItems::UseBattleConsumable(Battle::SkillTargetsList targets) {
  // The engine's item must be fetched before OnClickCancel, which clears the active slot. The
  // markers are destroyed there too, but the targets are already in the list.
  auto& item = *_activeVanticBattleConsumableItem->Item();
  OnClickCancel();
  _controller->OnUseBattleConsumableItem(item, std::move(targets));
}

void VanticBattleConsumableItems::OnClickCancel() {
  // Also runs when nothing is chosen, for example on hide or on any player action, so each step
  // has to cope with having nothing to undo.
  _activeVanticBattleConsumableItem = nullptr;
  // The list is emptied before the markers are destroyed, so _markers never refers to markers that
  // are being removed.
  for (const auto& marker : std::exchange(_markers, {}))
    if (marker) Destroy(&marker->Object());
  _drawOrderChanger.RestoreDrawOrder();
  _activeConsumable->SetActive(false);
  _battleConsumableTooltip->Hide();
}

bool VanticBattleConsumableItems::IsBarShown() const {
  return _bar->IsActive();
}

void VanticBattleConsumableItems::HideBar() const {
  // This lasts until the next ShowBar, which Init and ShowBattleSet call and which decides again
  // from the config and the inventory.
  _bar->SetActive(false);
}

}  // namespace Brannick::BattleScene
