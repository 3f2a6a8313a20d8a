#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/scene/game_object.h"
#include "screens/home/idle_chest.h"

namespace Brannick::Ui {
namespace {

// The tab where the player arrives. Its layout has places for what others put there: "HomeLeft" and
// "HomeRight" for cards such as offers, "HomeButtons" for ways to other screens, "HomePopups" for
// what opens by itself.
class HomeScreenPanel : public MainScreenTab {
 public:
  // As a tap on the chest does.
  void OnIdleRewardsButtonPressed() const;
};

// A quest leads to the idle chest.
class HomeScreenNavigator : public QuestPlaceNavigator {
 public:
  void NavigateTo(Tables::QuestPlace place) override;
};

const Platform::Registered<HomeScreenPanel, HomeScreenNavigator> registered;
const PlacedOn<HomeScreenPanel> placed("HomeTab");

}  // namespace

void HomeScreenPanel::OnIdleRewardsButtonPressed() const {
  if (auto* const chest = Object().GetInChildren<IdleButtonBehaviour>()) {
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
