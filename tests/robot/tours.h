#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/robot/robot.h"

namespace Robot {

// A part of the game that one robot visits, while others visit the rest.
struct Tour {
  std::string Name;
  Player::Options Options;
  std::vector<Visit> Visits;
};
const std::vector<Tour>& Tours();

// The screens that no tour shows, each with its reason.
const std::map<Brannick::PanelType, std::string>& ScreensWithoutTour();
// Returns whether no tour has to press a button. The list has a reason for each.
bool MayStayUnpressed(const std::string& button);
// Returns whether a button may do nothing. The list has a reason for each.
bool MayHaveNoEffect(const std::string& button);

// Returns whether a button may give or cost something else than what is shown beside it. The list
// has a reason for each.
bool MayPromiseElse(const std::string& button);

}  // namespace Robot
