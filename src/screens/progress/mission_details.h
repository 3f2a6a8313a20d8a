#pragma once

#include <memory>
#include <vector>

#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "base/callback.h"
#include "model/heroes/hero_interface.h"

namespace Brannick::Model {
class MissionInstance;
class MissionRequirement;
}  // namespace Brannick::Model

namespace Brannick::Tables {
class StaticMissionEntity;
}

namespace Brannick::Ui {

class RewardEntryBehaviour;

using MissionHeroes = std::vector<std::shared_ptr<Model::IHeroInstance>>;

// Opens the popup in which the player chooses the heroes for a mission.
struct MissionDetailsPopupConfig {
  static constexpr auto Screen = PanelType::MissionDetails;
  std::shared_ptr<Model::MissionInstance> Mission;
  Base::Callback<void(const MissionHeroes& heroes, bool isAutofilled)> OnMissionStart;
};

// Shows the mission's first reward on the card, or hides the card if there is none.
void ShowMissionReward(const Tables::StaticMissionEntity& mission, RewardEntryBehaviour& card);

// Picks heroes for a mission. Heroes who meet the most open requirements come first, then those
// with the fewest stars and the least power. If the heroes can't meet all requirements,
// `SelectHeroes` returns false, and only selects heroes who count towards an unmet requirement.
class MissionHeroesSelector {
 public:
  using Requirements = std::vector<std::shared_ptr<Model::MissionRequirement>>;

  MissionHeroesSelector(uint16_t amount, MissionHeroes heroes, Requirements requirements)
      : _amount(amount), _heroes(std::move(heroes)), _requirements(std::move(requirements)) {}

  bool SelectHeroes(MissionHeroes& selected) const;

 private:
  const uint16_t _amount;
  const MissionHeroes _heroes;
  const Requirements _requirements;
};

}  // namespace Brannick::Ui
