// Tests battles on the real screen, with the tables of the sample game. After each action, when all
// animations have ended, the screen must show the state of the rules engine.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/scene/screen/battle_panel.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/setup/start/battle_data_factory.h"
#include "tests/support/app/deed_test.h"
#include "tests/support/battle_setup/sample_battle.h"

namespace Brannick::BattleScene {

class BattleScreen : public DeedTest {
 protected:
  using ChangeSetup = std::function<void(Tables::Schema::BattleSetupT&)>;
  using ItemsAt = std::vector<std::pair<Battle::Point2Int, Battle::Ref<Battle::ItemBase>>>;

  BattleScreen();

  // Starts a battle. `items` replace the level's own items at the same positions.
  void Fight(uint16_t levelNo, uint32_t seed, const ChangeSetup& change = {},
             const ItemsAt& items = {});
  // Starts a battle with made-up data, on a board of 8 by 7 slots.
  void FightWith(const ItemsAt& items);
  void Show(std::shared_ptr<Setup::VanticBattleGameConfig> battle, const ItemsAt& items);

  VanticGameController& Controller() const { return Panel->VanticGameController(); }
  Battle::GameControllerBase& Rules() const;
  // Waits until all animations have ended.
  testing::AssertionResult Wait();
  void Compare() const;

  Core::Battle::FactoryGridItems Items;
  Setup::BattleDataFactory Battles{Services};
  BattlePanel* Panel = nullptr;
};

}  // namespace Brannick::BattleScene
