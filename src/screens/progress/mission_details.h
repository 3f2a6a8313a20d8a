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

// Where the player chooses whom he sends.
struct MissionDetailsPopupConfig {
  static constexpr auto Screen = PanelType::MissionDetails;
  std::shared_ptr<Model::MissionInstance> Mission;
  Base::Callback<void(const MissionHeroes& heroes, bool isAutofilled)> OnMissionStart;
};

// The first thing that it pays.
void ShowMissionReward(const Tables::StaticMissionEntity& mission, RewardEntryBehaviour& card);

// Picks those who meet the requirements, the least valuable ones first. If they can't be met, only
// who helps with what is missing stays.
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
