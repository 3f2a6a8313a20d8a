#pragma once

#include "app/contract/main_screen.h"

namespace Brannick::Ui {

// The tab from which the player sets out to tower, portal, arena and missions. Each of the four
// cards has a place for what others show on it, such as badges: "ExploreTower", "ExplorePortal",
// "ExploreArena" and "ExploreMissions".
class ExploreScreenPanel : public MainScreenTab {};

}  // namespace Brannick::Ui
