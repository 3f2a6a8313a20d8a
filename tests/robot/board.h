#pragma once

#include <string>
#include <vector>

namespace Brannick {
class ServiceLocator;
}

namespace Robot {

// What the battle on the screen shows otherwise than its rules know it, and what is wrong with its
// board. Nothing while it plays.
std::vector<std::string> FindWrongBattle(const Brannick::ServiceLocator& services);

// The tile that the battle points out to whoever waits for long; empty when there is none.
std::string FindHint();

}  // namespace Robot
