#pragma once

#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {

class MissionInstance;

// The player's actions with missions. If an action is impossible, sends no request.
class PlayerMissionsActions final : public PlayerActions {
 public:
  using Heroes = std::vector<std::shared_ptr<IHeroInstance>>;

  explicit PlayerMissionsActions(ServiceLocator& services) : PlayerActions(services) {}

  Sent UpdateData() const;
  void RefreshUnlockedMissions() const;
  // A locked mission stays when the others are refreshed.
  void LockMission(const MissionInstance& mission, bool isLocked) const;
  void StartMission(const MissionInstance& mission, const Heroes& heroes, bool isAutoFilled) const;
  void CancelMission(const MissionInstance& mission) const;
  // Pays gems to finish the mission at once.
  void SkipMission(const MissionInstance& mission) const;
  void ClaimMission(const MissionInstance& mission) const;
};

}  // namespace Brannick::Model
