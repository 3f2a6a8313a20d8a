#include <algorithm>
#include <array>
#include <functional>

#include "app/contract/client_configs.h"
#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/inventory.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/battle_sets.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/cards/items/item_card.h"
#include "ui/cards/items/item_slots.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/battle_consumable_tooltip.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/configs/lookup_configs.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"
#include "ui/toolkit/switches/multi_switch.h"
#include "ui/toolkit/tabs/tabs.h"

// What the player has, and what of it goes into his battles.
namespace Brannick::Ui {
namespace {

using Items = std::vector<ItemPointer>;
using Places = Model::BattleSetModel::Places;

bool IsOf(InventoryItemCategory category, const Model::ItemInstance& item) {
  const auto* const configs = SceneObject::Services().ClientConfigs();
  return configs && configs->ItemsClientConfig() &&
         configs->ItemsClientConfig()->DoesCategoryContainItem(category,
                                                               item.ItemTemplate()->Data().Type());
}

// The best first, then by name.
Items ItemsOf(InventoryItemCategory category) {
  Items items;
  for (const auto& [id, item] :
       SceneObject::Services().DataRoot()->CurrentPlayerItemsInventory().Data()) {
    if (IsOf(category, *item)) items.push_back(item);
  }
  std::ranges::stable_sort(items, [](const ItemPointer& a, const ItemPointer& b) {
    const auto first = a->ItemTemplate();
    const auto second = b->ItemTemplate();
    const int stars = first->Data().Stars() - second->Data().Stars();
    return stars != 0 ? stars > 0 : first->Name() < second->Name();
  });
  return items;
}

// A list of items in which those of a battle set are marked.
class ItemPicker {
 public:
  using OnTapped = std::function<void(const ItemPointer&)>;

  static void Show(InventorySlotGridCollection& grid, const Items& items, const Places* chosen,
                   OnTapped onTapped) {
    InventorySlotGridCollection::Items slots;
    InventorySlotGridCollection::Items selected;
    for (const ItemPointer& item : items) {
      slots.push_back(std::make_shared<InventoryItemSlot>(item));
      if (chosen && std::ranges::count(*chosen, item) != 0) selected.push_back(slots.back());
    }
    const auto config = std::make_shared<GridTypes<InventoryItemSlot>::SlotConfig>();
    config->CanSelectionStateChange = [](const auto&, SelectedState) { return false; };
    config->ClickedNotSelectableAction = [onTapped](const auto& slot) {
      if (onTapped) onTapped(slot->ItemInstance);
    };
    auto& selection = grid.Get<InventorySlotSelectableGridCollectionExtension>();
    grid.Setup({config}, std::move(slots));
    selection.SetMultipleSelection(true);
    selection.SetSelectedItems(std::move(selected));
  }
};

// One place of a battle set.
class BattleSetSlot : public SceneObject {
 public:
  struct State {
    ItemPointer Item;
    bool IsActive = false;
    bool IsEditing = false;
  };

  void Setup(const State& state, std::function<void()> onTapped) {
    _onTapped = std::move(onTapped);
    _slotEmptySwitch->SetState(!state.Item);
    _slotActive->SetState(state.IsActive);
    _removeSwitch->SetState(state.IsEditing && state.Item);
    if (state.Item) _itemCard->Setup(state.Item);
  }
  void OnClick() {
    if (const auto tell = _onTapped) tell();
  }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_itemCard, _slotEmptySwitch, _slotActive, _removeSwitch));
    fields.Press("OnClick", &BattleSetSlot::OnClick);
  }

 private:
  Platform::Handle<InventoryItemInstanceCardBehaviour> _itemCard;
  Platform::Handle<MultiSwitch> _slotEmptySwitch;
  Platform::Handle<MultiSwitch> _slotActive;
  Platform::Handle<MultiSwitch> _removeSwitch;

  // At run time.
  std::function<void()> _onTapped;
};

// A battle set while it is changed. What the server doesn't know yet stays here.
struct BattleSetDraft {
  int32_t Index = 0;
  Places Items;
  int32_t ActiveSlot = -1;  // takes the next item

