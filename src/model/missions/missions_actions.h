#pragma once

#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {

class MissionInstance;

// What can't be done is only logged.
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
  // Buys the rest of the waiting time.
  void SkipMission(const MissionInstance& mission) const;
  void ClaimMission(const MissionInstance& mission) const;
};

}  // namespace Brannick::Model
