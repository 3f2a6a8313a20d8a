/*
 * Fills an item card from an item instance, a template, a table pair, an id or a chest. Setup
 * stores the template and resets the optional parts through SetupInternal before it adds an
 * amount, because the amount's text reads the stored template; a chest goes through the same steps
 * with a null template. Separate components handle single parts of the card: a use action with its
 * badge, extensions that react to the template, and a label setter that replaces the plain amount
 * by rules for the item's type. A null item leaves the card as it was.
 */
#include "ui/cards/items/item_card.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/items/loots.h"
#include "model/player/player_exps.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/bars/progress_bar.h"
#include "ui/toolkit/items/item_extension.h"
#include "ui/toolkit/labels/debug_tools.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/lists/template_spawner.h"
#include "ui/toolkit/looks/plate.h"
#include "ui/toolkit/switches/multi_switch_text.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ItemStarsLook, ItemUseAction, RequirementBehaviourBase,
                           ItemUseActionRequirementBehaviour, ItemAmountLabelStackSetter,
                           InventoryItemInstanceCardBehaviour>
    registered;

std::string Formatted(uint32_t amount) {
  return SceneObject::Services().StringFormatter()->FormatCurrencyAmount(amount);
}

}  // namespace

void ItemUseAction::SetItem(ItemPointer item) {
  _item = std::move(item);
  if (_switch) _switch->SetState(CanItemBeUsed());
  // CanItemBeUsed also rules out a null item, so it must stay on the left: a card without an item
  // passes null here to turn both switches off.
  if (_readySwitch) _readySwitch->SetState(CanItemBeUsed() && _item->HaveRequiredAmount());
}

bool ItemUseAction::CanItemBeUsed() const {
  return _item && _item->ItemTemplate()->CanBeUsed();
}

// Checks usability again, because the action can be triggered while the card holds no item or one
// that can't be used. Hero shards go to the popup for merging, other usable items to the general
// one.
void ItemUseAction::Use() {
  if (!CanItemBeUsed()) return;
  if (_item->ItemTemplate()->Data().Type() == Tables::ItemType::HeroShards) {
    return Open(MergeHeroShardsPopupConfig{.Item = _item});
  }
  Open(UseItemsPopupConfig{.Item = _item});
}

void ItemUseAction::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_switch, _readySwitch));
  fields.Call("Use", &ItemUseAction::Use);
}

void ItemUseActionRequirementBehaviour::Describe(Platform::Fields& fields) {
  RequirementBehaviourBase::Describe(fields);
  fields.Optional(FIELDS(_itemUseAction));
}

void CustomAmountDisplayRule::Describe(Platform::Fields& fields) {
  fields(FIELDS(ItemType, Stack, LimitAmountToStackSize, DisplayStackSize));
}

// Picks the first rule whose type matches the item's, so a second rule for the same type has no
// effect. Without a rule the caller's action writes the amount. With one, the amount goes either
// into the label with the stack size or alone into the plain label.
void ItemAmountLabelStackSetter::Setup(const ItemPointer& item,
                                       const std::function<void()>& defaultAmountSetAction) {
  // Must be stored before GetStackSize is called below, which reads the sizes from it.
  _itemTemplate = item->ItemTemplate();
  const auto rule = std::ranges::find(_customAmountDisplayRules, _itemTemplate->Data().Type(),
                                      &CustomAmountDisplayRule::ItemType);
  // Includes the test for the optional second label, so that label can be used without another
  // check below. If a layout has none, the amount appears in the plain label even if the rule asks
  // for the stack size.
  const bool isOfStack = rule != _customAmountDisplayRules.end() && rule->DisplayStackSize &&
                         _amountLabelWithStackSize;
  if (_displayAmountWithStackSizeSwitch) _displayAmountWithStackSizeSwitch->SetState(isOfStack);
  // If the label with the stack size is used, this one must be hidden, even if the card has
  // activated it.
  _amountLabel->Object().SetActive(!isOfStack);
  if (rule == _customAmountDisplayRules.end()) {
    if (defaultAmountSetAction) defaultAmountSetAction();
    return;
  }
  const uint32_t stack = GetStackSize(rule->Stack);
  uint32_t amount = item->Data().Amount();
  // With a stack of 20, an amount of 35 becomes 20 and is shown with the stack as 20 and 20.
  // Without the limit, the texts are 35 and 20. An amount of 12 stays 12 either way.
  if (rule->LimitAmountToStackSize) amount = std::min(amount, stack);
  if (isOfStack) return _amountLabelWithStackSize->SetText({amount, stack});
  _amountLabel->SetText({amount});
}