  void ActivateFirstEmpty() {
    const auto empty = std::ranges::find(Items, nullptr);
    ActiveSlot = empty == Items.end() ? -1 : static_cast<int32_t>(empty - Items.begin());
  }
  bool CanInsert(const ItemPointer& item) const {
    return ActiveSlot >= 0 && !Items[ActiveSlot] && std::ranges::count(Items, item) == 0;
  }
  // Puts the item in, or takes it out. False when there is no place for it.
  bool Toggle(const ItemPointer& item) {
    if (const auto held = std::ranges::find(Items, item); held != Items.end()) {
      ActiveSlot = static_cast<int32_t>(held - Items.begin());
      *held = nullptr;
      return true;
    }
    if (!CanInsert(item)) return false;
    Items[ActiveSlot] = item;
    ActivateFirstEmpty();
    return true;
  }
};

Places SavedPlaces(int32_t index) {
  Places places;
  auto& slots = SceneObject::Services().DataRoot()->BattleSets().Sets()[index].Slots();
  for (size_t i = 0; i < places.size(); ++i)
    places[i] = slots[i].Item();
  return places;
}

void Save(const BattleSetDraft& draft, bool waits, Base::Callback<void()> onSaved = {}) {
  ServiceLocator& services = SceneObject::Services();
  auto& set = services.DataRoot()->BattleSets().Sets()[draft.Index];
  set.SetNewData(draft.Items);
  set.SendStateToServer(services, waits, std::move(onSaved));
}

// The places of one set.
class BattleSet : public BasicGridCollectionSlot<BattleSetDraft> {
 public:
  using OnTapped = std::function<void(int32_t slot)>;

  void Show(const BattleSetDraft& draft, bool isEditing, const OnTapped& onTapped) {
    for (int32_t i = 0; i < std::ssize(_slots) && i < std::ssize(draft.Items); ++i) {
      _slots[i]->Setup({draft.Items[i], isEditing && i == draft.ActiveSlot, isEditing},
                       [onTapped, i] { onTapped(i); });
    }
  }
  void Describe(Platform::Fields& fields) override {
    BasicGridCollectionSlot::Describe(fields);
    fields(FIELDS(_slots));
  }

 protected:
  void SetupItem(const ConfigPointer&, const ItemPointer&) override {}

 private:
  std::vector<Platform::Handle<BattleSetSlot>> _slots;
};
using BattleSetsGridCollection = CollectionOf<BattleSet>;

// The three sets side by side. A tap on an empty place begins to change them.
class BattleSetsEditor : public SceneObject, public IBattleSetsEditing {
 public:
  int32_t CurrentSetIndex() const { return _current; }
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<int32_t>>
      CurrentSetStateChangedEvent;

  bool IsInEditMode() const override { return _isInEditMode; }
  const Places& CurrentPlaces() const { return _drafts[_current]->Items; }

