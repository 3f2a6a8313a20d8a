/*
 * Tests what the single statuses do to a hero while they last and what remains when they end.
 * Simple ones change a stat and must give it back exactly; others step in when damage, healing,
 * mana or a new status reaches their hero, and can change, refuse, share or reflect it. The tests
 * build a status for Ann, apply it through the battle and then hit her or let turns pass. Numbers
 * are chosen so that they don't divide evenly, which fixes the direction of rounding as well.
 */
#include "battle/combat/heroes/statuses.h"

#include <gmock/gmock.h>

#include "tests/support/battle/recorded_log.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using Property = StatusChangeHeroPropertyType;

// Gives each test its own battle and short ways to create statuses and to deal damage. Most
// statuses here last 3 turns and can be dispelled.
class StatusesTest : public testing::Test {
 protected:
  // Creates a status for Ann. Its caster is `caster`, by default the rat.
  template <typename T, typename... Arguments>
  Ref<T> Make(Arguments... arguments) {
    // The caster is read at the time of the call, so a test can assign another one and get later
    // statuses from it.
    return New<T>(StatusTerms{caster, battle.ann, 3, false}, arguments...);
  }
  // Takes the damage as a positive number and returns what the change of health reports. That is
  // false when a status stops the damage or deals it out in another way.
  bool Hit(IBattleHero& target, IBattleHero& attacker, std::int64_t damage,
           ChangeHealthType type = ChangeHealthType::NormalAttack) {
    return target.Health().Change(-damage, type, &attacker);
  }

  TestBattle battle;
  // Must be declared after the battle, because members are initialized in order and this one
  // points into it.
  ISkillCaster* caster = &battle.rat;
};

// Returns all stats that statuses can change.
std::vector<double> Stats(IBattleHero& hero) {
  // Everything is converted to double, the colour too, so that a single comparison of two lists
  // notices a change of any of these stats.
  std::vector<double> stats = {hero.Accuracy().CurrentValue(), hero.CriticalChance().CurrentValue(),
                               hero.Health().HealMultiplier().CurrentValue(),
                               hero.Mana().ManaMultiplier().CurrentValue(),
                               static_cast<double>(hero.HeroColor())};
  const auto add = [&](std::optional<ElementColor> color) {
    stats.push_back(static_cast<double>(hero.AttackPower().GetAttackPower(color)));
    stats.push_back(static_cast<double>(hero.DefensePower().GetDefensePower(color, false)));
    stats.push_back(static_cast<double>(hero.DefensePower().GetDefensePower(color, true)));
  };
  // Without a colour this adds the raw values, then the loop adds those for the individual
  // colours.
  add(std::nullopt);
  for (const ElementColor color : ElementColorExtensions::AllColors)
    add(color);
  return stats;
}

TEST_F(StatusesTest, AChangeLastsAsLongAsItsStatus) {
  using enum ElementColor;
  using Chance = StatChange<double>;
  using Defense = StatChange<std::int64_t>;
  // An empty colour means the raw stat and not that of one colour.
  const std::optional<ElementColor> raw;
  struct Case {
    Ref<IStatus> status;
    StatusType type;
    Property property;
    std::string description;
  };
  // Descriptions round down, so 25.7 is shown as 25 and -10.5 as -11. Where a status has a pair of
  // numbers, the first is the one shown. A change of 0 counts as a debuff. The colour change has
  // no number for {0}, so its whole text stays as it was, including {t}.
  const Case cases[] = {
      {Make<AttackChangeStatus>(10.0, raw), StatusType::Buff, Property::RawAttack, "3:10"},
      {Make<AttackChangeStatus>(-10.5, Purple), StatusType::Debuff, Property::PurpleAttack,
       "3:-11"},
      {Make<ChangeAccuracyStatus>(Chance{-25.7, -7}), StatusType::Debuff, Property::Accuracy,
       "3:-26"},
      {Make<ChangeCriticalChanceStatus>(Chance{25.7, 7}), StatusType::Buff,
       Property::CriticalChance, "3:25"},
      {Make<ChangeCriticalChanceStatus>(Chance{0, 0}), StatusType::Debuff, Property::CriticalChance,
       "3:0"},
      {Make<ChangeHealAmountStatus>(-50.0), StatusType::Debuff, Property::ChangeHealAmount,
       "3:-50"},
      {Make<ChangeManaMultiplierStatus>(50.0), StatusType::Buff, Property::ManaMultiplier, "3:50"},
      {Make<ColorElementChangeStatus>(Blue), StatusType::Debuff, Property::ColorElementChange,
       "{t}:{0}"},
      {Make<DefenseChangeStatus>(Defense{4.5, 5}, raw), StatusType::Buff, Property::RawDefense,
       "3:4"},
      {Make<DefenseChangeStatus>(Defense{0, 0}, Red), StatusType::Debuff, Property::RedDefense,
       "3:0"},
      {Make<SkillDefenseChangeStatus>(Defense{-5, -5}, raw), StatusType::Debuff,
       Property::SkillDefense, "3:-5"},
      {Make<SkillDefenseChangeStatus>(Defense{5, 5}, Yellow), StatusType::Buff,
       Property::YellowSkillDefense, "3:5"},
  };
  // Taken once before the loop, so a trace left behind by one status would also make the later
  // cases fail.
  const std::vector<double> before = Stats(battle.ann);
  for (const Case& each : cases) {
    SCOPED_TRACE(each.status->Class().name);
    EXPECT_EQ(each.status->StatusType(), each.type);
    EXPECT_EQ(each.status->StatusChangeHeroPropertyType(), each.property);
    EXPECT_EQ(each.status->FormatDescription("{t}:{0}"), each.description);
    battle.Apply(each.status);
    // A status has to change at least one stat, except for the two whose number is 0 and whose
    // description is therefore 3:0.
    EXPECT_EQ(Stats(battle.ann) == before, each.description == "3:0");
    battle.ann.StatusesManager().RemoveStatus(*each.status);
    // The stats are compared exactly, so removing a status mustn't leave even a small rounding
    // error.
    EXPECT_EQ(Stats(battle.ann), before);
  }
}