// Returns 0 until Setup has stored a template, and also for a type that matches neither case.
uint32_t ItemAmountLabelStackSetter::GetStackSize(StackType type) const {
  if (!_itemTemplate) return 0;
  switch (type) {
    case StackType::BattleStack:
      return _itemTemplate->Data().BatleStackSize();
    case StackType::RequiredShards:
      return _itemTemplate->Data().RequiredShardsAmount();
  }
  return 0;
}

void ItemAmountLabelStackSetter::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_amountLabel, _customAmountDisplayRules));
  fields.Optional(FIELDS(_displayAmountWithStackSizeSwitch, _amountLabelWithStackSize));
}

// A list set in the layout replaces the search on the card's own object, so the two loops never
// both reach an extension. The search runs again for each item and its result isn't kept.
// Extensions must accept null, which they get for a chest.
void InventoryItemInstanceCardBehaviour::TellExtensions(const ItemTemplatePointer& item) {
  if (_extensions.empty()) {
    for (auto* const extension : Object().GetAll<ItemExtension>())
      extension->SetItem(item);
  }
  for (const auto& extension : _extensions)
    if (extension) extension->SetItem(item);
}

void InventoryItemInstanceCardBehaviour::ShowPicture(uint64_t fileId, int32_t stars) {
  _icon->LoadAssetAsync(*Services().AssetsLoader(), fileId);
  // Clearing matters on a reused card: after an item with three stars, one without any would
  // otherwise keep the three.
  if (_starsSpawner) stars > 0 ? _starsSpawner->Spawn(stars) : _starsSpawner->Clear();
  if (_iconRect) _iconRect->SetState(stars > 0);
}

// First clears the parts that only some cards show, since a reused card may still show the last
// item.
void InventoryItemInstanceCardBehaviour::SetupInternal(const ItemTemplatePointer& item) {
  // SetupAmount takes the id for its debug prefix from here, so the amount may only be written
  // after this method has run.
  _itemTemplate = item;
  if (_name) _name->SetText(item->Name());
  ShowPicture(item->Data().File(), item->Stars());
  TellExtensions(item);
  // Only the Setup for an item instance sets an action again afterwards, so cards for templates,
  // pairs and chests offer nothing to use and show no badge.
  SetUseAction(nullptr);
  HideCapacityBar();
}

// The switch, if the layout has one, decides alone what is visible. Without it, the count label
// itself is turned on for an amount and off for the other two types.
void InventoryItemInstanceCardBehaviour::ShowCountLabel(CountLabelType type) const {
  if (_countLabelTypeSwitch) _countLabelTypeSwitch->SetState(type);
  if (!_countLabelTypeSwitch && _countLabel) {
    _countLabel->Object().SetActive(type == CountLabelType::Amount);
  }
}

// Updates the action and the badge together. The badge is emptied if there is no item or no
// action, since there would be nothing for it to point to.
void InventoryItemInstanceCardBehaviour::SetUseAction(const ItemPointer& item) {
  if (_useAction) _useAction->SetItem(item);
  if (!_badge) return;
  if (!item || !_useAction) return _badge->Setup(std::nullopt);
  // The delegate holds its own shared pointer, so the item lives as long as the badge keeps the
  // delegate, even if the card shows something else by then. It compares the amount anew at each
  // call rather than once here. Only hero shards get the mark; other usable items have the action
  // without it.
  _badge->Setup(CollectBadge::Config{.Events = Services().BadgeActions()->ItemsEvents(),
                                     .ExclamationDelegate = [item] {
                                       const auto kind = item->ItemTemplate();
                                       return kind->Data().Type() == Tables::ItemType::HeroShards &&
                                              kind->CanBeUsed() && item->HaveRequiredAmount();
                                     }});
}

