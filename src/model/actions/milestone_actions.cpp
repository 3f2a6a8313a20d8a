/*
 * Claims one milestone, or a free and a premium one together, with a single request, and shows the
 * rewards when the answer arrives. Both entry points filter with CanCollectMilestone and then
 * share Collect, which doesn't check again. The premium milestone is passed along even if it can't
 * be claimed, because its type decides which locked rewards are shown.
 */
#include "model/actions/milestone_actions.h"

#include "app/contract/service_locator.h"
#include "model/player/current_player_services.h"
#include "model/records/rewards_popup_config.h"
#include "net/requests/progress_requests.h"

namespace Brannick::Model {

bool PlayerMilestoneActions::CanCollectMilestone(const QuestMilestone& milestone) const {
  return milestone.GetState() == QuestMilestone::QuestMilestoneState::Available &&
         IsGamePassBoughtFor(milestone);
}

// Until the offers are loaded, the status is false for every type, so no milestone can be claimed
// before that.
bool PlayerMilestoneActions::IsGamePassBoughtFor(const QuestMilestone& milestone) const {
  return _services.CurrentPlayer()->PlayerGamePasses().GetGamePassStatus(milestone.Data().Type());
}

void PlayerMilestoneActions::CollectMilestone(
    const QuestMilestone& milestone,
    const std::shared_ptr<QuestMilestone>& premiumMilestone) const {
  if (CanCollectMilestone(milestone)) Collect({&milestone}, premiumMilestone);
}

void PlayerMilestoneActions::CollectMilestonePair(const MilestonePairSlot& slot) const {
  Milestones milestones;
  for (const auto& milestone : {slot.FreeMilestone, slot.PremiumMilestone}) {
    // The raw pointers stay valid after the loop's temporary list is gone, since `slot` still owns
    // the milestones.
    if (milestone && CanCollectMilestone(*milestone)) milestones.push_back(milestone.get());
  }
  if (!milestones.empty()) Collect(milestones, slot.PremiumMilestone);
}

void PlayerMilestoneActions::Collect(
    const Milestones& milestones, const std::shared_ptr<QuestMilestone>& premiumMilestone) const {
  Net::CollectMilestonesRequest::Types types;
  Net::CollectMilestonesRequest::Numbers numbers;
  // Entries at the same index in both lists describe the same milestone.
  for (const QuestMilestone* const milestone : milestones) {
    types.push_back(milestone->Data().Type());
    numbers.push_back(milestone->Data().No());
  }
  // Captures a copy of the shared pointer, as the caller's reference may be gone when the answer
  // comes. The pass is checked at that time, not when the request is sent.
  const auto showRewards = [this, premiumMilestone](const FlatBuffersNetworkResponse& answer) {
    RewardsPopupConfig popup;
    if (premiumMilestone && !IsGamePassBoughtFor(*premiumMilestone)) {
      popup.LockedRewards = GetPremiumRewards(premiumMilestone->Data().Type());
    }
    ShowRewards(_services, answer, std::move(popup));
  };
  Send<Net::CollectMilestonesRequest>(types, numbers).Then(showRewards);
}

std::vector<RewardEntrySlot> PlayerMilestoneActions::GetPremiumRewards(
    Tables::MilestoneType type) const {
  std::vector<RewardEntrySlot> rewards;
  for (const auto& milestone : _services.DataRoot()->QuestMilestones().GetMilestones(type)) {
    if (milestone->GetState() != QuestMilestone::QuestMilestoneState::Available) continue;
    for (const RewardEntrySlot& reward : milestone->Rewards())
      reward.AddTo(rewards);
  }
  return rewards;
}

}  // namespace Brannick::Model
