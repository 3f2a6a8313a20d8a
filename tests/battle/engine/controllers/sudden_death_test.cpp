/*
 * Checks when sudden death starts, whom it empowers and what it records. A test fills in the
 * battle's sudden death data, builds a controller on that battle and lets Turn play one turn after
 * another. Turn checks whether sudden death starts in that turn and returns the names of the new
 * records.
 */
#include "battle/engine/controllers/sudden_death.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "battle/engine/core/battle_commands.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Plays a turn, and returns the names of the events that it recorded.
std::vector<std::string> Turn(TestBattle& battle, SuddenDeathController& controller, bool isStart) {
  // Clearing first limits the result to the events of this turn.
  battle.board.gatherer.Clear();
  EXPECT_EQ(controller.OnTurn(), isStart);
  return RecordNames(battle.board.gatherer.Commands());
}

TEST(SuddenDeathTest, ItStartsOnceAndIsRecordedInEveryLaterTurn) {
  TestBattle battle;
  battle.suddenDeath = SuddenDeathData{.AttackChangePercentBase = 10, .TurnsToWait = 2};
  SuddenDeathController controller(battle);
  // With TurnsToWait = 2, the first turn passes without a record and the second one starts sudden
  // death.
  EXPECT_THAT(Turn(battle, controller, false), IsEmpty());
  EXPECT_THAT(Turn(battle, controller, true),
              ElementsAre("CommandStartGridActions", "CommandChangeAttackPower",
                          "CommandChangeAttackPower", "CommandUseSkill", "CommandGridGravity",
                          "CommandRefreshHint", "CommandEndGridActions", "CommandSuddenDeath"));
  // The attack power is raised only in the starting turn. Later turns just repeat the closing
  // record.
  EXPECT_THAT(Turn(battle, controller, false), ElementsAre("CommandSuddenDeath"));
  EXPECT_THAT(Turn(battle, controller, false), ElementsAre("CommandSuddenDeath"));
}

TEST(SuddenDeathTest, ItEmpowersTheChosenTeams) {
  for (const auto& [allies, enemies] : {std::pair{true, true}, {true, false}, {false, true}}) {
    TestBattle battle;
    battle.suddenDeath = SuddenDeathData{.TargetAllies = allies,
                                         .TargetEnemies = enemies,
                                         .AttackChangePercentBase = 10,
                                         .TurnsToWait = 1};
    SuddenDeathController controller(battle);
    // With TurnsToWait = 1, this first turn is already the start.
    Turn(battle, controller, true);
    const auto isEmpowered = [](IBattleHero& hero) {
      return static_cast<bool>(hero.StatusesManager().FindStatusType<SuddenDeathStatus>());
    };
    // Ann stands for the allies and owl for the enemies. The status on the heroes and the flags of
    // the record have to agree.
    EXPECT_EQ(isEmpowered(battle.ann), allies);
    EXPECT_EQ(isEmpowered(battle.owl), enemies);
    const auto record = battle.board.gatherer.GetCommands<CommandSuddenDeath>().at(0);
    EXPECT_EQ(record->AffectAllies, allies);
    EXPECT_EQ(record->AffectEnemies, enemies);
  }
}

TEST(SuddenDeathTest, WithoutTurnsToWaitItNeverStarts) {
  TestBattle battle;
  // This controller is built before the test sets any sudden death data, the other one with a wait
  // of 0. Zero turns means that sudden death is off, not that it starts at once.
  SuddenDeathController none(battle);
  battle.suddenDeath = SuddenDeathData{.TargetEnemies = true, .TurnsToWait = 0};
  SuddenDeathController never(battle);
  for (int turn = 0; turn < 3; ++turn) {
    EXPECT_THAT(Turn(battle, none, false), IsEmpty());
    EXPECT_THAT(Turn(battle, never, false), IsEmpty());
  }
}

}  // namespace
}  // namespace Brannick::Core::Battle
