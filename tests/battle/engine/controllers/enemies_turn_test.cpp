/*
 * Tests the enemies' turn in its two halves, skills and attacks. TryUseEnemiesAbility returns the
 * enemies that used a skill, and that list is passed on to AddMana and TryEnemiesAttack, which
 * treat them differently from the others. An attack round first lowers the countdowns, then lets
 * those at 0 attack and start again. Scripted random numbers make the results exact.
 */
#include "battle/engine/controllers/enemies_turn.h"

#include <gmock/gmock.h>

#include "battle/engine/controllers/target_selectors.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct EnemiesTurn : TestBattle {
  using TestBattle::TestBattle;

  // Has to stay above `attacks`, which is built with it, as members are initialised in the order
  // of their declaration.
  RandomTargetSelector selector{board.random};
  Battle::EnemiesAttackProcessor attacks{team,
                                         waves,
                                         selector,
                                         {.AttackRateRemovePerTurn = -1,
                                          .AttackRandomMin = 0.5,
                                          .AttackRandomMax = 2,
                                          .LinearCoefficient = 10.5,
                                          .AttackPowerCoefficient = 1,
                                          .AttackCriticalValueCoefficient = 1.5}};
  // The last argument is the mana that AddMana gives: the owl gets 2 below.
  Battle::EnemiesAbilityProcessor abilities{team, waves, board.grid, 2};
};

TEST(EnemiesTurnTest, EnemiesAttackInOrderWhenTheirCountdownEnds) {
  EnemiesTurn turn;
  // Each attack draws random numbers for its target, a miss, the damage factor and a critical hit.
  // If it misses, it only draws the first two.
  turn.board.random.Answer({1, 0, 1, 0, /**/ 0, 50, 2, 50});
  turn.attacks.TryEnemiesAttack({});
  // Both countdowns fall before the first attack. The rat's factor of 1 and its critical hit give
  // 10.5 * 1 * 1.5 = 15.75, cut to 15. The owl's factor of 2 gives 10.5 * 2 = 21.
  EXPECT_THAT(turn.TakeStory(),
              ElementsAre("ChangeAttackRate Rat -1 0", "ChangeAttackRate Owl -1 0",
                          "EnemyAttack Rat false Bob\n"
                          "  ChangeHealth Bob CriticalAttack -15 85 Rat\n"
                          "  ChangeAttackRate Rat 3 3",
                          "EnemyAttack Owl true Ann\n"
                          "  ChangeHealth Ann NormalAttack -21 79 Owl\n"
                          "  ChangeAttackRate Owl 3 3"));
  EXPECT_EQ(turn.board.random.Draws().size(), 8u);

  // With 50 less accuracy, the roll of 51 below is a miss.
  turn.rat.Accuracy().AddModificator(New<StatModifier<double>>(-50));
  // Brings the rat's countdown from 3 to 0, so that it is due again.
  turn.rat.AttackRate().Change(-3);
  turn.TakeStory();
  turn.board.random.Answer({0, 51});
  // An enemy on this list doesn't count down in this round. The rat attacks all the same, because
  // it is at 0 already.
  const EnemyList usedSkill = {&turn.rat};
  turn.attacks.TryEnemiesAttack(usedSkill);
  EXPECT_THAT(turn.Story(), ElementsAre("ChangeAttackRate Owl -1 2",
                                        "EnemyAttack Rat true Ann\n"
                                        "  ChangeHealth Ann Miss 0 79 Rat\n"
                                        "  ChangeAttackRate Rat 3 3"));
  EXPECT_EQ(turn.board.random.Draws().size(), 10u);
}

TEST(EnemiesTurnTest, WithoutATargetTheCountdownStartsAgain) {
  EnemiesTurn turn;
  for (IBattleHero* const hero : turn.team.Heroes())
    hero->Health().Change(-100, ChangeHealthType::NormalAttack, &turn.owl);
  turn.TakeStory();
  // The owl is on the list and keeps its countdown. The rat reaches 0, finds nobody alive and goes
  // back to 3 without an attack.
  turn.attacks.TryEnemiesAttack(EnemyList{&turn.owl});
  EXPECT_THAT(turn.Story(), ElementsAre("ChangeAttackRate Rat -1 0", "ChangeAttackRate Rat 3 3"));
}

TEST(EnemiesTurnTest, GhostsNeitherCountDownNorAttack) {
  BattleEnemyHeroData ghost = TestBattle::Enemy();
  ghost.IsGhost = true;
  // A countdown of 0 would let other enemies attack at once, so the empty story shows that ghosts
  // are passed over.
  ghost.FirstAttackRate = 0;
  EnemiesTurn turn(TestBattle::Hero(), ghost);
  turn.attacks.TryEnemiesAttack({});
  EXPECT_THAT(turn.Story(), IsEmpty());
}

TEST(EnemiesTurnTest, EnemiesWithFullManaUseTheirSkillsAndTheOthersGainMana) {
  EnemiesTurn turn;
  turn.rat.Mana().ChangeManaValue(5, *CommandList::New(), &turn.rat, false);
  const EnemyList usedSkill = turn.abilities.TryUseEnemiesAbility();
  EXPECT_THAT(usedSkill, ElementsAre(&turn.rat));
  turn.abilities.AddMana(usedSkill);
  EXPECT_THAT(turn.TakeStory(), ElementsAre("ChangeMana Rat -5 0 true", "CanUseSkill Rat false",
                                            "ChangeMana Owl 2 2 false", "CanUseSkill Owl false"));

  // Enemies with full mana gain no more, even if they can't use their skills.
  for (IBattleHero* const enemy : turn.wave.Heroes()) {
    enemy->Mana().ChangeManaValue(5, *CommandList::New(), enemy, false);
    enemy->Mana().SetIsSkillUsageBlocked(true);
  }
  turn.TakeStory();
  turn.abilities.AddMana(turn.abilities.TryUseEnemiesAbility());
  EXPECT_THAT(turn.Story(), IsEmpty());

  BattleHeroData withoutMana = TestBattle::Hero();
  // Here 0 mana is also the maximum, but that doesn't count as full mana.
  withoutMana.MaxMana = 0;
  EnemiesTurn idle(withoutMana);
  EXPECT_THAT(idle.abilities.TryUseEnemiesAbility(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Core::Battle
