#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"
#include "ui/cards/items/item_slots.h"
#include "ui/toolkit/configs/lookup_configs.h"

namespace Brannick::Ui {

class IBattleSetEditor;
class MultiSwitch;

// False for items that the game no longer has.
bool IsInCategory(const Model::ItemInstance& item, InventoryItemCategory category);
// Returns the player's items of this category: the most stars first, then by name.
std::vector<ItemPointer> GetInventoryByCategory(InventoryItemCategory category);

// Lists the player's items of one category. Inside an IBattleSetEditor, the items of its set are
// marked, and a tap adds an item to the set or removes it.
class InventoryScreenTabData : public SceneObject {
 public:
  Ui::InventoryItemCategory InventoryItemCategory() const { return _inventoryItemCategory; }
  void Refresh();
  void UpdateBattleItemsGridSlotsSelectionState();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  using Slot = std::shared_ptr<InventoryItemSlot>;

  IBattleSetEditor* SetsEditor() const;
  bool CanSelectionStateChange(const Slot& slot, SelectedState state) const;
  void ClickedNotSelectableAction() const;
  void SelectableGridExtensionOnSelectedSlotChangedEvent(const Slot& slot, bool isAdded);

  Ui::InventoryItemCategory _inventoryItemCategory{};
  Platform::Handle<InventorySlotGridCollection> _grid;
  Platform::Handle<MultiSwitch> _emptySwitch;

  // Set at run time, not by layouts.
  std::vector<Slot> _itemSlots;
};

}  // namespace Brannick::Ui
