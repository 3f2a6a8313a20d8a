/*
 * Plays one tap through a whole battle and compares the recorded commands, written out as text,
 * with the expected story. Fight joins a drawn board, a battle with one green enemy and a scripted
 * source of random numbers. A test first adds heroes, rules or triggers to the fight and then
 * calls Tap, which starts the battle, makes the move and turns the tiles into attacks. The two
 * trigger classes change what happens when the enemy is hit, to check how the blows of one attack
 * are added up and when the enemy dies.
 */
#include <gtest/gtest.h>

#include "tests/support/battle/battle_story.h"
#include "tests/support/battle/test_grid.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {
namespace {

using Rules = WholeBattleRules;

BattleHeroData Hero(ElementColor color, std::int64_t attackPower = 1000) {
  return {.HeroColor = color, .Health = 1000, .AttackPower = attackPower, .MaxMana = 100};
}

// One green enemy over all columns, and a red hero.
struct Fight {
  explicit Fight(std::string_view picture, Rules rules = {}, std::int64_t health = 1000)
      : board(picture), battle(board.grid, std::move(rules)) {
    battle.AddWave();
    BattleHeroData data = Hero(ElementColor::Green);
    data.Health = health;
    data.DefensePower = 500;
    enemy = &battle.AddEnemy(data, {.HitSlotXPositions = {0, 1, 2, 3}, .FirstAttackRate = 100});
  }

  // Taps a slot, lets the tiles attack, and returns what happened as text.
  std::string Tap(std::int32_t x, std::int32_t y) {
    battle.Start();
    // Start may record commands of its own, so the list is cleared here and the story begins with
    // the move.
    board.gatherer.Clear();
    battle.GridController().ApplyPlayerMove({x, y});
    // The answers are queued after the move, so a draw made while the move is applied can't use
    // them up. Each pass queues the answers for one blow, which covers ten blows.
    for (int blow = 0; blow < 10; ++blow) {
      for (const double draw : draws)
        board.random.Answer({draw});
    }
    battle.Config().GridCommandsProcessor().ProcessCommandsFromGrid();
    return BattleStory(board.gatherer.Commands());
  }

