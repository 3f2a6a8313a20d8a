#pragma once

#include <cstdint>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "data/tables/static/levels.h"

namespace Ostrel::Vantic {
class GameplayTimer;
}

namespace Brannick::BattleScene {

// The configuration with which the pause screen of a battle is opened.
struct VanticPausePanelConfig {
  static constexpr auto Screen = PanelType::BattlePause;

  Platform::Handle<PanelBehaviour> BattlePanel;  // closed when the player leaves the battle
  Tables::LevelType LevelType = Tables::LevelType::None;
  uint16_t LevelNo = 0;
  Platform::Handle<Ostrel::Vantic::GameplayTimer> BattleTimer;
};

}  // namespace Brannick::BattleScene
