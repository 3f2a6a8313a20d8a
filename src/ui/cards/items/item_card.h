#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/contract/scene_object.h"
#include "data/tables/static/items.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/items/item_extension.h"

namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Label;
}
namespace Brannick::Model {
class ItemInstance;
class ItemTemplate;
}  // namespace Brannick::Model
namespace Brannick::Tables {
class ItemPair;
}

namespace Brannick::Ui {

class CollectBadge;
class DynamicProgressBar;
class MultiSwitch;
class MultiSwitchText;
class Plate;
class TemplateSpawnerHelper;
class TextSetter;

using ItemPointer = std::shared_ptr<Model::ItemInstance>;
using ItemTemplatePointer = std::shared_ptr<Model::ItemTemplate>;

// Opens the popup for using an item, if the item can be used.
class ItemUseAction : public SceneObject {
 public:
  void SetItem(ItemPointer item);
  bool CanItemBeUsed() const;
  void Use();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _switch;  // on if the item can be used at all
  // On if the item can be used and the player has enough of it.
  Platform::Handle<MultiSwitch> _readySwitch;

  // Set at run time, not by layouts.
  ItemPointer _item;
};
class ItemUseActionRequirementBehaviour : public RequirementBehaviourBase {
 public:
  bool IsMet() override { return !_itemUseAction || _itemUseAction->CanItemBeUsed(); }
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<ItemUseAction> _itemUseAction;
};

// Colours the card by its item's number of stars.
class ItemStarsLook : public ItemExtension {
 public:
  void SetItem(const ItemTemplatePointer& item) override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<Plate> _plate;
};

// How to show the amounts of items of one type, for example with the stack size, as in "12/20".
struct CustomAmountDisplayRule {
  enum class StackType : int32_t { BattleStack, RequiredShards };
  friend constexpr auto EnumNames(StackType) {
    using enum StackType;
    return std::to_array<Base::EnumEntry>(
        {{BattleStack, "BattleStack"}, {RequiredShards, "RequiredShards"}});
  }
  Tables::ItemType ItemType = Tables::ItemType::None;
  StackType Stack = StackType::BattleStack;
  bool LimitAmountToStackSize = false;
  bool DisplayStackSize = true;
  void Describe(Platform::Fields& fields);
};
class ItemAmountLabelStackSetter : public ExtendedBehaviour {
 public:
  using StackType = CustomAmountDisplayRule::StackType;
  // `defaultAmountSetAction` is called for items without a rule.
  void Setup(const ItemPointer& item, const std::function<void()>& defaultAmountSetAction);
  uint32_t GetStackSize(StackType type) const;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _displayAmountWithStackSizeSwitch;
  Platform::Handle<TextSetter> _amountLabel;
  Platform::Handle<TextSetter> _amountLabelWithStackSize;
  std::vector<CustomAmountDisplayRule> _customAmountDisplayRules;

  // Set at run time, not by layouts.
  ItemTemplatePointer _itemTemplate;
};

// Shows an item: one that the player has, a kind of item with or without an amount, or a chest with
// something in it.
class InventoryItemInstanceCardBehaviour : public SceneObject {
 public:
  struct Amount {
    uint32_t Count = 0;
    std::string AdditionalFormatTags = {};  // markup in front of the number
    // if the item is experience, shows the player's progress to the next level
    bool TryShowItemCapacityBar = false;
  };

  void Setup(const ItemPointer& item);
  void Setup(uint16_t itemTemplateId);
  void Setup(const ItemTemplatePointer& item);
  void Setup(const ItemTemplatePointer& item, const Amount& amount);
  void Setup(const Tables::ItemPair& item, bool showItemCapacityBar);
  void SetupLoot(uint16_t lootTemplateId);

  void SetupAmount(uint32_t count, const std::string& additionalFormatTags);
  void SetupCapacityBar(Tables::ItemType type, uint32_t amount);
  void HideCapacityBar();
  void PrintInfo();
  // Null for a chest.
  const ItemTemplatePointer& Template() const { return _itemTemplate; }
  void Describe(Platform::Fields& fields) override;

 private:
  // What the card shows where the amount usually is.
  enum class CountLabelType : int32_t { Amount, Other, None };
  friend constexpr auto EnumNames(CountLabelType) {
    using enum CountLabelType;
    return std::to_array<Base::EnumEntry>({{Amount, "Amount"}, {Other, "Other"}, {None, "None"}});
  }

  void SetupInternal(const ItemTemplatePointer& item);
  void ShowPicture(uint64_t fileId, int32_t stars);
  void TellExtensions(const ItemTemplatePointer& item);
  void SetUseAction(const ItemPointer& item);
  void ShowCountLabel(CountLabelType type) const;

  Platform::Handle<Ostrel::Vantic::OstrelImage> _icon;
  Platform::Handle<TemplateSpawnerHelper> _starsSpawner;
  Platform::Handle<TextSetter> _countLabel;
  Platform::Handle<MultiSwitchText> _countAdditionalFormatTagsSwitch;
  Platform::Handle<MultiSwitch> _countLabelTypeSwitch;
  Platform::Handle<MultiSwitch> _capacityBarSwitch;
  Platform::Handle<DynamicProgressBar> _capacityBar;
  Platform::Handle<ItemUseAction> _useAction;
  Platform::Handle<CollectBadge> _badge;
  Platform::Handle<Platform::Label> _name;
  // If empty, the card uses all extensions on its own object.
  std::vector<Platform::Handle<ItemExtension>> _extensions;
  Platform::Handle<MultiSwitch> _iconRect;  // moves the icon if there are stars
  Platform::Handle<ItemAmountLabelStackSetter> _amountLabelSetter;

  // Set at run time, not by layouts.
  ItemTemplatePointer _itemTemplate;
};

}  // namespace Brannick::Ui