// With an attack of 95, 10 % is 9.5. The results 104.5 and 85.5 become 105 and 86, so a buff gains
// from the rounding and a debuff loses a little of its effect.
TEST_F(StatusesTest, AnAttackChangeIsRoundedUp) {
  BattleHeroData data = TestBattle::Hero();
  data.AttackPower = 95;
  TestBattle weaker(data);
  for (const auto& [percent, attack] : {std::pair(10.0, 105), {-10.0, 86}, {0.0, 95}}) {
    // These statuses have no caster, which an attack change doesn't need.
    const auto status =
        New<AttackChangeStatus>(StatusTerms{nullptr, weaker.ann, 1, false}, percent, std::nullopt);
    // Each status replaces the one before it. If they added up, the second would give 96 and not
    // 86.
    weaker.Apply(status);
    EXPECT_EQ(weaker.ann.AttackPower().GetCurrentRawAttackPower(), attack);
    EXPECT_EQ(status->StatusType(), percent > 0 ? StatusType::Buff : StatusType::Debuff);
  }
}

TEST_F(StatusesTest, GainsOfHealthAndManaAreMultiplied) {
  battle.Apply(Make<ChangeHealAmountStatus>(-50.0));
  battle.Apply(Make<ChangeManaMultiplierStatus>(50.0));
  // The damage makes room for the healing, which would otherwise be cut off at full health. Then
  // 60 + 20 * 50 % = 70.
  Hit(battle.ann, battle.rat, 40);
  battle.ann.Health().Change(20, ChangeHealthType::Heal, &battle.bob);
  EXPECT_EQ(battle.ann.Health().CurrentValue(), 70);
  // The multiplier is raised by 50 %, so 2 mana become 3.
  battle.ann.Mana().ChangeManaValue(2, *CommandList::New(), &battle.ann, false);
  EXPECT_EQ(battle.ann.Mana().CurrentValue(), 3);
}

TEST_F(StatusesTest, TheEndOfAStatusIsRecorded) {
  // Ann needs full mana here. Without it she couldn't use her skill after the block either, and
  // its end would be recorded as false.
  battle.ann.Mana().ChangeManaValue(5, *CommandList::New(), &battle.ann, false);
  battle.TakeStory();
  const auto block = Make<BlockSkillUsageStatus>();
  battle.Apply(block);
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("CanUseSkill Ann false", "RefreshStatuses Ann [BlockSkillUsageStatus]"));
  battle.ann.StatusesManager().RemoveStatus(*block);
  EXPECT_THAT(battle.TakeStory(), ElementsAre("CanUseSkill Ann true", "RefreshStatuses Ann []"));

  const auto blue = Make<ColorElementChangeStatus>(ElementColor::Blue);
  battle.Apply(blue);
  battle.TakeStory();
  // The end of a colour change has its own record, since the hero's colour has to be shown anew.
  battle.ann.StatusesManager().RemoveStatus(*blue);
  EXPECT_THAT(battle.TakeStory(), ElementsAre("UpdateElementColor Ann", "RefreshStatuses Ann []"));
}

