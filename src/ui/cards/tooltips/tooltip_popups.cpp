#include "ui/cards/tooltips/tooltip_popups.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "framework/core/engine/follow_behaviour.h"
#include "model/heroes/hero_template.h"
#include "model/items/currencies.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/items/loots.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/animation/tween_animation.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/label.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/volatile_popup.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TooltipWithMessagePopup, ItemTooltipPopup, RewardsTooltipPopup,
                           RewardsEntriesTooltipPopup>
    registered;

}  // namespace

void BasicTooltipPopup::CustomAwake() {
  PanelBehaviour::CustomAwake();
  _keepInScreen->PositionChangedEvent.SubscribeOnceAsWeak(
      {this, &BasicTooltipPopup::OnPositionChanged});
}

void BasicTooltipPopup::SetupTooltip(const BasicTooltipConfig& config) {
  if (_animation) {
    _canvasGroup->SetAlpha(0);
    _animation->Restart();
  }
  _keepInScreen->SetContainmentRect(config.ContainmentRect.Get());
  PlaceOn(true);
  for (const auto& follower : {_follower, _topArrowFollower, _bottomArrowFollower})
    if (follower) follower->SetTarget(config.RectToFollow.Get());
  _volatilePopup->SetOnDisableAction({this, [this] { Close(); }});
  _volatilePopup->SetEnabled(config.CloseOnTapOutside);
}

void BasicTooltipPopup::PlaceOn(bool isOnTop) {
  _isOnTop = isOnTop;
  const float height = isOnTop ? _topPosition : _bottomPosition;
  _content->SetPivot({_content->Pivot().X, isOnTop ? 0.0F : 1.0F});
  _content->SetAnchoredPosition({_content->AnchoredPosition().X, height});
  _follower->SetFollowTopEdge(isOnTop);
  _follower->SetFollowBottomEdge(!isOnTop);
  _keepInScreen->SetOriginalPosition({0, height});
  if (_topArrowFollower) _topArrowFollower->Object().SetActive(!isOnTop);
  if (_bottomArrowFollower) _bottomArrowFollower->Object().SetActive(isOnTop);
}

void BasicTooltipPopup::OnPositionChanged(const Moved& args) {
  using Axis = decltype(args.ModifiedAxis);
  if ((static_cast<int>(args.ModifiedAxis) & static_cast<int>(Axis::Vertical)) == 0) return;
  const float height = _content->AnchoredPosition().Y;
  if (_isOnTop && height < _topPosition) return PlaceOn(false);
  if (!_isOnTop && height > _bottomPosition) PlaceOn(true);
}

void BasicTooltipPopup::Describe(Platform::Fields& fields) {
  PanelBehaviour::Describe(fields);
  fields.Optional(FIELDS(_backdrop));  // without it, objects behind the tooltip can be touched
  fields(FIELDS(_follower, _topPosition, _bottomPosition));
  fields.Optional(FIELDS(_topArrowFollower, _bottomArrowFollower, _animation));
  fields(FIELDS(_volatilePopup, _keepInScreen, _content, _canvasGroup));
}

void TooltipWithMessagePopup::Setup(TooltipWithMessageConfig& config) {
  SetupTooltip(config);
  _text->SetText(!config.CustomText.empty() ? config.CustomText
                 : config.TranslationTag.empty()
                     ? ""
                     : Services().Localization()->Translate(config.TranslationTag));
}

void TooltipWithMessagePopup::Describe(Platform::Fields& fields) {
  BasicTooltipPopup::Describe(fields);
  fields(FIELDS(_text));
}

void ItemTooltipPopup::Setup(ItemTooltipConfig& config) {
  SetupTooltip(config);
  auto item = config.ItemTemplate;
  if (!item && config.ItemInstance) item = config.ItemInstance->ItemTemplate();
  _starsSwitch->SetState(item ? item->Stars() : 0);
  _nameLabel->SetText(item ? item->Name() : "");
  _descriptionLabel->SetText(item ? item->Description() + StorageOf(*item) : "");
  const auto loot = item ? PossibleLoot(*item) : std::vector<Model::RewardEntrySlot>();
  _possibleLootRewards->Object().SetActive(!loot.empty());
  _possibleLootRewards->Setup(RewardItems(loot));
}

// For a currency with a maximum, returns a line with this maximum.
std::string ItemTooltipPopup::StorageOf(const Model::ItemTemplate& item) {
  const Model::BasicCurrency& currency = Services().Currencies()->GetCurrency(item.Data().Id());
  if (!currency.HasMax()) return {};
  return "\n" + Services().Localization()->Translate(
                    "I_TOOLTIP_TOTAL_STORAGE",
                    {Model::StringFormatter::FormatLongNumber(currency.MaxAmount())});
}

// Returns at most `_showMaxPossibleLootItems` rewards. If the loot has more, the first case that
// applies decides:
//
// - The loot has fewer heroes than the maximum: all heroes, then items.
// - The loot has fewer items than the maximum: all items, then heroes.
// - Otherwise: one item, then heroes.
std::vector<Model::RewardEntrySlot> ItemTooltipPopup::PossibleLoot(
    const Model::ItemTemplate& item) const {
  const uint16_t lootId = item.Data().AutoOpenLoot();
  if (lootId == 0) return {};
  const auto loot = Services().DataRoot()->Loots().Find(lootId);
  if (!loot) {
    GLog::Error(
        Base::Format("Can't find loot: {0}, for item template: {1}", lootId, item.Data().Id()));
    return {};
  }
  const auto items = loot->GetPossibleItems();
  const auto heroes = loot->GetPossibleHeroes();
  if (items.empty() && heroes.empty()) {
    GLog::Error(Base::Format("Empty items & heroes count in loot: {0}", lootId));
    return {};
  }
  const auto most = static_cast<size_t>(std::max(_showMaxPossibleLootItems, 0));
  const bool areBoth = !items.empty() && !heroes.empty();
  size_t heroesCount = std::min(heroes.size(), most);
  if (areBoth && heroes.size() >= most) {
    heroesCount = most - std::min(items.size() < most ? items.size() : 1, most);
  }
  const size_t itemsCount = std::min(items.size(), most - heroesCount);
  std::vector<Model::RewardEntrySlot> rewards;
  for (size_t i = 0; i < itemsCount; ++i)
    rewards.push_back({.ItemTemplateId = items[i]->Data().Id()});
  for (size_t i = 0; i < heroesCount; ++i)
    rewards.push_back({.HeroTemplateId = heroes[i]->Data().Id(), .Amount = 1});
  return rewards;
}

void ItemTooltipPopup::Describe(Platform::Fields& fields) {
  BasicTooltipPopup::Describe(fields);
  fields(FIELDS(_nameLabel, _descriptionLabel, _possibleLootRewards, _showMaxPossibleLootItems,
                _starsSwitch));
}

void RewardsTooltipPopup::Setup(RewardsTooltipConfig& config) {
  SetupTooltip(config);
  _grid->Setup(RewardItems(config.Rewards));
}

void RewardsTooltipPopup::Describe(Platform::Fields& fields) {
  BasicTooltipPopup::Describe(fields);
  fields(FIELDS(_grid));
}

}  // namespace Brannick::Ui