  // The battle is built from board.grid, and members are constructed in the order of their
  // declaration, so the board has to stay in front of the battle.
  TestGrid board;
  WholeBattle battle;
  IBattleEnemyHero* enemy = nullptr;
  // The random numbers for each blow: accuracy, critical chance and damage factor.
  std::vector<double> draws = {0, 50, 1};
};

TEST(GridCommandsProcessorTest, BlowsGrowWithTheMatchAndWithCriticalHits) {
  constexpr std::string_view four = "r r r r";
  constexpr std::string_view eight = "r r r r\nr r r r";
  struct Case {
    std::string_view picture;
    double criticalChance;
    std::string_view hit;
  };
  // The critical draw is 50, so a chance of 0 gives a normal hit and a chance of 100 a critical
  // one. Eight tiles take 293, more than twice the 128 of four tiles, so the damage grows faster
  // than the number of tiles.
  for (const Case& each : {Case{four, 0, "Green NormalAttack -128 left 872"},
                           Case{four, 100, "Green CriticalAttack -255 left 745"},
                           Case{eight, 0, "Green NormalAttack -293 left 707"}}) {
    Fight fight(each.picture);
    BattleHeroData hero = Hero(ElementColor::Red);
    hero.CriticalChance = each.criticalChance;
    fight.battle.AddHero(hero);
    EXPECT_THAT(fight.Tap(0, 0), testing::HasSubstr(each.hit));
  }
}

TEST(GridCommandsProcessorTest, ColorsAndTheComboMultiplyABlow) {
  Rules rules;
  // The 0.5 is added to a factor of 1: the 128 of four red tiles become 128 * 1.5 = 192, and 1000
  // - 192 leaves 808.
  rules.ColorRules = {{ElementColor::Red, ElementColor::Green, 0.5}};
  Fight strong("r r r r", rules);
  strong.battle.AddHero(Hero(ElementColor::Red));
  EXPECT_THAT(strong.Tap(0, 0), testing::HasSubstr("Green StrongAttack -192 left 808"));

  // The vertical bomb hits the horizontal one. This is the second bomb of the combo, so the damage
  // rises by half.
  Fight combo("VB K\nK  K\nHB r");
  // The only red tile lies in the row of the horizontal bomb. One tile takes 25 without a combo,
  // as in the tests below, and 37 here.
  combo.battle.AddHero(Hero(ElementColor::Red));
  EXPECT_THAT(combo.Tap(0, 0), testing::HasSubstr("Combo 2 x1.5, Destroy CIR {Attack Green {"
                                                  "Green NormalAttack -37 left 963"));
  // Each call starts a new combo, so the same two bombs are counted from 1 again.
  combo.battle.Config().GridCommandsProcessor().ProcessCommandsFromGrid();
  // Without the restart, the number would have gone on from 2 to 4.
  EXPECT_EQ(combo.battle.combo.GetComboNumber(), 2);
}

TEST(GridCommandsProcessorTest, HeroesOfOneColorShareAnAttack) {
  // The heroes have 500 and 1001 attack power. The sum is 1501, the highest 1001, and the average
  // of 750.5 loses its half. The 1401 equals 1001 plus four fifths of 500.
  const std::pair<Rules::Damage, std::int64_t> sums[] = {{Rules::Damage::Sum, 1501},
                                                         {Rules::Damage::Highest, 1001},
                                                         {Rules::Damage::Average, 750},
                                                         {Rules::Damage::Weights, 1401}};
  for (const auto& [damageOf, sum] : sums) {
    Rules rules;
    rules.DamageOf = damageOf;
    // With these rules, an attack takes 1 health for each point of attack power.
    rules.Attack.AttackLinearCoefficient = 500;
    rules.Attack.AttackPowerCoefficient = 1;
    // The health of 2000 is more than the largest sum, so the enemy survives and the whole damage
    // shows in what is left.
    Fight fight("r r r r", rules, 2000);
    fight.battle.AddHero(Hero(ElementColor::Red, 500));
    fight.battle.AddHero(Hero(ElementColor::Red, 1001));
    EXPECT_THAT(fight.Tap(0, 0),
                testing::HasSubstr("left " + std::to_string(2000 - sum) + ", Green mana 1"));
    EXPECT_EQ(fight.battle.matches.GetMatchDataAsList().front().Damages,
              static_cast<std::uint64_t>(sum));
  }
}

TEST(GridCommandsProcessorTest, AColorWithoutHeroesAttacksToo) {
  // Without a red hero, the four tiles take 4 health, and the record has its own type,
  // HeroMissing.
  EXPECT_EQ(Fight("r r r r").Tap(0, 0),
            "Match 4, Attack Green {Green HeroMissing -4 left 996, Green mana 1}");
  Rules rules;
  // With these two values the blow is recorded as a normal attack of 64, half of the 128 that four
  // tiles take for a hero with 1000 attack power.
  rules.Attack.MissingColorHeroDamage = -1000;
  rules.Attack.MissingAttackMultiplier = -0.5;
  Fight fight("r r r r", rules);
  // All answers are 1, so the damage factor is 1 whichever draw supplies it.
  fight.draws = {1};
  EXPECT_EQ(fight.Tap(0, 0),
            "Match 4, Attack Green {Green NormalAttack -64 left 936, Green mana 1}");
}

TEST(GridCommandsProcessorTest, MissesAndAttacksWithoutTargetGiveManaOnly) {
  Fight missing("r r r r");
  BattleHeroData blind = Hero(ElementColor::Red);
  blind.Accuracy = 0;
  // An accuracy draw of 50 lies above the hero's accuracy of 0, so the blow misses. Both sides
  // still get their mana.
  missing.draws = {50, 50};
  missing.battle.AddHero(blind);
  EXPECT_EQ(missing.Tap(0, 0), "Match 4, Attack Green {Green mana 1, Red mana 4}");
  EXPECT_EQ(missing.battle.matches.GetMatchDataAsList().front().Damages, 0u);

  // The enemy stands over columns 0 to 3, and the red pair is in columns 4 and 5, so the attack
  // has no target and no enemy gets mana.
  Fight alone("g g g g r r");
  alone.battle.AddHero(Hero(ElementColor::Red));
  EXPECT_EQ(alone.Tap(4, 0), "Match 2, Attack nobody {Red mana 3}");
}

TEST(GridCommandsProcessorTest, AnEnemyDiesAfterTheLastHit) {
  Rules rules;
  rules.ProjectilePerTile = true;
  // Each red tile sends its own projectile. The first 25 already use up the health of 20, but the
  // enemy goes on collecting mana until the third projectile lands. Only then does it lose the 3
  // mana and die.
  Fight fight("r r r\nb b b", rules, 20);
  fight.battle.AddHero(Hero(ElementColor::Red));
  EXPECT_EQ(fight.Tap(0, 0),
            "Destroy CIR {Attack Green {Green NormalAttack -25 left 0, Green mana 1, Red mana 1}}, "
            "Destroy CIR {Attack Green {Green NormalAttack -25 left 0, Green mana 1, Red mana 1}}, "
            "Destroy CIR {Attack Green {Green NormalAttack -25 left 0, Green mana 1, Red mana 1, "
            "Green mana -3, Green dies}}");
}

// Replaces each hit on the hero by damage of the type SharedDamage, as a SharedDamageStatus does.
class OtherDamage final : public ITrigger {
 public:
  explicit OtherDamage(IBattleHero& hero) : _hero(hero) {}