  void Setup(std::function<void()> onChanged) {
    _onChanged = std::move(onChanged);
    if (_isInEditMode) return;  // what isn't saved yet stays
    BattleSetsGridCollection::Items drafts;
    for (int32_t i = 0; i < Model::BattleSetsModel::BATTLE_SETS_COUNT; ++i) {
      _drafts[i] = std::make_shared<BattleSetDraft>(BattleSetDraft{i, SavedPlaces(i)});
      drafts.push_back(_drafts[i]);
    }
    _sets->Setup(std::move(drafts));
    Refresh();
  }
  void EnterEditMode() { SetEditMode(true); }
  void ExitEditMode() { SetEditMode(false); }
  void Previous() { _sets->Grid()->Snap(std::max(_current - 1, 0), false); }
  void Next() {
    _sets->Grid()->Snap(std::min(_current + 1, Model::BattleSetsModel::BATTLE_SETS_COUNT - 1),
                        false);
  }
  void OnItemTapped(const ItemPointer& item) {
    if (!_isInEditMode) return;
    if (!_drafts[_current]->Toggle(item)) return Toast("T_BATTLE_ITEM_DECK_FULL");
    Refresh();
  }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_sets, _currentSetNumberLabel, _isInEditModeBroadcast,
                  _currentSetDisplayLeftArrowSwitch, _currentSetDisplayRightArrowSwitch));
    fields.Press("Previous", &BattleSetsEditor::Previous);
    fields.Press("Next", &BattleSetsEditor::Next);
    fields.Press("ExitEditMode", &BattleSetsEditor::ExitEditMode);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    for (auto& draft : _drafts)
      draft = std::make_shared<BattleSetDraft>();
    _sets->SetupGridItemEvent.Add({this, [this](const auto&, auto&, int) { _isStale = true; }});
    _sets->Grid()->ShowPages().TargetIndexChangedEvent.Add(
        {this, [this](int index) {
           if (index < 0 || index >= std::ssize(_drafts)) return;
           _current = index;
           _drafts[_current]->ActivateFirstEmpty();
           Refresh();
         }});
  }
  // Whoever leaves in the middle keeps what he has changed.
  void CustomOnDisable() override {
    if (ServiceLocator()) ExitEditMode();
    SceneObject::CustomOnDisable();
  }
  void OnLateUpdate() override {
    if (std::exchange(_isStale, false)) ShowSets();
  }

 private:
  void SetEditMode(bool isOn) {
    if (std::exchange(_isInEditMode, isOn) == isOn) return;
    if (!isOn) {
      for (const auto& draft : _drafts) {
        if (draft->Items != SavedPlaces(draft->Index)) Save(*draft, false);
      }
    }
    IsInEditModeChangedEvent.Invoke(Ostrel::Core::GenericEventArgs<bool>(isOn));
    Refresh();
  }
  void OnSlotTapped(int32_t slot) {
    BattleSetDraft& draft = *_drafts[_current];
    if (!_isInEditMode) {
      if (draft.Items[slot]) return;
      draft.ActiveSlot = slot;
      return EnterEditMode();
    }
    if (draft.Items[slot]) draft.Items[slot] = nullptr;
    draft.ActiveSlot = slot;
    Refresh();
  }
  void Refresh() {
    _isInEditModeBroadcast->SetState(_isInEditMode);
    _currentSetNumberLabel->SetText({_current + 1});
    _currentSetDisplayLeftArrowSwitch->SetState(_current > 0);
    _currentSetDisplayRightArrowSwitch->SetState(_current + 1 < std::ssize(_drafts));
    ShowSets();
    CurrentSetStateChangedEvent.Invoke(Ostrel::Core::GenericEventArgs<int32_t>(_current));
    if (const auto tell = _onChanged) tell();
  }
  void ShowSets() {
    for (auto* const set : _sets->Object().GetAllBelow<BattleSet>()) {
      const auto draft = set->Item();
      if (!draft) continue;
      set->Show(*draft, _isInEditMode && draft->Index == _current,
                [this](int32_t slot) { OnSlotTapped(slot); });
    }
  }

  Platform::Handle<BattleSetsGridCollection> _sets;
  Platform::Handle<TextSetter> _currentSetNumberLabel;
  Platform::Handle<MultiSwitch> _isInEditModeBroadcast;
  Platform::Handle<MultiSwitch> _currentSetDisplayLeftArrowSwitch;
  Platform::Handle<MultiSwitch> _currentSetDisplayRightArrowSwitch;

  // At run time.
  std::array<std::shared_ptr<BattleSetDraft>, Model::BattleSetsModel::BATTLE_SETS_COUNT> _drafts;
  int32_t _current = 0;
  bool _isInEditMode = false;
  bool _isStale = false;
  std::function<void()> _onChanged;
};

