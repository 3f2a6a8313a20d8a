#pragma once

#include <string>

namespace Brannick::Model {
class Level;
}

namespace Brannick::BattleScene {

// What the player calls it, such as "Campaign level 14".
std::string NameOf(const Model::Level& level);

}  // namespace Brannick::BattleScene
