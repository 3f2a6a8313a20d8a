#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/events/milestones.h"

namespace Brannick::Model {

// Claims steps of tracks that may take a pass. When there is nothing to claim nothing is sent, and
// nobody is told.
class PlayerMilestoneActions final : public PlayerActions {
 public:
  explicit PlayerMilestoneActions(ServiceLocator& services) : PlayerActions(services) {}

  bool CanCollectMilestone(const QuestMilestone& milestone) const;
  bool IsGamePassBoughtFor(const QuestMilestone& milestone) const;
  // The player is also shown what he would have got with the pass of the premium milestone, if
  // there is one.
  void CollectMilestone(const QuestMilestone& milestone,
                        const std::shared_ptr<QuestMilestone>& premiumMilestone) const;
  void CollectMilestonePair(const MilestonePairSlot& slot) const;
  // All that the player has reached and not claimed on the track.
  std::vector<RewardEntrySlot> GetPremiumRewards(Tables::MilestoneType type) const;

 private:
  using Milestones = std::vector<const QuestMilestone*>;

  void Collect(const Milestones& milestones,
               const std::shared_ptr<QuestMilestone>& premiumMilestone) const;
};

}  // namespace Brannick::Model