// One of the sets among all of them, with its number where the layout shows it.
class BattleSetsEditorSetNumberDisplayElement : public TemplateSpawnerConfigurableItem {
 public:
  void OnItemSpawned(const OnSpawnedMessageParams& parameters) override {
    _index = parameters.ItemIndex;
    if (_indexLabel) _indexLabel->SetText({_index + 1});
    _editor->CurrentSetStateChangedEvent.SubscribeOnceAsWeak(
        {this, &BattleSetsEditorSetNumberDisplayElement::HandleCurrentSetStateChangedEvent}, true);
    _isCurrentTeamSwitch->SetState(_index == _editor->CurrentSetIndex());
  }
  void HandleCurrentSetStateChangedEvent(const Ostrel::Core::GenericEventArgs<int32_t>& current) {
    _isCurrentTeamSwitch->SetState(_index == current.Data());
  }
  void Describe(Platform::Fields& fields) override {
    TemplateSpawnerConfigurableItem::Describe(fields);
    fields.Above(FIELDS(_editor));
    fields.SameObject(FIELDS(_isCurrentTeamSwitch));
    fields.Optional(FIELDS(_indexLabel));
  }

 private:
  Platform::Handle<BattleSetsEditor> _editor;
  Platform::Handle<TextSetter> _indexLabel;
  Platform::Handle<MultiSwitch> _isCurrentTeamSwitch;

  // At run time.
  int32_t _index = 0;
};

// Marked while shards in it can be merged.
class InventoryScreenTabButton : public TabButtonWithEnum<InventoryItemCategory> {
 public:
  void Describe(Platform::Fields& fields) override {
    TabButtonWithEnum::Describe(fields);
    fields(FIELDS(_badge));
  }

 protected:
  void CustomAwake() override {
    TabButtonWithEnum::CustomAwake();
    if (!ServiceLocator()) return;
    _badge->Setup(
        CollectBadge::Config{.Events = Services().BadgeActions()->ItemsEvents(),
                             .ExclamationDelegate = {this, [this] { return CanMerge(); }}});
  }

 private:
  bool CanMerge() const {
    const auto& items = Services().DataRoot()->CurrentPlayerItemsInventory().Data();
    return std::ranges::any_of(items, [this](const auto& entry) {
      const auto& item = entry.second;
      return item->ItemTemplate()->Data().Type() == Tables::ItemType::HeroShards &&
             item->ItemTemplate()->CanBeUsed() && item->HaveRequiredAmount() &&
             IsOf(static_cast<InventoryItemCategory>(Index()), *item);
    });
  }

  Platform::Handle<CollectBadge> _badge;
};

// All items of the player, by what they are for. Below those for battles lie the battle sets.
class InventoryPanel : public PanelBehaviour {
 public:
  InventoryPanel() : PanelBehaviour(Brannick::PanelType::ItemsInventory) {}

  void OnGetMoreButtonClicked() { Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop}); }
  void OnSystemBackButtonPressed() override {
    if (_battleSetsEditor->IsInEditMode()) return _battleSetsEditor->ExitEditMode();
    PanelBehaviour::OnSystemBackButtonPressed();
  }
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_tabs, _grid, _emptySwitch, _battleItemsSwitch, _battleSetsEditor));
    fields.Press("OnGetMoreButtonClicked", &InventoryPanel::OnGetMoreButtonClicked);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    for (const auto& tab : _tabs) {
      tab->ButtonClickedEvent.SubscribeOnceAsWeak(
          {this, [this](const auto& click) { OpenTab(click.Data()->Index()); }});
    }
    Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, [this](const auto&) { Refresh(); }}, true);
  }
  void Setup() override {
    PanelBehaviour::Setup();
    OpenTab(static_cast<int32_t>(_currentCategory));
  }
  void OpenTab(int32_t tabIndex) override {
    _currentCategory = static_cast<InventoryItemCategory>(tabIndex);
    for (const auto& tab : _tabs)
      tab->SetIsSelected(tab->Index() == tabIndex);
    const bool areForBattles = _currentCategory == InventoryItemCategory::BattleItems;
    if (!areForBattles) _battleSetsEditor->ExitEditMode();
    _battleItemsSwitch->SetState(areForBattles);
    Refresh();
  }

 private:
  void Refresh() {
    const bool areForBattles = _currentCategory == InventoryItemCategory::BattleItems;
    if (areForBattles) return _battleSetsEditor->Setup([this] { ShowItems(); });
    ShowItems();
  }
  void ShowItems() {
    const Items items = ItemsOf(_currentCategory);
    _emptySwitch->SetState(items.empty());
    ItemPicker::Show(
        *_grid, items,
        _battleSetsEditor->IsInEditMode() ? &_battleSetsEditor->CurrentPlaces() : nullptr,
        [this](const ItemPointer& item) { _battleSetsEditor->OnItemTapped(item); });
  }

  std::vector<Platform::Handle<InventoryScreenTabButton>> _tabs;
  Platform::Handle<InventorySlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _emptySwitch;
  Platform::Handle<MultiSwitch> _battleItemsSwitch;
  Platform::Handle<BattleSetsEditor> _battleSetsEditor;

  // At run time.
  InventoryItemCategory _currentCategory = InventoryItemCategory::General;
};

