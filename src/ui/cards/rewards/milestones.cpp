#include "ui/cards/rewards/milestones.h"

#include <algorithm>
#include <string>

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "framework/core/engine/empty_graphics.h"
#include "model/actions/player_actions.h"
#include "model/items/item_template.h"
#include "model/items/items_inventory.h"
#include "model/player/current_player.h"
#include "model/player/player_records.h"
#include "model/records/rewards_popup_config.h"
#include "net/requests/progress_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/log/glog.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/tooltips/tooltip_openers.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MilestoneGridItem, QuestMilestoneGridItem,
                           QuestMilestoneGridCollectionSlot>
    registered;
const Platform::Registered<QuestMilestoneGridCollection> registeredGrid(
    "QuestMilestoneGridCollection");
// The class that is used if a layout doesn't name a subclass of MilestoneGridItem.
const Platform::DefaultClass<MilestoneGridItem, QuestMilestoneGridItem> usual;

}  // namespace

void QuestMilestoneGridItem::CustomStart() {
  MilestoneGridItem::CustomStart();
  if (_setupComplete) SetAnimatorState();
}

uint32_t QuestMilestoneGridItem::CurrentPoints() const {
  if (!_milestone) return 0;
  Data::DataRoot& data = *Services().DataRoot();
  if (_milestone->Data().Type() == Tables::MilestoneType::FriendsCount) {
    // Counts the friends in the player's list, or the players whom he has invited if these are
    // more. Invited players also count if they are no longer in the list.
    const size_t friends = data.PlayerFriendsCache().Data().size();
    const uint32_t invited = data.CurrentPlayer().Get().InvitedNumber();
    return std::max(static_cast<uint32_t>(friends), invited);
  }
  return data.CurrentPlayerItemsInventory().GetTotalItemsAmount(
      _milestone->Data().RequiredPointsItem());
}

void QuestMilestoneGridItem::Setup(const MilestonePointer& milestone) {
  _milestone = milestone;
  Setup(milestone, CurrentPoints());
}

void QuestMilestoneGridItem::Setup(const MilestonePointer& milestone, uint32_t points) {
  _milestone = milestone;
  const uint32_t required = milestone->Data().RequiredPoints();
  _amount->SetText(std::to_string(required));
  const auto rewards = milestone->Rewards();
  if (_rewardsEntriesTooltipOpener) {
    _rewardsEntriesTooltipOpener->SetRewards(rewards);
  } else if (_rewards) {
    _rewards->SetRewards(rewards);
  }
  _isClaimed = milestone->IsCollected();
  _isToClaim = points >= required && !_isClaimed;
  _setupComplete = true;
  SetAnimatorState();
  // Once the rewards can be claimed, a tap claims them and must not open the tooltip.
  if (_tooltipGraphics) _tooltipGraphics->SetRayCastTarget(!_isToClaim);
}

void QuestMilestoneGridItem::SetAnimatorState() const {
  _switch->SetState(_isClaimed ? State::Claimed : _isToClaim ? State::ToClaim : State::Locked);
}

void QuestMilestoneGridItem::SetHighlight(bool value) const {
  if (_switchHighlight) _switchHighlight->SetState(value);
}

void QuestMilestoneGridItem::OnClickMilestone() {
  if (_waitingForResponse || !_isToClaim || CurrentPoints() < _milestone->Data().RequiredPoints()) {
    return;
  }
  _waitingForResponse = true;
  Send<Net::CollectMilestonesRequest>(
      Net::CollectMilestonesRequest::Types{_milestone->Data().Type()},
      Net::CollectMilestonesRequest::Numbers{_milestone->Data().No()})
      .Finally([this] { _waitingForResponse = false; })
      .Then([this](const auto& answer) {
        ShowRewards(answer);
        if (_runSetupOnMilestoneCollect) Setup(_milestone);
      });
}

void QuestMilestoneGridItem::ShowRewards(const FlatBuffersNetworkResponse& answer) const {
  Model::RewardsPopupConfig popup;
  if (_currencyAnimationManager) {
    const auto flies = [type = _itemTypeToAnimate](const Model::RewardEntrySlot& reward) {
      const auto item = Services().DataRoot()->ItemsTemplates().Find(reward.ItemTemplateId);
      return item && item->Data().Type() == type;
    };
    int64_t total = 0;
    for (const auto& reward : _milestone->Rewards()) {
      if (flies(reward)) total += reward.Amount;
    }
    popup.CurrencyAnimationManager = _currencyAnimationManager;
    popup.CurrencyAnimationRatio =
        std::clamp(static_cast<float>(total) / _currencyAnimationRatioDivider, 0.0F, 1.0F);
    if (total != 0) popup.CanPlayCurrencyAnimation = flies;
  }
  Model::ShowRewards(Services(), answer, std::move(popup));
}

void QuestMilestoneGridItem::Describe(Platform::Fields& fields) {
  MilestoneGridItem::Describe(fields);
  fields(FIELDS(_amount, _currencyAnimationRatioDivider, _itemTypeToAnimate,
                _runSetupOnMilestoneCollect, _switch, _rewards, _tooltipGraphics));
  fields.Optional(FIELDS(_rewardsEntriesTooltipOpener, _switchHighlight));
  fields.Above(FIELDS(_currencyAnimationManager));  // null if the screen has no counter
  fields.Press("OnClickMilestone", &QuestMilestoneGridItem::OnClickMilestone);
}

void QuestMilestoneGridCollectionSlot::SetupItem(const ConfigPointer& config,
                                                 const ItemPointer& item) {
  if (!item) return GLog::Warning("Cannot set quest slot: quest data is null", this);
  if (const auto* const custom = dynamic_cast<const CustomCurrentPointsConfig*>(config.get())) {
    _questMilestoneGridItem->Setup(item, custom->CurrentAmountOfPoints);
  } else {
    _questMilestoneGridItem->Setup(item);
  }
}

void QuestMilestoneGridCollectionSlot::Describe(Platform::Fields& fields) {
  BasicGridCollectionSlot::Describe(fields);
  fields(FIELDS(_questMilestoneGridItem));
}

}  // namespace Brannick::Ui
