/*
 * Connects the item cards with the grids that list them. A grid hands each slot its entry through
 * SetupItem, and the slot passes it on to a component that fills the card, the amounts or the
 * icon. Entries may be of several kinds, so the slot for inventory items chooses the matching
 * Setup of the card. The extension at the end works from the card's side instead: it follows the
 * edit mode of an editor above it in the scene.
 */
#include "ui/cards/items/item_slots.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/items/item_displays.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<InventorySlotGridItem, InventorySlotSelectableGridCollectionSlot,
                           RequiredItemSlotBehaviour, RequiredItemCollectionSlot,
                           ItemTypeGridCollectionSlot, InventoryItemBattleItemExtension>
    registered;
// The collections and the selection extension are aliases of template classes, so each is
// registered under an explicit name.
const Platform::Registered<InventorySlotGridCollection> items("InventorySlotGridCollection");
const Platform::Registered<InventorySlotSelectableGridCollectionExtension> selection(
    "InventorySlotSelectableGridCollectionExtension");
const Platform::Registered<RequiredItemGridCollection> requiredItems("RequiredItemGridCollection");
const Platform::Registered<ItemTypeGridCollection> types("ItemTypeGridCollection");

}  // namespace

// A null entry, which is also logged, and an empty one both turn the switch off and leave the card
// untouched. It then still holds its last item, so the switch has to hide it.
void InventorySlotGridItem::Setup(const std::shared_ptr<InventoryItemSlot>& item) {
  if (!item) GLog::Warning("Cannot set inventory grid item: InventoryItemSlot is null", this);
  const bool isFilled = item && !item->IsEmpty();
  if (_slotNotEmptySwitch) _slotNotEmptySwitch->SetState(isFilled);
  if (!isFilled) return;
  // The constructors of InventoryItemSlot each fill only one of the three sources, so the order of
  // these tests doesn't change the result. Only a pair or a template with an amount can ask for
  // the experience bar.
  if (item->ItemPair) return _itemCard->Setup(*item->ItemPair, item->TryShowItemCapacityBar);
  if (item->ItemInstance) return _itemCard->Setup(item->ItemInstance);
  // Tests whether an amount was given, not whether it is above zero: an amount of 0 is shown as a
  // number, while a missing one hides the count label.
  if (!item->ItemTemplateAmount) return _itemCard->Setup(item->ItemTemplate);
  _itemCard->Setup(item->ItemTemplate, {.Count = *item->ItemTemplateAmount,
                                        .TryShowItemCapacityBar = item->TryShowItemCapacityBar});
}

void InventorySlotGridItem::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_itemCard, _slotNotEmptySwitch));
}

void InventorySlotSelectableGridCollectionSlot::SetupItem(const ConfigPointer&,
                                                          const ItemPointer& item) {
  _item->Setup(item);
}

void InventorySlotSelectableGridCollectionSlot::Describe(Platform::Fields& fields) {
  SelectableGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_item));
}

// Compares what the player owns with what is needed. The amounts are read once, so the slot needs
// another Setup to show a changed inventory. A null item leaves the slot as it was.
void RequiredItemSlotBehaviour::Setup(const ItemTemplatePointer& targetItem,
                                      uint32_t requiredAmount) {
  if (!targetItem) return;
  const auto& services = Services();
  // This Setup shows no number on the card, as the two amounts have their own label here.
  _item->Setup(targetItem);
  const uint32_t owned = services.DataRoot()->CurrentPlayerItemsInventory().GetTotalItemsAmount(
      targetItem->Data().Id());
  const Model::StringFormatter& formatter = *services.StringFormatter();
  _amountLabel->SetText(
      {formatter.FormatCurrencyAmount(owned), formatter.FormatCurrencyAmount(requiredAmount)});
  // Has to come after the card's Setup, which may have hidden this very label if the layout also
  // uses it as the card's count label.
  _amountLabel->Object().SetActive(true);
  // An exact match is enough: 8 of 8 turns the switch on, 7 of 8 turns it off. A required amount
  // of 0 is met even if the player owns none.
  if (_requirementMetSwitch) _requirementMetSwitch->SetState(owned >= requiredAmount);
}

void RequiredItemSlotBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_item, _amountLabel, _requirementMetSwitch));
}

void RequiredItemCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  // A null template is handled in the behaviour's Setup, but the entry itself must exist.
  _itemSlotBehaviour->Setup(item->ItemTemplate, item->RequiredAmount);
}

void RequiredItemCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields.SameObject(FIELDS(_itemSlotBehaviour));
}

void ItemTypeGridCollectionSlot::SetupItem(const ConfigPointer&, const ItemPointer& item) {
  // The setter takes a reference to the template, so an entry in this grid must have its template
  // set.
  _item->Setup(*item->Item);
}

void ItemTypeGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_item));
}

// Finds the editor for battle items among the card's parents. The card's layout doesn't name an
// editor, so all such editors can use the same layout.
void InventoryItemBattleItemExtension::SetItem(const ItemTemplatePointer&) {
  auto* const editing = Object().GetInParents<IBattleSetsEditing>();
  // Outside an editor, for example in a plain list, the switch keeps the state that it has.
  if (!editing) return;
  // The event only reports later changes, so the present mode has to be read once here. Otherwise
  // a card that is filled while editing is already on would keep its old look until the next
  // change.
  _isInBattleSetsEditModeSwitch->SetState(editing->IsInEditMode());
  editing->IsInEditModeChangedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::GenericEventArgs<bool>& isOn) {
         _isInBattleSetsEditModeSwitch->SetState(isOn.Data());
       }});
}

void InventoryItemBattleItemExtension::Describe(Platform::Fields& fields) {
  ItemExtension::Describe(fields);
  fields(FIELDS(_isInBattleSetsEditModeSwitch));
}

}  // namespace Brannick::Ui
