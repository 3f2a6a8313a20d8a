#pragma once

#include <string>

#include "app/contract/panel_type.h"
#include "data/tables/static/quests.h"

namespace Brannick::Ui {

// Opens a popup with the price and the rewards of a pass.
struct GamePassDetailsPopupConfig {
  static constexpr auto Screen = PanelType::GamePassDetailsPopup;
  Tables::MilestoneType GamePassMilestoneType = Tables::MilestoneType::DailyQuest;
  std::string TitleTag = "T_GAME_PASS_DETAILS_POPUP_TITLE";
  std::string InfoTTag = "T_GAME_PASS_DETAILS_POPUP_INFO";
};

}  // namespace Brannick::Ui
