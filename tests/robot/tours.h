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
// Returns whether a button may stay unpressed in all tours. The reasons are in tours.cpp.
bool MayStayUnpressed(const std::string& button);
// Returns whether a button may do nothing. The reasons are in tours.cpp.
bool MayHaveNoEffect(const std::string& button);

// Returns whether a button may give or cost something else than what is shown beside it. The
// reasons are in tours.cpp.
bool MayPromiseElse(const std::string& button);

}  // namespace Robot
