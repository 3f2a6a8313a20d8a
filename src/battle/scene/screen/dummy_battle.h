#pragma once

#include <memory>

#include "app/contract/forward.h"

namespace Brannick::Setup {
struct VanticBattleGameConfig;
}

namespace Brannick::BattleScene {

// A whole battle from fixed values and chance alone: without tables, heroes of the player or a
// server. Developers and tests play it.
std::shared_ptr<Setup::VanticBattleGameConfig> MakeDummyBattle(const ServiceLocator& services);

}  // namespace Brannick::BattleScene
