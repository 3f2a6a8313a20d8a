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
// Whether nobody has to press a button. The list has a reason for each.
bool MayStayUnpressed(const std::string& button);
// Whether a button may do nothing. The list has a reason for each.
bool MayHaveNoEffect(const std::string& button);

// Whether something else may come than what stands beside a button. The list has a reason for each.
bool MayPromiseElse(const std::string& button);

}  // namespace Robot
