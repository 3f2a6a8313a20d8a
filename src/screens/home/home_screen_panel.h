#pragma once

#include "app/contract/main_screen.h"

namespace Brannick::Ui {

// The tab where the player arrives. Its layout has places for what others put there: "HomeLeft" for
// events, "HomeRight" for offers and buttons, "HomePopups" for what opens by itself.
class HomeScreenPanel : public MainScreenTab {};

}  // namespace Brannick::Ui
