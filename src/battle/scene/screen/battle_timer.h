#pragma once

#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/gameplay_timer.h"

namespace Brannick::BattleScene {

// Returns the timer of this battle. It is separate from the timer of the whole game, which keeps
// running.
inline Ostrel::Vantic::GameplayTimer& BattleTimer(const VanticGameController& controller) {
  return controller.Object().GetOrAdd<Ostrel::Vantic::GameplayTimer>();
}

}  // namespace Brannick::BattleScene
