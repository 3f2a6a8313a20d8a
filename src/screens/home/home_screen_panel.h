#pragma once

#include "app/contract/main_screen.h"

namespace Brannick::Ui {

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

}  // namespace Brannick::Ui
