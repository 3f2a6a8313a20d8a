#pragma once

#include "battle/scene/screen/vantic_game_controller.h"
#include "framework/core/engine/gameplay_timer.h"

namespace Brannick::BattleScene {

// Of the battle alone: that of the whole run goes on.
inline Ostrel::Vantic::GameplayTimer& BattleTimer(const VanticGameController& controller) {
  return controller.Object().GetOrAdd<Ostrel::Vantic::GameplayTimer>();
}

}  // namespace Brannick::BattleScene
