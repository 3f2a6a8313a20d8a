/*
 * Connects the player's inventory to a screen with one item grid per category and the battle set
 * editor. Setup fills every grid and opens the General tab. After that, a tab change or an
 * inventory update leads to RefreshCurrentCategoryGrid, which works on the category kept in
 * _currentCategory. The panel around the screen forwards its own setup, tab and hide calls to it,
 * and hiding also ends edit mode.
 */
#include <algorithm>

#include "app/contract/main_screen.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/summons/battle_sets.h"
#include "screens/summons/inventory_items.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/tabs/tabs_view.h"

// The player's items, with a tab for each kind.
namespace Brannick::Ui {
namespace {

// The button of a tab, with a badge while shards in the tab can be merged.
class InventoryScreenTabButton : public TabButtonWithEnum<InventoryItemCategory> {
 public:
  void Describe(Platform::Fields& fields) override {
    TabButtonWithEnum::Describe(fields);
    fields(FIELDS(_badge));
  }

 protected:
  void CustomAwake() override {
    TabButtonWithEnum::CustomAwake();
    // The badge gets a delegate rather than a result, so each call of CanMerge reads the inventory
    // as it is at that moment.
    _badge->Setup(
        CollectBadge::Config{.Events = Services().BadgeActions()->ItemsEvents(),
                             .ExclamationDelegate = {this, [this] { return CanMerge(); }}});
  }

 private:
  bool CanMerge() const {
    const auto& items = Services().DataRoot()->CurrentPlayerItemsInventory().Data();
    // One suitable stack of shards is enough, so the search stops at the first match. It must be
    // usable, have the required amount and belong to the category of this button; shards that lie
    // in another tab don't count here.
    return std::ranges::any_of(items, [this](const auto& entry) {
      const auto& item = entry.second;
      return item->ItemTemplate()->Data().Type() == Tables::ItemType::HeroShards &&
             item->ItemTemplate()->CanBeUsed() && item->HaveRequiredAmount() &&
             IsInCategory(*item, static_cast<InventoryItemCategory>(Index()));
    });
  }

  Platform::Handle<CollectBadge> _badge;
};

class InventoryScreenTabInstance : public TabInstanceWithEnum<InventoryItemCategory> {};

// Holds the tabs. Only the open tab is updated with each change of the items. The others are
// updated when they are opened.
class InventoryScreen : public SceneObject {
 public:
  // May run again on a screen that was used before, so it returns to the General tab whatever was
  // open last.
  void Setup() {
    // Every grid is filled here, because later updates reach just the grids of the open category.
    for (const auto& grid : _inventoryGrids)
      grid->Refresh();
    _battleSetsEditor->Setup();
    _tabsViewConstant->TrySwitchingToTabWithEnum(InventoryItemCategory::General, true);
  }
  // Ending edit mode saves the battle set, so leaving the screen keeps the player's changes.
  void Leave() { _battleSetsEditor->ExitEditMode(); }
  void SwitchToTab(int32_t index) { _tabsViewConstant->SwitchToTab(index, true); }
  void OnGetMoreButtonClicked() { Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop}); }

  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_tabsViewConstant, _inventoryGrids, _battleSetsEditor));
    fields.Press("OnGetMoreButtonClicked", &InventoryScreen::OnGetMoreButtonClicked);
  }

 protected:
  void CustomAwake() override {
    SceneObject::CustomAwake();
    // Both handlers are bound here, before any tab change that they must see. The tab handler is
    // what keeps _currentCategory in step with the tabs view.
    _tabsViewConstant->TabChangedEvent.SubscribeOnceAsWeak(
        {this, &InventoryScreen::HandleTabChangedEvent});
    Services().DataRoot()->CurrentPlayerItemsInventory().DataUpdatedEvent.SubscribeOnceAsWeak(
        {this, &InventoryScreen::HandleDataUpdate}, true);
  }

 private:
  void HandleTabChangedEvent(const TabsViewTabChangedEventArgs& change) {
    // The index is cast straight to the category, so the tabs must stand in the order of the
    // enum's values. InventoryScreenTabButton relies on the same match.
    _currentCategory = static_cast<InventoryItemCategory>(change.NewTabIndex);
    // The category must be stored first, since the refresh picks its grids by it. This also brings
    // in changes that arrived while the tab was closed.
    RefreshCurrentCategoryGrid();
  }
  void HandleDataUpdate(const Ostrel::Core::EventArgs&) { RefreshCurrentCategoryGrid(); }
  void RefreshCurrentCategoryGrid() {
    for (const auto& grid : _inventoryGrids) {
      if (grid->InventoryItemCategory() == _currentCategory) grid->Refresh();
    }
    // The sets are made of inventory items, so they are set up again too, but only while their tab
    // is open. This comes after the grids, as in Setup.
    if (_currentCategory == InventoryItemCategory::BattleItems) _battleSetsEditor->Setup();
  }

  Platform::Handle<TabsViewConstant> _tabsViewConstant;
  std::vector<Platform::Handle<InventoryScreenTabData>> _inventoryGrids;
  Platform::Handle<BattleSetsEditor> _battleSetsEditor;

  // Set at run time, not by layouts.
  InventoryItemCategory _currentCategory = InventoryItemCategory::General;
};

class InventoryPanel : public PanelBehaviour {
 public:
  InventoryPanel() : PanelBehaviour(Brannick::PanelType::ItemsInventory) {}

  void OnPanelHide() override {
    // Must come before the base class hides the panel, so that the changes are saved first.
    _inventoryScreen->Leave();  // needed because a hidden screen may stay enabled
    PanelBehaviour::OnPanelHide();
  }
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields.SameObject(FIELDS(_inventoryScreen));
  }

 protected:
  void Setup() override {
    PanelBehaviour::Setup();
    _inventoryScreen->Setup();
  }
  void OpenTab(int32_t tabIndex) override { _inventoryScreen->SwitchToTab(tabIndex); }

 private:
  Platform::Handle<InventoryScreen> _inventoryScreen;
};

const Platform::Registered<InventoryScreenTabButton, InventoryScreenTabInstance, InventoryScreen,
                           InventoryPanel>
    registered;

}  // namespace
}  // namespace Brannick::Ui
