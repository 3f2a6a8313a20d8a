#include "app/contract/main_screen.h"
#include "app/contract/screen_place.h"
#include "platform/scene/game_object.h"
#include "screens/home/idle_chest.h"

namespace Brannick::Ui {
namespace {

// The tab that the player sees first. Other files can put components into its places: "HomeLeft"
// and "HomeRight" for cards such as offers, "HomeButtons" for buttons that open other screens, and
// "HomePopups" for popups that open by themselves.
class HomeScreenPanel : public MainScreenTab {
 public:
  // Does the same as a tap on the idle chest.
  void OnIdleRewardsButtonPressed() const;
};

// Opens the idle chest for quests that lead there.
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
