#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/events/milestones.h"

namespace Brannick::Model {

// Claims milestones, of which some need a game pass. If there is nothing to claim, nothing is sent
// or shown.
class PlayerMilestoneActions final : public PlayerActions {
 public:
  explicit PlayerMilestoneActions(ServiceLocator& services) : PlayerActions(services) {}

  bool CanCollectMilestone(const QuestMilestone& milestone) const;
  bool IsGamePassBoughtFor(const QuestMilestone& milestone) const;
  // If the player hasn't bought the pass for the premium milestone, also shows the rewards that he
  // would have got with the pass. `premiumMilestone` may be null.
  void CollectMilestone(const QuestMilestone& milestone,
                        const std::shared_ptr<QuestMilestone>& premiumMilestone) const;
  void CollectMilestonePair(const MilestonePairSlot& slot) const;
  // The rewards of all milestones of this type that the player has reached and not claimed.
  std::vector<RewardEntrySlot> GetPremiumRewards(Tables::MilestoneType type) const;

 private:
  using Milestones = std::vector<const QuestMilestone*>;

  void Collect(const Milestones& milestones,
               const std::shared_ptr<QuestMilestone>& premiumMilestone) const;
};

}  // namespace Brannick::Model
