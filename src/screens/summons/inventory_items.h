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

// Whether it is one of the items of this kind.
bool IsInCategory(const Model::ItemInstance& item, InventoryItemCategory category);
// What the player has of them: the best first, then by name.
std::vector<ItemPointer> GetInventoryByCategory(InventoryItemCategory category);

// The player's items of one kind. Below somebody who fills a battle set, those in it are marked,
// and a tap puts one in or takes it out.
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

  // At run time.
  std::vector<Slot> _itemSlots;
};

}  // namespace Brannick::Ui
