#pragma once

#include <memory>
#include <optional>

#include "data/tables/static/records.h"
#include "framework/core/events/weak_event.h"
#include "platform/scene/handle.h"
#include "ui/cards/items/item_card.h"
#include "ui/toolkit/items/item_extension.h"
#include "ui/toolkit/lists/grid_collection.h"
#include "ui/toolkit/lists/selection.h"
#include "ui/toolkit/lists/template_spawner.h"

namespace Brannick::Ui {

class ItemTypeIconSetter;

// An entry in a list of items: an item of the player, an ItemPair from a table, or a kind of item.
class InventoryItemSlot {
 public:
  explicit InventoryItemSlot(ItemPointer item) : ItemInstance(std::move(item)) {}
  InventoryItemSlot(Tables::ItemPair pair, bool tryShowItemCapacityBar)
      : ItemPair(std::move(pair)), TryShowItemCapacityBar(tryShowItemCapacityBar) {}
  InventoryItemSlot(ItemTemplatePointer item, std::optional<uint32_t> amount,
                    bool tryShowItemCapacityBar)
      : ItemTemplate(std::move(item)),
        ItemTemplateAmount(amount),
        TryShowItemCapacityBar(tryShowItemCapacityBar) {}

  bool IsEmpty() const { return !ItemInstance && !ItemPair && !ItemTemplate; }

  const ItemPointer ItemInstance;
  const std::optional<Tables::ItemPair> ItemPair;
  const ItemTemplatePointer ItemTemplate;
  const std::optional<uint32_t> ItemTemplateAmount;
  const bool TryShowItemCapacityBar = false;
};

class InventorySlotGridItem : public SceneObject {
 public:
  void Setup(const std::shared_ptr<InventoryItemSlot>& item);
  InventoryItemInstanceCardBehaviour& Card() const { return *_itemCard; }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _slotNotEmptySwitch;
  Platform::Handle<InventoryItemInstanceCardBehaviour> _itemCard;
};

class InventorySlotSelectableGridCollectionSlot
    : public SelectableGridCollectionSlot<InventoryItemSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<InventorySlotGridItem> _item;
};
using InventorySlotGridCollection = CollectionOf<InventorySlotSelectableGridCollectionSlot>;
using InventorySlotSelectableGridCollectionExtension =
    SelectableGridCollectionExtension<InventoryItemSlot>;

// A required amount of an item, shown beside the amount that the player has.
struct RequiredItem {
  ItemTemplatePointer ItemTemplate;
  uint32_t RequiredAmount = 0;
};
class RequiredItemSlotBehaviour : public SceneObject {
 public:
  void Setup(const ItemTemplatePointer& targetItem, uint32_t requiredAmount);
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<InventoryItemInstanceCardBehaviour> _item;
  Platform::Handle<TextSetter> _amountLabel;
  Platform::Handle<MultiSwitch> _requirementMetSwitch;
};
class RequiredItemCollectionSlot : public BasicGridCollectionSlot<RequiredItem> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<RequiredItemSlotBehaviour> _itemSlotBehaviour;
};
using RequiredItemGridCollection = ShortCollectionOf<RequiredItemCollectionSlot>;

// A slot that only shows the icon of a kind of item.
struct ItemTypeSlot {
  ItemTemplatePointer Item;
};
class ItemTypeGridCollectionSlot : public BasicGridCollectionSlot<ItemTypeSlot> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<ItemTypeIconSetter> _item;
};
using ItemTypeGridCollection = ShortCollectionOf<ItemTypeGridCollectionSlot>;

// Implemented by editors in which the player chooses the items that he takes into battles.
class IBattleSetsEditing {
 public:
  virtual ~IBattleSetsEditing() = default;
  virtual bool IsInEditMode() const = 0;

  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::GenericEventArgs<bool>> IsInEditModeChangedEvent;
};

// Changes the look of an item's card while the player is choosing items for battles.
class InventoryItemBattleItemExtension : public ItemExtension {
 public:
  void SetItem(const ItemTemplatePointer& item) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _isInBattleSetsEditModeSwitch;
};

}  // namespace Brannick::Ui
