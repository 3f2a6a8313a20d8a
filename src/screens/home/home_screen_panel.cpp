#include "screens/home/home_screen_panel.h"

#include "app/contract/screen_place.h"
#include "platform/scene/game_object.h"
#include "screens/home/idle_chest.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<HomeScreenPanel, HomeScreenNavigator> registered;
const PlacedOn<HomeScreenPanel> placed("HomeTab");

}  // namespace

void HomeScreenPanel::OnIdleRewardsButtonPressed() const {
  if (auto* const chest = Object().GetBelow<IdleButtonBehaviour>()) {
    chest->OnIdleRewardsButtonPressed();
  }
}

void HomeScreenNavigator::NavigateTo(Tables::QuestPlace place) {
  const auto* const home = Object().Get<HomeScreenPanel>();
  if (place != Tables::QuestPlace::IdleRewardsPopup || !home) {
    return LogNotSupportedQuestPlace(place);
  }
  home->OnIdleRewardsButtonPressed();
}

}  // namespace Brannick::Ui
