/*
 * Plays whole battles through the game controller and compares the story of each move. A tap
 * destroys tiles, attacks, and then runs the rest of the turn: statuses, goals, waves and the
 * enemies' attacks, up to a win or a loss. Skills and consumables go through the same controller
 * without a turn of the enemies. The battle has to be set up with waves, heroes and goals before
 * Start. Once it has ended, moves give empty stories until ReviveAll opens it again.
 */
#include <gtest/gtest.h>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/statuses.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/goals.h"
#include "tests/support/battle/battle_story.h"
#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/test_grid.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {
namespace {

// A red hero whose matches of two take about 22 health from green enemies.
struct Game {
  // The six red tiles fill the two left columns, and each row ends in a pair of another colour.
  // Tests tap (0, 0) for a match of 6 and then (2, 0), (2, 1) or (2, 2) for matches of 2, which
  // the first tap leaves in place.
  explicit Game(WholeBattleRules rules = {})
      : board("r r b b\nr r y y\nr r p p"), battle(board.grid, std::move(rules)) {
    hero = &battle.AddHero({.HeroColor = ElementColor::Red,
                            .Health = 1001,
                            .AttackPower = 100,
                            .DefensePower = 100,
                            .MaxMana = 3});
  }

  // Covers all four columns. An obstacle stands behind the other enemies and is blue, so that
  // stories can tell it from the green ones. With a first countdown of 1, an enemy attacks in the
  // turn in which it first counts down, and then waits for 3.
  BattleEnemyHero& AddEnemy(std::int64_t health, bool isObstacle = false) {
    return battle.AddEnemy({.HeroColor = isObstacle ? ElementColor::Blue : ElementColor::Green,
                            .Health = health,
                            .AttackPower = 100,
                            .DefensePower = 100,
                            .MaxMana = 100},
                           {.HitPriority = isObstacle ? 1 : 0,
                            .HitSlotXPositions = {0, 1, 2, 3},
                            .FirstAttackRate = 1,
                            .AttackRate = 3,
                            .IsObstacle = isObstacle});
  }
  Ref<ISkill> Kill(const Ref<SkillTargetsBase>& targets = New<AllEnemies>()) {
    return MakeSkill(targets, New<ChangeHealthConstSkillBehaviour>(-10000));
  }
  // Wraps one behaviour into the smallest skill: a single chain without conditions that has a
  // single effect.
  Ref<ISkill> MakeSkill(const Ref<SkillTargetsBase>& targets,
                        const Ref<ISkillBehaviour>& behaviour) {
    const auto effect = New<SkillEffect>(targets, behaviour, false);
    const auto chain = New<EffectsChain>(New<Conditions>(), List<Ref<SkillEffect>>{effect});
    return New<Skill>(battle.GridController(), List<Ref<EffectsChain>>{chain});
  }

  std::string Tap(std::int32_t x, std::int32_t y) {
    return BattleStory(*battle.Controller().ApplyPlayerMoveOnGrid({x, y}));
  }
  // Uses whichever hero `hero` points to, which some tests change. The controller reports through
  // `isUsed` whether the skill was really used.
  std::string UseSkill() { return BattleStory(*battle.Controller().UseHeroSkill(*hero, isUsed)); }