TEST_F(StatusesTest, SuddenDeathGrowsEveryTurn) {
  // The status starts with 20 % and grows by 10 at the beginning of a turn. The old change is
  // taken back before the larger one is added, so the attack goes from 120 to 100 and then to 130.
  // The list of statuses stays the same and isn't refreshed again.
  const auto status = New<SuddenDeathStatus>(caster, battle.ann, 20, 10);
  battle.Apply(status);
  battle.ann.StatusesManager().OnTurnBegin();
  EXPECT_THAT(
      battle.Story(),
      ElementsAre("ChangeAttackPower Ann none 20 120", "RefreshStatuses Ann [SuddenDeathStatus]",
                  "ChangeAttackPower Ann none -20 100", "ChangeAttackPower Ann none 30 130"));
  EXPECT_EQ(status->FormatDescription("{0} % for {t} turns"), "30 % for ∞ turns");
  // Neither property was passed in; both come with this kind of status, as does its endless
  // duration.
  EXPECT_TRUE(status->IsGlobalStatus() && status->CantBeDispelled());
}

TEST_F(StatusesTest, DamageOverTurnsAddsUpToItsTotal) {
  struct Case {
    std::int64_t turns;
    std::int64_t total;
    std::vector<std::int64_t> healths;
  };
  // The total is divided in whole numbers, and the remainder falls on the second of three turns:
  // 10 becomes 3, 4 and 3, while 2 becomes 0, 2 and 0. With 0 turns the status still acts once,
  // and a negative total does damage like a positive one.
  for (const Case& each :
       {Case{3, 10, {97, 93, 90}}, Case{3, 2, {100, 98, 98}}, Case{0, -5, {95}}}) {
    TestBattle fresh;
    fresh.Apply(New<DamagePerTurnStatus>(StatusTerms{&fresh.rat, fresh.ann, each.turns, false},
                                         each.total, DamagePerTurnType::Frost));
    std::vector<std::int64_t> healths;
    // Runs until the status has ended by itself, so the length of the list also checks the number
    // of turns.
    while (!fresh.ann.StatusesManager().GetAllStatuses().empty()) {
      fresh.ann.StatusesManager().OnTurnEnd();
      healths.push_back(fresh.ann.Health().CurrentValue());
    }
    EXPECT_EQ(healths, each.healths);
  }
}

TEST_F(StatusesTest, ABrokenDescriptionStaysAsItIs) {
  const auto status = Make<HealPerTurnStatus>(5);
  EXPECT_EQ(status->FormatDescription("{0} health, {t} turns"), "5 health, 3 turns");
  // If one part can't be replaced, nothing is: an unknown number, a brace that isn't closed and a
  // lone closing brace give back the whole text, even where {t} alone would have been valid.
  for (const std::string text : {"{1} for {t}", "{0", "}"})
    EXPECT_EQ(status->FormatDescription(text), text);
}

TEST_F(StatusesTest, ImmunityPreventsDebuffs) {
  const auto poison = [&] { return Make<DamagePerTurnStatus>(9, DamagePerTurnType::Poison); };
  // Applies a status and tells whether Ann accepted it, by looking for that very object in her
  // list.
  const auto has = [&](const Ref<IStatus>& status) {
    battle.Apply(status);
    const List<Ref<IStatus>> all = battle.ann.StatusesManager().GetAllStatuses();
    return std::ranges::find(all, status) != all.end();
  };
  // Immunity to poison refuses poison but lets other debuffs in. It ends with the reset, after
  // which poison is accepted.
  EXPECT_TRUE(has(Make<DebuffImmunityStatus>(Property::Poison)));
  EXPECT_FALSE(has(poison()));
  EXPECT_TRUE(has(Make<BlockSkillUsageStatus>()));
  battle.ann.StatusesManager().Reset();
  EXPECT_TRUE(has(poison()));

  battle.ann.StatusesManager().Reset();
  // Asked for frost, the status becomes a general immunity. It then refuses poison and blocked
  // skills alike, while the healing passes since it isn't a debuff.
  const auto general = Make<DebuffImmunityStatus>(Property::Frost);
  EXPECT_EQ(general->StatusChangeHeroPropertyType(), Property::DebuffImmunity);
  EXPECT_TRUE(has(general));
  EXPECT_FALSE(has(poison()));
  EXPECT_FALSE(has(Make<BlockSkillUsageStatus>()));
  EXPECT_TRUE(has(Make<HealPerTurnStatus>(5)));
}

