// Battles on the real screen, with the tables of the sample game. After each action, once all has
// landed, the screen has to show what the rules hold.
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

  // With these items in place of those that the level has there.
  void Fight(uint16_t levelNo, uint32_t seed, const ChangeSetup& change = {},
             const ItemsAt& items = {});
  // The battle for developers, on a board of eight by seven.
  void FightWith(const ItemsAt& items);
  void Show(std::shared_ptr<Setup::VanticBattleGameConfig> battle, const ItemsAt& items);

  VanticGameController& Controller() const { return Panel->VanticGameController(); }
  Battle::GameControllerBase& Rules() const;
  // Until all has landed.
  testing::AssertionResult Wait();
  void Compare() const;

  Core::Battle::FactoryGridItems Items;
  Setup::BattleDataFactory Battles{Services};
  BattlePanel* Panel = nullptr;
};

}  // namespace Brannick::BattleScene