// The first set, right before a battle.
class EditBattleSetPanel : public PanelOf<EditBattleSetPanelConfig>, public IBattleSetsEditing {
 public:
  bool IsInEditMode() const override { return true; }
  void SendToServerAndClose() {
    Save(_draft, true, {this, [this] { Close(); }});
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_battleSet, _grid, _noItemsSwitch));
    fields.Press("SendToServerAndClose", &EditBattleSetPanel::SendToServerAndClose);
  }

 protected:
  void Setup(EditBattleSetPanelConfig&) override {
    _draft = {0, SavedPlaces(0)};
    _draft.ActivateFirstEmpty();
    Refresh();
  }

 private:
  void Refresh() {
    _battleSet->Show(_draft, true, [this](int32_t slot) {
      _draft.Items[slot] = nullptr;
      _draft.ActiveSlot = slot;
      Refresh();
    });
    const Items items = ItemsOf(InventoryItemCategory::BattleItems);
    _noItemsSwitch->SetState(items.empty());
    ItemPicker::Show(*_grid, items, &_draft.Items, [this](const ItemPointer& item) {
      if (!_draft.Toggle(item)) return Toast("T_BATTLE_ITEM_DECK_FULL");
      Refresh();
    });
  }

  Platform::Handle<BattleSet> _battleSet;
  Platform::Handle<InventorySlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _noItemsSwitch;

  // At run time.
  BattleSetDraft _draft;
};

// Explains items for battles, one after the other and each once.
class NewBattleItemPopup : public PanelOf<NewBattleItemPopupConfig> {
 public:
  NewBattleItemPopup() : PanelOf({.IsFullScreen = false}) {}

  void OnContinueButtonPressed() {
    ++_current;
    ShowNext();
  }
  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_tooltip, _image));
    fields.Press("OnContinueButtonPressed", &NewBattleItemPopup::OnContinueButtonPressed);
  }

 protected:
  void Setup(NewBattleItemPopupConfig& config) override {
    _items = config.NewItems;
    _current = 0;
    ShowNext();
  }

 private:
  void ShowNext() {
    const auto hasNoPicture = [](const BattleItem& item) {
      return !item.ItemTemplate || item.ItemTemplate->Data().Infographic() == 0;
    };
    while (_current < _items.size() && hasNoPicture(_items[_current]))
      ++_current;
    if (_current >= _items.size()) return Close();
    const BattleItem& item = _items[_current];
    _tooltip->Show(item, {});
    _image->LoadAssetAsync(*Services().AssetsLoader(), item.ItemTemplate->Data().Infographic());
    const uint16_t id = item.ItemTemplate->Data().Id();
    Services().LocalData()->SeenItemTooltips().Modify([id](std::vector<uint16_t>& seen) {
      if (std::ranges::count(seen, id) == 0) seen.push_back(id);
    });
  }

  Platform::Handle<BattleConsumableTooltip> _tooltip;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _image;

  // At run time.
  std::vector<BattleItem> _items;
  size_t _current = 0;
};

const Platform::Registered<BattleSetSlot, BattleSet, BattleSetsEditor,
                           BattleSetsEditorSetNumberDisplayElement, InventoryScreenTabButton,
                           InventoryPanel, EditBattleSetPanel, NewBattleItemPopup>
    registered;
const Platform::Registered<BattleSetsGridCollection> sets("BattleSetsGridCollection");

}  // namespace
}  // namespace Brannick::Ui
