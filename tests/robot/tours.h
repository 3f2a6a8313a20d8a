#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/robot/robot.h"

namespace Robot {

// A part of the game that one robot sees while others see the rest.
struct Tour {
  std::string Name;
  Player::Options Options;
  std::vector<Visit> Visits;
};
const std::vector<Tour>& Tours();

// The screens that no tour shows, each with its reason.
const std::map<Brannick::PanelType, std::string>& ScreensWithoutTour();
// The ends of the names of buttons that may do nothing, each with its reason.
const std::map<std::string, std::string>& ButtonsWithoutEffect();

}  // namespace Robot