void InventoryItemInstanceCardBehaviour::Setup(const ItemPointer& item) {
  if (!item) return;
  SetupInternal(item->ItemTemplate());
  // Comes before the label setter, which may hide the plain label again in favour of the one with
  // the stack size. In the opposite order, both could end up visible.
  ShowCountLabel(CountLabelType::Amount);
  // Capturing by reference is fine here, because the label setter calls this during its own Setup,
  // if at all, and doesn't store it.
  const auto showAmount = [&] { SetupAmount(item->Data().Amount(), ""); };
  if (_amountLabelSetter) {
    _amountLabelSetter->Setup(item, showAmount);
  } else {
    showAmount();
  }
  SetUseAction(item);
}

void InventoryItemInstanceCardBehaviour::Setup(uint16_t itemTemplateId) {
  Setup(Services().DataRoot()->ItemsTemplates().GetOrDefault(itemTemplateId, true));
}

// Shows the kind of item without a number: the count label is hidden, so an old amount in it
// doesn't matter.
void InventoryItemInstanceCardBehaviour::Setup(const ItemTemplatePointer& item) {
  if (!item) return;
  SetupInternal(item);
  ShowCountLabel(CountLabelType::None);
}

void InventoryItemInstanceCardBehaviour::Setup(const ItemTemplatePointer& item,
                                               const Amount& amount) {
  if (!item) return;
  SetupInternal(item);
  SetupAmount(amount.Count, amount.AdditionalFormatTags);
  ShowCountLabel(CountLabelType::Amount);
  // Must follow SetupInternal, which hides the bar. For items other than experience it simply
  // stays hidden.
  if (amount.TryShowItemCapacityBar) SetupCapacityBar(item->Data().Type(), amount.Count);
}

void InventoryItemInstanceCardBehaviour::Setup(const Tables::ItemPair& item,
                                               bool showItemCapacityBar) {
  Setup(Services().DataRoot()->ItemsTemplates().GetOrDefault(item.ItemId(), true),
        {.Count = item.Amount(), .TryShowItemCapacityBar = showItemCapacityBar});
}

// Repeats the steps of SetupInternal by hand, as a chest has no item template. An unknown id gives
// the picture id 0, and the card still shows an amount of 1.
void InventoryItemInstanceCardBehaviour::SetupLoot(uint16_t lootTemplateId) {
  const auto loot = Services().DataRoot()->Loots().Find(lootTemplateId);
  _itemTemplate = nullptr;
  if (_name) _name->SetText("");
  ShowPicture(loot ? loot->GraphicFileId() : 0, 0);
  TellExtensions(nullptr);
  SetUseAction(nullptr);
  HideCapacityBar();
  ShowCountLabel(CountLabelType::Amount);
  SetupAmount(1, "");
}

// Writes the number, with the item's id in front where the debug tools let it through; a chest has
// no template and so no id. With the tags switch, markup and number are passed as two separate
// texts, or the number alone if there is no markup. Without the switch, they are joined into one
// text for the count label.
void InventoryItemInstanceCardBehaviour::SetupAmount(uint32_t count,
                                                     const std::string& additionalFormatTags) {
  const std::string amount =
      (_itemTemplate
           ? DebugTools::ProcessDebugLabelString(Base::Format("[{0}] ", _itemTemplate->Data().Id()))
           : "") +
      Formatted(count);
  if (!_countAdditionalFormatTagsSwitch) {
    if (_countLabel) _countLabel->SetText(additionalFormatTags + amount);
    return;
  }
  const bool hasTags = !additionalFormatTags.empty();
  _countAdditionalFormatTagsSwitch->SetState(hasTags);
  if (hasTags) return _countAdditionalFormatTagsSwitch->SetText({additionalFormatTags, amount});
  _countAdditionalFormatTagsSwitch->SetText({amount});
}

