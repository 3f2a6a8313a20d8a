#pragma once

#include <string>

namespace Brannick::Model {
class Level;
}

namespace Brannick::BattleScene {

// Returns the name that the player sees, such as "Campaign level 14".
std::string NameOf(const Model::Level& level);

}  // namespace Brannick::BattleScene
