#pragma once

#include "app/contract/main_screen.h"

namespace Brannick::Ui {

// The tab from which the player sets out to tower, portal, arena and missions. Two of its cards
// have a place for what others show on them: "ExploreTower" and "ExplorePortal".
class ExploreScreenPanel : public MainScreenTab {};

}  // namespace Brannick::Ui