// The bar moves by the amount that was added last, or from 0 if the player has reached a new level
// with it.
void InventoryItemInstanceCardBehaviour::SetupCapacityBar(Tables::ItemType type, uint32_t amount) {
  if (!_capacityBar) return;
  if (type != Tables::ItemType::XP) return HideCapacityBar();
  Data::DataRoot& data = *Services().DataRoot();
  // This total is taken to contain the added amount already, so the state before is found by
  // subtracting it.
  const uint32_t experience =
      data.CurrentPlayerItemsInventory().GetTotalItemsAmount(data.GameSettings().ItemExpId());
  const float after = data.PlayerExps().GetPlayerLevelWithProgressRemainder(experience);
  // The amount is capped at the total, because the subtraction is unsigned: with 100 in total and
  // 150 added, the result is 0 instead of a huge number.
  const float before = data.PlayerExps().GetPlayerLevelWithProgressRemainder(
      experience - std::min(amount, experience));
  if (_capacityBarSwitch) _capacityBarSwitch->SetState(true);
  // The whole part is the level and the fraction the progress within it. From 3.25 to 3.75 the
  // level stays the same and the bar moves from 0.25 to 0.75. From 3.8 to 4.2 it starts at 0 and
  // ends at 0.2, as starting at 0.8 would make it run backwards.
  const bool isNewLevel = std::floor(before) < std::floor(after);
  _capacityBar->SetupValue(isNewLevel ? 0 : before - std::floor(before), after - std::floor(after),
                           true);
}

// Only turns the switch off. The bar keeps its last values, which the next SetupCapacityBar
// replaces.
void InventoryItemInstanceCardBehaviour::HideCapacityBar() {
  if (_capacityBarSwitch) _capacityBarSwitch->SetState(false);
}

void InventoryItemInstanceCardBehaviour::PrintInfo() {
  if (_itemTemplate) GLog::Info(Base::Format("Item ID: {0}", _itemTemplate->Data().Id()));
}

void ItemStarsLook::SetItem(const ItemTemplatePointer& item) {
  constexpr Platform::Color kLight[] = {{0.353F, 0.412F, 0.659F, 1},
                                        {0.36F, 0.68F, 0.4F, 1},
                                        {0.36F, 0.6F, 0.95F, 1},
                                        {0.64F, 0.43F, 0.94F, 1},
                                        {0.95F, 0.6F, 0.2F, 1}};
  constexpr Platform::Color kDark[] = {{0.224F, 0.267F, 0.478F, 1},
                                       {0.18F, 0.44F, 0.24F, 1},
                                       {0.17F, 0.36F, 0.72F, 1},
                                       {0.36F, 0.2F, 0.66F, 1},
                                       {0.7F, 0.33F, 0.06F, 1}};
  // Turns the stars into an index for both tables, which must have five entries each. Three stars
  // give index 2. No stars or a null item count as one star and give 0, and more than five give 4.
  const int32_t stars = std::clamp(item ? item->Stars() : 0, 1, 5) - 1;
  _plate->SetShade({{kLight[stars]}, {kDark[stars]}});
}

void ItemStarsLook::Describe(Platform::Fields& fields) {
  ItemExtension::Describe(fields);
  fields(FIELDS(_plate));
}

void InventoryItemInstanceCardBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_icon, _countLabel));
  // The methods above test each of these before use, so a layout can leave out the parts that its
  // card doesn't need. A new part added here needs the same test.
  fields.Optional(FIELDS(_starsSpawner, _countAdditionalFormatTagsSwitch, _countLabelTypeSwitch,
                         _capacityBarSwitch, _capacityBar, _useAction, _badge, _name, _extensions,
                         _iconRect, _amountLabelSetter));
  fields.Call("PrintInfo", &InventoryItemInstanceCardBehaviour::PrintInfo);
}

}  // namespace Brannick::Ui