  TriggerResult ActivateTrigger(ISkillCaster*, const BattleContext& context,
                                CommandList& commands) override {
    const auto& hit = *context.Get<HealthData>();
    // The change below has this type itself. Without this check, the trigger could replace its own
    // replacement again and again.
    if (hit.ChangeHealthType == ChangeHealthType::SharedDamage) return {};
    _hero.Health().Change(hit.Value, ChangeHealthType::SharedDamage, commands, {});
    // The veto cancels the original hit, so the story shows the SharedDamage record and no
    // NormalAttack.
    return {.IsFired = true, .IsVetoed = true};
  }

 private:
  IBattleHero& _hero;
};

TEST(GridCommandsProcessorTest, AnEnemyThatDiesOfSharedDamageKeepsNoMana) {
  Rules rules;
  rules.ProjectilePerTile = true;
  Fight fight("r r\nb b", rules, 20);
  fight.battle.AddHero(Hero(ElementColor::Red));
  fight.battle.triggers.OnReceiveDamage().AddTrigger(New<OtherDamage>(*fight.enemy));
  // The replaced damage kills the enemy at the first projectile. The second one still lands and
  // gives the hero mana, but the dead enemy gets none.
  EXPECT_EQ(fight.Tap(0, 0),
            "Destroy CIR {Attack Green {Green SharedDamage -25 left 0, Green mana 0, Green dies, "
            "Red mana 1}}, Destroy CIR {Attack Green {Green SharedDamage -25 left 0, Red mana 1}}");
  EXPECT_EQ(fight.enemy->Mana().CurrentValue(), 0);
}

// Heals the hero by 100 each time the trigger is activated. It fires without a veto, so the hit
// itself still counts.
class HealsWhenHit final : public ITrigger {
 public:
  explicit HealsWhenHit(IBattleHero& hero) : _hero(hero) {}

  TriggerResult ActivateTrigger(ISkillCaster*, const BattleContext&,
                                CommandList& commands) override {
    _hero.Health().Change(100, ChangeHealthType::Heal, commands, {});
    return {.IsFired = true};
  }

 private:
  IBattleHero& _hero;
};

TEST(GridCommandsProcessorTest, TheLastRecordOfAnAttackShowsTheActualHealth) {
  Fight fight("r r r r");
  fight.battle.AddHero(Hero(ElementColor::Red));
  fight.battle.AddHero(Hero(ElementColor::Red));
  fight.battle.triggers.OnReceiveDamage().AddTrigger(New<HealsWhenHit>(*fight.enemy));
  // Each hero hits for 128. After the first hit 872 health is left, the heal raises it to 972, and
  // the second hit leaves 844. The last record adds up both hits as -256, but its health is the
  // real one and not 1000 - 256 = 744.
  EXPECT_THAT(fight.Tap(0, 0), testing::HasSubstr("Green Heal 100 left 972, "
                                                  "Green NormalAttack -256 left 844, "));
}

TEST(GridCommandsProcessorTest, BombsRaiseTheComboAndRemoveBlockers) {
  // The red tile next to the bomb attacks before the shield is destroyed, so its attack is blocked.
  // The red tile further down attacks afterwards.
  Fight fight("IS\nr\nVB\nG\nG\nr\nHB");
  fight.battle.AddHero(Hero(ElementColor::Red));
  // The bomb in row 2 reaches the slots by distance, the lower one first: rows 3 and 1, then 4 and
  // 0, then 5 and 6. The horizontal bomb comes last, so its factor of 1.5 doesn't raise the 25 of
  // the red tile in row 5.
  EXPECT_EQ(fight.Tap(0, 2),
            "Destroy VB {Combo 1 x1, Destroy G, Destroy CIR {Blocked at (0;0)}, Destroy G, "
            "Destroy SN, "
            "Destroy CIR {Attack Green {Green NormalAttack -25 left 975, Green mana 1, "
            "Red mana 1}}, Destroy HB {Combo 2 x1.5}}");
}

}  // namespace
}  // namespace Brannick::Core::Battle
