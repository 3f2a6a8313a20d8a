/*
 * Tests a single wave and the two kinds of wave sequences. A wave answers which living enemies a
 * column hits, which are due to attack and whether it is cleared. A sequence moves through its
 * waves with ActivateNextWave, while NextWave merely looks ahead; one kind stops at its last wave,
 * the other starts over and revives its enemies.
 */
#include "battle/engine/controllers/enemies_waves.h"

#include <gmock/gmock.h>

#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Takes exactly the health that is left, so it also works on ghosts that have grown stronger. The
// commands go to a list that is dropped.
void Kill(IBattleHero& hero) {
  hero.Health().Hit(-hero.Health().CurrentValue(), ChangeHealthType::NormalAttack,
                    *CommandList::New(), Invoker());
}

TEST(EnemiesWaveTest, AColumnHitsTheEnemiesInFront) {
  TestBattle battle;
  // The wave below gets plain pointers, so the enemies made here have to outlive it. The priority
  // also serves as the countdown, which makes those with 0 due to attack.
  const auto enemy = [&](std::int32_t priority, std::vector<std::int32_t> columns,
                         bool isObstacle = false) {
    auto made = std::make_unique<BattleEnemyHero>(
        battle.board.gatherer, battle.board.random, TestBattle::Hero(),
        BattleEnemyHeroData{.HitPriority = priority,
                            .HitSlotXPositions = std::move(columns),
                            .FirstAttackRate = priority,
                            .IsObstacle = isObstacle});
    made->AddAdditionalData(battle);
    return made;
  };
  const auto behind = enemy(1, {0, 1});
  const auto wall = enemy(0, {0}, true);
  const auto beside = enemy(0, {0, 2});
  EnemiesWave wave({behind.get(), wall.get(), beside.get()});
  // All three enemies cover column 0, but the lower number is in front: the two with 0 hide the
  // one with 1. In column 1 that one stands alone and is hit.
  EXPECT_THAT(wave.GetHeroes(0), ElementsAre(wall.get(), beside.get()));
  EXPECT_THAT(wave.GetHeroes(1), ElementsAre(behind.get()));
  EXPECT_THAT(wave.GetHeroes(3), IsEmpty());
  EXPECT_THAT(wave.GetHeroesWith0AttackRate(), ElementsAre(wall.get(), beside.get()));

  Kill(*beside);
  EXPECT_THAT(wave.GetHeroes(0), ElementsAre(wall.get()));
  EXPECT_THAT(wave.GetHeroesWith0AttackRate(), ElementsAre(wall.get()));
  EXPECT_FALSE(wave.IsCleared());
  Kill(*behind);
  // The wall is still alive, but an obstacle doesn't keep a wave from being cleared.
  EXPECT_TRUE(wave.IsCleared());
  EXPECT_THAT(wave.GetAliveHeroes(), ElementsAre(wall.get()));
}

TEST(EnemiesWavesTest, AFiniteSequenceEndsOnItsLastWave) {
  EnemiesWave first({});
  EnemiesWave second({});
  EnemiesWavesNoLoop waves({&first, &second});
  EXPECT_EQ(waves.CurrentWaveNumber(), 1);
  EXPECT_EQ(waves.MaxWaveNumber(), 2);
  EXPECT_EQ(waves.NextWave(), &second);
  EXPECT_EQ(waves.ActivateNextWave(), &second);
  EXPECT_EQ(waves.NextWave(), nullptr);
  // At the end the sequence stays on its last wave instead of moving past it.
  EXPECT_EQ(waves.ActivateNextWave(), nullptr);
  EXPECT_EQ(&waves.CurrentWave(), &second);
  EXPECT_EQ(waves.CurrentWaveNumber(), 2);
}

TEST(EnemiesWavesTest, RepeatedWavesHaveRevivedEnemiesAndStrongerGhosts) {
  BattleEnemyHeroData ghost = TestBattle::Enemy();
  ghost.IsGhost = true;
  TestBattle battle(TestBattle::Hero(), ghost);
  EnemiesWave other({});
  EnemiesWavesLoop waves({&battle.wave, &other}, 1.1f);
  // The health of 100 grows by a tenth per round: 110, 121, then 133.1, which gives 133.
  for (const std::int64_t health : {110, 121, 133}) {
    Kill(battle.rat);
    waves.ActivateNextWave();
    // The empty wave is the last of the list. NextWave finds nothing after it, although
    // ActivateNextWave goes back to the first one.
    EXPECT_EQ(waves.NextWave(), nullptr);
    EXPECT_TRUE(battle.rat.IsDied());
    EXPECT_EQ(waves.ActivateNextWave(), &battle.wave);
    EXPECT_FALSE(battle.rat.IsDied());
    EXPECT_EQ(battle.rat.Health().CurrentValue(), health);
    EXPECT_EQ(battle.rat.Health().OriginalValue(), health);
  }
  // Three rounds with two activations each, counted from wave 1. The number goes on rising when
  // the list starts again.
  EXPECT_EQ(waves.CurrentWaveNumber(), 7);
  EXPECT_EQ(waves.MaxWaveNumber(), 2147483647);
}

}  // namespace
}  // namespace Brannick::Core::Battle