  // The battle is built on the grid of this board, so the board has to be declared first.
  TestGrid board;
  WholeBattle battle;
  BattleHero* hero;
  bool isUsed = false;
};

TEST(GameControllerTest, TurnsLeadToTheNextWaveAndToVictory) {
  Game game;
  game.battle.AddWave();
  game.AddEnemy(10);
  game.AddEnemy(500, true);
  game.battle.AddWave();
  game.AddEnemy(10);
  GameControllerBase& controller = game.battle.Start();

  EXPECT_EQ(game.Tap(9, 9), "WrongClickOnGrid");
  // When the only other enemy dies, the obstacle falls with it despite its 500 health. The enemy
  // of the second wave gains mana and attacks in the same turn.
  EXPECT_THAT(game.Tap(0, 0),
              testing::MatchesRegex("Match 6, Attack Green .*Green dies.*, Blue dies, Wave 2/2, "
                                    "Green mana 2, EnemyAttack Red .*, Last"));
  EXPECT_THAT(game.Tap(2, 0), testing::MatchesRegex("Match 2, Attack Green .*, Last"));
  // Weakens the enemy by hand, so that the next match kills him.
  game.battle.Config().EnemiesWaves().CurrentWave().Heroes().front()->Health().Change(
      -6, ChangeHealthType::NormalAttack, {});
  EXPECT_THAT(game.Tap(2, 1), testing::MatchesRegex("Match 2, Attack Green .*dies}, Win, Last"));
  EXPECT_TRUE(controller.IsGameEnded());

  EXPECT_EQ(game.Tap(2, 2), "");
  EXPECT_EQ(game.UseSkill(), "");
  // Four taps, then a tap and a skill after the end: the wrong click and the moves without effect
  // are recorded, too.
  EXPECT_EQ(game.battle.Config().BattleMovesRecorder().BattleMovesDTO().Moves.size(), 6u);
}

TEST(GameControllerTest, StatusesActAroundTheTurnOfTheirTeam) {
  WholeBattleRules rules;
  rules.SuddenDeath = SuddenDeathData{.TurnsToWait = 1};
  Game game(rules);
  game.battle.AddWave();
  BattleEnemyHero& enemy = game.AddEnemy(1000);
  game.battle.Start();
  IBattleHero* const both[] = {game.hero, &enemy};
  for (IBattleHero* const hero : both) {
    // The 1 is the term in turns, so a single tap is enough to see the blocks act and end.
    const StatusTerms terms{nullptr, *hero, 1, false};
    for (const Ref<IStatus>& status :
         {Ref<IStatus>(New<DamagePerTurnStatus>(terms, 7, DamagePerTurnType::Poison)),
          Ref<IStatus>(New<BlockSkillUsageStatus>(terms))}) {
      const BattleContext context(game.battle.Config(), nullptr, StatusData{status});
      hero->StatusesManager().AddStatus(context, *CommandList::New());
    }
  }
  // The hero's poison acts after his attack and before the enemies' turn, 1001 - 7 = 994. The
  // enemy's poison waits until the enemies have attacked and sudden death has struck.
  EXPECT_THAT(game.Tap(0, 0),
              testing::MatchesRegex("Match 6, Attack Green .*}, Red Poison -7 left 994, "
                                    "Green mana 2, EnemyAttack Red .*, Skill, SuddenDeath, "
                                    "Green Poison -7 left .*, Last"));
  for (IBattleHero* const hero : both)
    EXPECT_FALSE(hero->StatusesManager().FindStatusType<BlockSkillUsageStatus>());
}

TEST(GameControllerTest, TilesDestroyedByASkillAttack) {
  Game game;
  game.battle.AddWave();
  game.AddEnemy(1000);
  // Makes a new skill per call that removes one random tile, once for the hero and once for the
  // consumable.
  const auto hit = [&] {
    return game.MakeSkill(New<RandomGridSlot>(game.board.random), New<RemoveOneGridItem>());
  };
  game.hero = &game.battle.AddHero(
      {.HeroColor = ElementColor::Yellow, .Skill = hit(), .Health = 10, .MaxMana = 1});
  BattleConsumableItem& item = game.battle.AddConsumable(hit(), 1);
  GameControllerBase& controller = game.battle.Start();
  // The dots stand for the braces of the story, which have a meaning of their own in a regular
  // expression. The nesting shows that the attack belongs to the destroyed tile, and the tile to
  // the skill.
  const std::string strike = "Skill .Destroy CIR .Attack Green .Green [A-Za-z]+ -.*}}}, ";

  game.hero->Mana().ChangeManaValue(1, *CommandList::New(), {}, false);
  EXPECT_THAT(game.UseSkill(), testing::MatchesRegex("Yellow mana -1, " + strike + "Last"));
  IGameConfig& config = controller.GameConfig();
  game.board.random.Answer({1});
  SkillTargetsList targets =
      item.GetTargets(config.BattlePlayerHeroes().Heroes(),
                      config.EnemiesWaves().CurrentWave().Heroes(), game.board.grid);
  EXPECT_THAT(BattleStory(*controller.UseBattleConsumableItem(item, targets)),
              testing::MatchesRegex(strike + "UsedBattleConsumable, Last"));
}

TEST(GameControllerTest, SkillsAndConsumablesTakeNoTurn) {
  Game game;
  game.battle.AddWave();
  BattleEnemyHero& enemy = game.AddEnemy(100);
  game.hero = &game.battle.AddHero(
      {.HeroColor = ElementColor::Red, .Skill = game.Kill(), .Health = 10, .MaxMana = 3});
  BattleConsumableItem& item = game.battle.AddConsumable(game.Kill(), 1);
  GameControllerBase& controller = game.battle.Start();

  // Without mana the call still gives a story, but the skill counts as not used.
  EXPECT_EQ(game.UseSkill(), "Last");
  EXPECT_FALSE(game.isUsed);
  // Full mana rules out a lack of mana as the reason: the controller refuses this hero because he
  // is an enemy.
  enemy.Mana().ChangeManaValue(100, *CommandList::New(), {}, false);
  EXPECT_EQ(BattleStory(*controller.UseHeroSkill(enemy, game.isUsed)), "");
  EXPECT_FALSE(game.isUsed);
  SkillTargetsList none;
  EXPECT_EQ(BattleStory(*controller.UseBattleConsumableItem(item, none)), "");

  const Ref<CommandList> mana = CommandList::New();
  game.hero->Mana().ChangeManaValue(3, *mana, {}, false);
  const RecordedLog log;
  Triggers& heals = controller.GameConfig().TriggersManager().OnHeal();
  heals.AddTrigger(New<Trigger>(*game.hero, nullptr, true, nullptr, false));
  const BattleContext context(controller.GameConfig(), game.hero);
  const auto fires = [&] { return heals.InvokeTrigger(game.hero, context, *mana).IsFired; };
  // Fires the trigger as often as it can fire during one action of the player. In his next action,
  // it works again.
  while (fires()) {
  }
  EXPECT_THAT(game.UseSkill(),
              testing::MatchesRegex("Red mana -3, Skill .*Green dies}, Win, Last, Last"));
  EXPECT_TRUE(game.isUsed);
  EXPECT_TRUE(fires());

  // The win has ended the battle, so it has to be opened again before the consumable can be used.
  // With 0 percent nobody is healed.
  controller.ReviveAll(0);
  IGameConfig& config = controller.GameConfig();
  SkillTargetsList targets =
      item.GetTargets(config.BattlePlayerHeroes().Heroes(),
                      config.EnemiesWaves().CurrentWave().Heroes(), game.board.grid);
  // The enemy is dead already, so the skill has nothing to do, but the use counts and the win is
  // reported again.
  EXPECT_EQ(BattleStory(*controller.UseBattleConsumableItem(item, targets)),
            "Skill, UsedBattleConsumable, Win, Last, Last");
  // Three attempts that did nothing, the skill, the revival and the consumable.
  EXPECT_EQ(config.BattleMovesRecorder().BattleMovesDTO().Moves.size(), 6u);
}

TEST(GameControllerTest, ARevivedTeamPlaysOn) {
  Game game;
  game.battle.AddWave();
  game.AddEnemy(10000);
  GameControllerBase& controller = game.battle.Start();
  // Leaves the hero with 1 health, so the enemy's first attack ends the battle.
  game.hero->Health().Change(-1000, ChangeHealthType::NormalAttack, {});
  EXPECT_THAT(game.Tap(0, 0), testing::EndsWith("Lose, Last"));
  EXPECT_TRUE(controller.IsGameEnded());
  // Half of 1001 is 500.5, cut to 500.
  EXPECT_EQ(BattleStory(*controller.ReviveAll(50)), "Red Heal 500 left 500, Red is back");
  EXPECT_FALSE(controller.IsGameEnded());
  EXPECT_EQ(controller.RevivesTracker().Count(), 1);
  EXPECT_THAT(game.Tap(2, 0), testing::EndsWith("Last"));
}

TEST(GameControllerTest, RepeatingWavesAreNeverWon) {
  WholeBattleRules rules;
  rules.LoopWaves = true;
  Game game(rules);
  game.battle.AddWave();
  game.AddEnemy(1);
  game.battle.Start();
  // The single wave starts again under a new number whenever its enemy dies, so a cleared wave
  // leads to the next one and not to a win.
  EXPECT_THAT(game.Tap(0, 0), testing::HasSubstr("Wave 2/2147483647"));
  EXPECT_THAT(game.Tap(2, 0), testing::HasSubstr("Wave 3/2147483647"));
}

TEST(GameControllerTest, GoalsMustBeReachedBeforeTheMovesRunOut) {
  WholeBattleRules rules;
  rules.Moves = 1;
  rules.AddMovesOnTry = 2;
  Game game(rules);
  game.battle.AddWave();
  game.AddEnemy(10000);
  // The battle works on this very object and doesn't copy it, as the check of IsGoalReached below
  // relies on. It has to outlive the battle's moves.
  Goal purple(ItemList{New<ColorItem>(ElementColor::Purple)}, 2);
  game.battle.AddGoal(purple);
  GameControllerBase& controller = game.battle.Start();

  // The only move is spent on red tiles. With no moves left and the goal open, the battle is lost
  // although the hero lives.
  EXPECT_THAT(game.Tap(0, 0), testing::MatchesRegex("Match 6, .*Moves 0, Lose, Last"));
  // A tenth of 1001 is cut to 100, but the hero lacks less than that and stops at his maximum of
  // 1001. The revival also brings the 2 moves of AddMovesOnTry.
  EXPECT_EQ(BattleStory(*controller.ReviveAll(10)), "Red Heal 100 left 1001, Moves 2");
  // The goal alone decides: the enemy with 10000 health is still alive.
  EXPECT_THAT(game.Tap(2, 2), testing::MatchesRegex("Match 2, .*Moves 1, Win, Last"));
  EXPECT_TRUE(purple.IsGoalReached());

  std::vector<std::uint64_t> counts;
  for (const DestroyItemData& data : controller.DestroyItemsTracker().DestroyedItemsList())
    counts.push_back(data.Count);
  // The 6 red tiles from before the revival are still counted, next to the 2 purple ones.
  EXPECT_EQ(counts, (std::vector<std::uint64_t>{6, 2}));
}

TEST(GameControllerTest, WithoutEnemiesOnlyTheGoalsCount) {
  WholeBattleRules rules;
  rules.Moves = 3;
  Game game(rules);
  game.battle.AddWave();
  Goal purple(ItemList{New<ColorItem>(ElementColor::Purple)}, 2);
  game.battle.AddGoal(purple);
  game.battle.Start();
  // There is no enemy to defeat, yet that isn't a win while the goal is open.
  EXPECT_THAT(game.Tap(0, 0), testing::MatchesRegex("Match 6, .*Moves 2, Last"));
  EXPECT_THAT(game.Tap(2, 2), testing::MatchesRegex("Match 2, .*Moves 1, Win, Last"));
}

TEST(GameControllerTest, EnemiesKilledByTapsCountForAGoal) {
  WholeBattleRules rules;
  rules.Moves = 5;
  rules.LoopWaves = true;
  Game game(rules);
  game.battle.AddWave();
  game.AddEnemy(1);
  // The waves repeat, so the one enemy can die twice. The second death wins the battle instead of
  // starting wave 3.
  Goal kills(List<const ClassDescription*>{&IBattleEnemyHero::kClass}, 2);
  game.battle.AddGoal(kills);
  game.battle.Start();
  EXPECT_THAT(game.Tap(0, 0),
              testing::MatchesRegex("Match 6, Attack .*dies}, Moves 4, Goal -1, Wave 2/.*, Last"));
  EXPECT_THAT(game.Tap(2, 0),
              testing::MatchesRegex("Match 2, Attack .*dies}, Moves 3, Goal -1, Win, Last"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