TEST_F(StatusesTest, ABarrierStopsOneColor) {
  const auto barrier = Make<ElementalBarrierStatus>(ElementColor::Green);
  battle.Apply(barrier);
  EXPECT_EQ(barrier->StatusChangeHeroPropertyType(), Property::GreenElementalBarrier);
  // The rat is green, so its normal attack is stopped. Its poison passes, and so does an attack by
  // the owl, which together take Ann from 100 to 80.
  EXPECT_FALSE(Hit(battle.ann, battle.rat, 10));
  EXPECT_TRUE(Hit(battle.ann, battle.rat, 10, ChangeHealthType::Poison));
  EXPECT_TRUE(Hit(battle.ann, battle.owl, 10));
  EXPECT_EQ(battle.ann.Health().CurrentValue(), 80);
  EXPECT_THAT(battle.Story(), Contains(StartsWith("UseSkill")));

  // The barrier also refuses a status whose caster is green. The same status cast by the owl is
  // accepted.
  battle.Apply(Make<BlockSkillUsageStatus>());
  EXPECT_FALSE(battle.ann.StatusesManager().FindStatusType<BlockSkillUsageStatus>());
  caster = &battle.owl;
  battle.Apply(Make<BlockSkillUsageStatus>());
  EXPECT_TRUE(battle.ann.StatusesManager().FindStatusType<BlockSkillUsageStatus>());

  // Removing the barrier must remove its effect on hits and on statuses, so both are tried again
  // with the rat.
  battle.ann.StatusesManager().Reset();
  EXPECT_TRUE(Hit(battle.ann, battle.rat, 10));
  caster = &battle.rat;
  battle.Apply(Make<BlockSkillUsageStatus>());
  EXPECT_TRUE(battle.ann.StatusesManager().FindStatusType<BlockSkillUsageStatus>());

  RecordedLog log;
  // A value outside the known colours falls back to red and is reported once. The log is created
  // first so that it catches the warning whenever it is written.
  const auto unknown = Make<ElementalBarrierStatus>(static_cast<ElementColor>(9));
  EXPECT_EQ(unknown->StatusChangeHeroPropertyType(), Property::RedElementalBarrier);
  EXPECT_THAT(log.lines, ElementsAre("Warning: Element Color not recognized"));
}

TEST_F(StatusesTest, ReflectedDamageIsNotReflectedAgain) {
  // Both sides carry the status, so an endless exchange would be possible if reflected damage were
  // reflected as well.
  for (IBattleHero* const hero :
       {static_cast<IBattleHero*>(&battle.ann), static_cast<IBattleHero*>(&battle.rat)}) {
    battle.Apply(New<ReflectDamageStatus>(StatusTerms{caster, *hero, 3, false}, 50));
  }
  // Ann takes the full 31. Half of it, 15.5, is rounded up, so the rat loses 16 and has 84.
  // Another reflection would bring Ann below 69.
  EXPECT_TRUE(Hit(battle.ann, battle.rat, 31));
  EXPECT_EQ(battle.ann.Health().CurrentValue(), 69);
  EXPECT_EQ(battle.rat.Health().CurrentValue(), 84);
  // Without her status Ann reflects nothing, and the rat stays at 84.
  battle.ann.StatusesManager().Reset();
  Hit(battle.ann, battle.rat, 31);
  EXPECT_EQ(battle.rat.Health().CurrentValue(), 84);
}

TEST_F(StatusesTest, DamageIsSharedByAllHeroesWithTheStatus) {
  const auto share = [&](IBattleHero& hero) {
    battle.Apply(New<SharedDamageStatus>(StatusTerms{caster, hero, 3, false}));
  };
  share(battle.ann);
  share(battle.bob);
  share(battle.owl);
  // The hit itself is replaced by the shares, hence the false. Ann and Bob pay 16 each, 15.5
  // rounded up. The owl pays nothing, although it carries the status too.
  EXPECT_FALSE(Hit(battle.ann, battle.rat, 31));
  EXPECT_EQ(battle.ann.Health().CurrentValue(), 84);
  EXPECT_EQ(battle.bob.Health().CurrentValue(), 84);
  EXPECT_EQ(battle.owl.Health().CurrentValue(), 100);
  // Bob still has his status, but the damage is shared only if the hero who is hit has one. Ann
  // now takes the 31 alone.
  battle.ann.StatusesManager().Reset();
  EXPECT_TRUE(Hit(battle.ann, battle.rat, 31));
  EXPECT_EQ(battle.bob.Health().CurrentValue(), 84);
}

}  // namespace
}  // namespace Brannick::Core::Battle
