#pragma once

#include <string>

#include "app/contract/panel_type.h"
#include "data/tables/static/enumerations.h"
#include "platform/scene/handle.h"

namespace Brannick::Ui {

class IdleRewardsAnimationManager;

// What a pass costs and brings.
struct GamePassDetailsPopupConfig {
  static constexpr auto Screen = PanelType::GamePassDetailsPopup;
  Tables::MilestoneType GamePassMilestoneType = Tables::MilestoneType::DailyQuest;
  std::string TitleTag = "T_GAME_PASS_DETAILS_POPUP_TITLE";
  std::string InfoTTag = "T_GAME_PASS_DETAILS_POPUP_INFO";
  Platform::Handle<IdleRewardsAnimationManager> Flights = {};  // to the counters of its page
};

}  // namespace Brannick::Ui
