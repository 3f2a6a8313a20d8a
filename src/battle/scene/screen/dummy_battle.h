#pragma once

#include <memory>

#include "app/contract/forward.h"

namespace Brannick::Setup {
struct VanticBattleGameConfig;
}

namespace Brannick::BattleScene {

// Creates a complete battle from fixed and random values. It needs no tables, no heroes of the
// player and no server, and is played by developers and tests.
std::shared_ptr<Setup::VanticBattleGameConfig> MakeDummyBattle(const ServiceLocator& services);

}  // namespace Brannick::BattleScene
