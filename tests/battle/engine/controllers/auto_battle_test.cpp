/*
 * Plays auto battle in whole battles on small drawn boards, and tests the manager that switches it
 * separately. Enable picks a controller by its index: in these battles 0 taps tiles and 1 uses the
 * skills of heroes. After that, OnPlayerDecision makes one move per call and returns the commands
 * it led to, which the tests read as a story. Before a controller is enabled the story is empty,
 * so the battle has to be started and auto battle enabled before a move can be expected.
 */
#include <gtest/gtest.h>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/core/battle_commands.h"
#include "tests/support/battle/battle_story.h"
#include "tests/support/battle/test_grid.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {
namespace {

TEST(AutoBattleTest, TheBestBombOrTheLargestGroupIsTapped) {
  struct Case {
    std::string_view picture;
    std::string_view move;
  };
  for (const Case& each : {
           Case{"HB y  y  y  RB\nr  r  b  b  b", "Destroy RB"},  // RB has the higher priority
           Case{"r  r  b  b\nRB+C;1 y  y  p", "Match 2"},        // RB is covered
           Case{"HB y  CB;Red  y  RB", "Destroy CB"},     // the bomb with the highest priority
           Case{"r  r  b  b  b  p  g  g", "Match 3"},     // the largest group
           Case{"b+CH;1 b+CH;1 b+CH;1 r  r", "Match 2"},  // all blue tiles are pinned
           Case{"b+CH;1 b  b  r  r", "Match 2"},          // the pinned tile counts, too
           Case{"r  b  r  b", ""},
       }) {
    TestGrid board(each.picture);
    WholeBattle battle(board.grid);
    battle.AddHero({.Health = 1000, .MaxMana = 100});
    battle.AddWave();
    // The countdown of 9 outlasts the single move, so no attack of the enemy mixes into the story.
    battle.AddEnemy({.Health = 1000, .DefensePower = 1}, {.FirstAttackRate = 9});
    GameControllerBase& controller = battle.Start();
    EXPECT_EQ(BattleStory(*controller.OnPlayerDecision()), "");
    controller.GameConfig().AutoBattleManager().Enable(0);
    // Just the start is compared, since the results of the move follow it in the same story.
    EXPECT_THAT(BattleStory(*controller.OnPlayerDecision()), testing::StartsWith(each.move))
        << each.picture;
  }
}

TEST(AutoBattleTest, OneReadyHeroPerMoveUsesHisSkill) {
  // This pair could be tapped, but the controller for skills leaves it alone: the story is empty
  // once both heroes have spent their mana.
  TestGrid board("r r");
  WholeBattle battle(board.grid);
  // Auto battle skips this hero, since he has no mana.
  battle.AddHero({.HeroColor = ElementColor::Green, .Health = 1000, .MaxMana = 0});
  for (const ElementColor color : {ElementColor::Blue, ElementColor::Yellow})
    battle.AddHero({.HeroColor = color, .Health = 1000, .MaxMana = 1});
  battle.AddWave();
  BattleEnemyHero& enemy =
      battle.AddEnemy({.Health = 1000, .DefensePower = 1}, {.FirstAttackRate = 9});
  GameControllerBase& controller = battle.Start();
  IGameConfig& config = controller.GameConfig();
  // One point fills the mana of the heroes whose maximum is 1. The change is recorded in a list
  // that is dropped, so it doesn't appear in the stories below.
  for (IBattleHero* const hero : config.BattlePlayerHeroes().Heroes())
    hero->Mana().ChangeManaValue(1, *CommandList::New(), {}, false);

  config.AutoBattleManager().Enable(1);
  EXPECT_EQ(BattleStory(*controller.OnPlayerDecision()), "Blue mana -1, Last");
  EXPECT_EQ(BattleStory(*controller.OnPlayerDecision()), "Yellow mana -1, Last");
  EXPECT_EQ(BattleStory(*controller.OnPlayerDecision()), "");

  // If the last enemy is dead, trying to use a skill ends the battle, even if the skill can't be
  // used.
  enemy.Health().Change(-1000, ChangeHealthType::Poison, {});
  EXPECT_EQ(BattleStory(*controller.OnPlayerDecision()), "Win, Last, Last");
}

TEST(AutoBattleTest, SwitchesAreRecordedInOrder) {
  TestGrid board("r r");
  BattlePlayerHeroes nobody({});
  AutoBattleController all(board.grid, nobody);
  CommandsGatherer gatherer;
  // The manager knows a single controller, so 0 is its one valid index and Enable(7) switches
  // nothing.
  AutoBattleManager manager({&all}, gatherer);
  // Reads the flags in the order of the commands. The cast relies on the manager returning nothing
  // but CommandSetAutoBattle here.
  const auto switches = [](const Ref<CommandList>& commands) {
    std::vector<bool> told;
    for (const Ref<ICommand>& command : *commands)
      told.push_back(command->As<CommandSetAutoBattle>()->Enable);
    return told;
  };
  using Told = std::vector<bool>;
  EXPECT_EQ(switches(manager.Disable()), Told());
  EXPECT_EQ(switches(manager.Enable(7)), Told());
  EXPECT_EQ(switches(manager.Enable(0)), Told({true}));
  // Enabling while a controller is active first switches that one off, even if it is the same one,
  // hence false before true.
  EXPECT_EQ(switches(manager.Enable(0)), Told({false, true}));
  EXPECT_TRUE(manager.IsAutoBattleEnabled());
  EXPECT_EQ(switches(manager.Disable()), Told({false}));
}

}  // namespace
}  // namespace Brannick::Core::Battle
