/*
 * Selects and sorts the items of a category, and shows them in a grid that can act as the picker
 * for a battle set. The grid knows no set itself: it looks for an IBattleSetEditor among its
 * parents and asks it what is chosen and what still fits. A tap passes through
 * CanSelectionStateChange, and an accepted one reaches the editor as InsertCard or RemoveCard. The
 * editor's items then decide the marks whenever UpdateBattleItemsGridSlotsSelectionState runs.
 * Without an editor the grid is a plain list.
 */
#include "screens/summons/inventory_items.h"

#include <algorithm>

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "screens/summons/battle_sets.h"
#include "ui/toolkit/lists/virtual_grid_layout_group.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<InventoryScreenTabData> registered;

}  // namespace

bool IsInCategory(const Model::ItemInstance& item, InventoryItemCategory category) {
  const auto* const configs = SceneObject::Services().ClientConfigs();
  const auto kind = item.ItemTemplate();
  const bool isKnown = kind->Data().Id() != 0;  // false if the game no longer has this item
  // The checks run from left to right, so missing configs give false instead of a null access.
  // Until the configs are there, every category is therefore empty.
  return isKnown && configs && configs->ItemsClientConfig() &&
         configs->ItemsClientConfig()->DoesCategoryContainItem(category, kind->Data().Type());
}

std::vector<ItemPointer> GetInventoryByCategory(InventoryItemCategory category) {
  std::vector<ItemPointer> items;
  for (const auto& [id, item] :
       SceneObject::Services().DataRoot()->CurrentPlayerItemsInventory().Data()) {
    if (IsInCategory(*item, category)) items.push_back(item);
  }
  std::ranges::stable_sort(items, [](const ItemPointer& a, const ItemPointer& b) {
    const auto first = a->ItemTemplate();
    const auto second = b->ItemTemplate();
    // A positive difference puts a first: 5 stars against 3 gives 2, so the item with 5 comes
    // first. With equal stars the difference is 0 and the names decide. Items equal in both keep
    // their inventory order, because the sort is stable.
    const int stars = first->Data().Stars() - second->Data().Stars();
    return stars != 0 ? stars > 0 : Base::CompareNames(first->Name(), second->Name()) < 0;
  });
  return items;
}

void InventoryScreenTabData::CustomAwake() {
  SceneObject::CustomAwake();
  auto& selection = _grid->Get<InventorySlotSelectableGridCollectionExtension>();
  // A set holds several items, so marking one must not clear the others.
  selection.SetMultipleSelection(true);
  selection.SelectedSlotChangedEvent.Add(
      {this, &InventoryScreenTabData::SelectableGridExtensionOnSelectedSlotChangedEvent});
}

// Null if the list isn't inside an editor.
IBattleSetEditor* InventoryScreenTabData::SetsEditor() const {
  // Looked up at each use and not stored, so the same list works under any kind of editor or under
  // none.
  return Object().GetInParents<IBattleSetEditor>();
}

void InventoryScreenTabData::Refresh() {
  // The slots are created anew, so marks that point to the old slot objects no longer fit. That is
  // why the selection is set again at the end, after the grid has received the new slots.
  _itemSlots.clear();
  for (const ItemPointer& item : GetInventoryByCategory(_inventoryItemCategory))
    _itemSlots.push_back(std::make_shared<InventoryItemSlot>(item));
  const auto config = std::make_shared<GridTypes<InventoryItemSlot>::SlotConfig>();
  config->CanSelectionStateChange = [this](const Slot& slot, SelectedState state) {
    return CanSelectionStateChange(slot, state);
  };
  config->ClickedNotSelectableAction = [this](const Slot&) { ClickedNotSelectableAction(); };
  _grid->Setup({config}, _itemSlots);
  _emptySwitch->SetState(_itemSlots.empty());
  UpdateBattleItemsGridSlotsSelectionState();
}

void InventoryScreenTabData::UpdateBattleItemsGridSlotsSelectionState() {
  const IBattleSetEditor* const editor = SetsEditor();
  // Stays empty without an editor or outside edit mode, and passing the empty list on then clears
  // all marks.
  std::vector<Slot> chosen;
  if (editor && editor->IsInEditMode()) {
    std::ranges::copy_if(_itemSlots, std::back_inserter(chosen), [editor](const Slot& slot) {
      // Compares the items themselves, not their kinds, with what the set holds.
      return std::ranges::count(editor->CurrentItems(), slot->ItemInstance) != 0;
    });
  }
  _grid->Get<InventorySlotSelectableGridCollectionExtension>().SetSelectedItems(std::move(chosen));
}

bool InventoryScreenTabData::CanSelectionStateChange(const Slot& slot, SelectedState state) const {
  const IBattleSetEditor* const editor = SetsEditor();
  if (!editor || !editor->IsInEditMode()) return false;
  // The state is the one before the tap. A marked item can always be taken out, even of a full
  // set, while an unmarked one needs the editor's consent.
  return state == SelectedState::Selected || editor->CanInsertItemCard(slot->ItemInstance);
}

void InventoryScreenTabData::ClickedNotSelectableAction() const {
  const IBattleSetEditor* const editor = SetsEditor();
  // Also applies to refusals outside edit mode. Editors that don't override OnItemRefused ignore
  // it.
  if (editor) editor->OnItemRefused();
}

void InventoryScreenTabData::SelectableGridExtensionOnSelectedSlotChangedEvent(const Slot& slot,
                                                                               bool isAdded) {
  IBattleSetEditor* const editor = SetsEditor();
  if (!editor) return;
  // The editor changes its set here, and may in turn update the marks of this list, as
  // EditBattleSetPanel does in its Refresh.
  isAdded ? editor->InsertCard(slot->ItemInstance) : editor->RemoveCard(slot->ItemInstance);
}

void InventoryScreenTabData::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_inventoryItemCategory, _grid, _emptySwitch));
}

}  // namespace Brannick::Ui
