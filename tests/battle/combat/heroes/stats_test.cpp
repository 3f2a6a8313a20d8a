/*
 * Checks how a hero's numbers react to modifiers: the plain trackers first, then attack, defence,
 * attack rate and the two chances as a battle uses them. A tracker keeps the modifiers beside the
 * original value and applies its bounds when the value is read, so adding and removing can happen
 * in any order. Changes made through a hero also leave a record, which the tests read back as the
 * battle's story. A record names the hero, the change and the value after it, so the expected
 * texts check the arithmetic and the order together.
 */
#include "battle/combat/heroes/hero.h"

#include <gmock/gmock.h>

#include <limits>

#include "battle/combat/heroes/stat_tracker.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using LongModifier = StatModifier<std::int64_t>;
using DoubleModifier = StatModifier<double>;

// Serves as an upper bound that hardly limits anything, and as a value to which nothing can be
// added without overflow.
constexpr std::int64_t kMax = std::numeric_limits<std::int64_t>::max();

TEST(StatTrackerTest, OnlyTheSumIsKeptWithinTheBounds) {
  // The arguments are the original value, the lower bound and the upper bound. The sum 90 + 20 =
  // 110 reads as 100, but 110 must be kept: with -15 it gives 95, while a stored 100 would give
  // 85. Without the 20 it is 75.
  StatTrackerDouble chance(90, 0, 100);
  const auto more = New<DoubleModifier>(20);
  const auto less = New<DoubleModifier>(-15);
  chance.AddModifier(more);
  EXPECT_EQ(chance.CurrentValue(), 100);
  chance.AddModifier(less);
  EXPECT_EQ(chance.CurrentValue(), 95);
  chance.RemoveModifier(*more);
  EXPECT_EQ(chance.CurrentValue(), 75);

  // The original value 0 lies below the lower bound. It is reported as it is, while the current
  // value is raised to 1.
  StatTrackerLong defense(0, 1, kMax);
  EXPECT_EQ(defense.OriginalValue(), 0);
  EXPECT_EQ(defense.CurrentValue(), 1);
  defense.AddModifier(New<LongModifier>(kMax));
  // The exact sum is now kMax + 5, which the type can't hold. The tracker must report kMax, since
  // a wrapped, negative sum would read as 1.
  defense.AddModifier(New<LongModifier>(5));
  EXPECT_EQ(defense.CurrentValue(), kMax);
  defense.Reset();
  EXPECT_EQ(defense.CurrentValue(), 1);
}

TEST(StatTrackerTest, ModifiersAreComparedByIdentity) {
  StatTrackerLong attack(100, 1, kMax);
  const auto modifier = New<LongModifier>(30);
  attack.AddModifier(modifier);
  // The same object added twice counts twice, so the sum is 100 + 30 + 30 = 160. Removing an equal
  // but different object changes nothing, and removing the object itself takes away one of its two
  // entries, which leaves 130.
  attack.AddModifier(modifier);
  attack.RemoveModifier(*New<LongModifier>(30));
  EXPECT_EQ(attack.CurrentValue(), 160);
  attack.RemoveModifier(*modifier);
  EXPECT_EQ(attack.CurrentValue(), 130);
}

TEST(AttackAndDefenseTest, AModifierChangesOneColorOrAll) {
  TestBattle battle;
  AttackPower& attack = battle.ann.AttackPower();
  const auto all = New<LongModifier>(20);
  const auto red = New<LongModifier>(-1000);
  // Without a colour the modifier applies to the raw value and to the colours as well. Red
  // therefore gets both, 100 + 20 - 1000 = -880, which reads as 1.
  attack.AddModificator(std::nullopt, all);
  attack.AddModificator(ElementColor::Red, red);
  EXPECT_EQ(attack.GetOriginalRawAttackPower(), 100);
  EXPECT_EQ(attack.GetCurrentRawAttackPower(), 120);
  EXPECT_EQ(attack.GetAttackPower(ElementColor::Purple), 120);
  EXPECT_EQ(attack.GetAttackPower(ElementColor::Red), 1);
  attack.RemoveModificator(std::nullopt, *all);
  attack.RemoveModificator(ElementColor::Red, *red);
  EXPECT_EQ(attack.GetAttackPower(ElementColor::Red), 100);

  DefensePower& defense = battle.ann.DefensePower();
  // The flag tells defence against skills (true) from ordinary defence (false). The two are
  // counted apart, so the -10 without a colour doesn't reach the 107 of blue skill defence.
  defense.AddModificator(ElementColor::Blue, true, New<LongModifier>(7));
  defense.AddModificator(std::nullopt, false, New<LongModifier>(-10));
  EXPECT_EQ(defense.GetDefensePower(ElementColor::Blue, true), 107);
  EXPECT_EQ(defense.GetDefensePower(ElementColor::Red, true), 100);
  EXPECT_EQ(defense.GetDefensePower(ElementColor::Blue, false), 90);
  EXPECT_EQ(defense.GetCurrentRawDefense(), 90);
  EXPECT_EQ(defense.GetOriginalRawDefense(), 100);

  // The removal of a modifier is recorded as the opposite change, so -1000 for red comes back as
  // 1000, followed by the value that red has afterwards.
  EXPECT_THAT(
      battle.Story(),
      ElementsAre("ChangeAttackPower Ann none 20 120", "ChangeAttackPower Ann Red -1000 1",
                  "ChangeAttackPower Ann none -20 100", "ChangeAttackPower Ann Red 1000 100",
                  "ChangeDefensePower Ann Blue true 7 107",
                  "ChangeDefensePower Ann none false -10 90"));
  defense.Reset();
  EXPECT_EQ(defense.GetDefensePower(ElementColor::Blue, true), 100);
}

TEST(AttackAndDefenseTest, ARecordIsInsertedAfterItsInsertPoint) {
  TestBattle battle;
  AttackPower& attack = battle.ann.AttackPower();
  // Adding a modifier returns its record, which can then mark a position for a later one. The 2 is
  // added last but goes right behind the 1, ahead of the accuracy change. Its value is still 103,
  // the sum at the time it was added.
  const Ref<ICommand> first = attack.AddModificator(std::nullopt, New<LongModifier>(1));
  battle.ann.Accuracy().AddModificator(New<DoubleModifier>(-10));
  attack.AddModificator(std::nullopt, New<LongModifier>(2), first.get());
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("ChangeAttackPower Ann none 1 101", "ChangeAttackPower Ann none 2 103",
                          "ChangeAccuracy Ann -10 90"));
  // The story was taken above, so the insert point is no longer in it. The call still returns a
  // record, but the story gains nothing.
  EXPECT_TRUE(battle.ann.CriticalChance().AddModificator(New<DoubleModifier>(5), first.get()));
  EXPECT_THAT(battle.Story(), IsEmpty());
}

TEST(AttackRateTest, CountsDownAndStartsAgain) {
  TestBattle battle;
  AttackRate& rate = battle.rat.AttackRate();
  EXPECT_EQ(rate.CurrentValue(), 1);
  // The rate stops at 0, though the record keeps the full -3 that was asked for.
  rate.Change(-3);
  const Ref<CommandList> commands = CommandList::New();
  // The record goes to the list passed in and not to the battle's own, which is why the two
  // stories are compared separately.
  rate.ResetAttackRate(*commands);
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeAttackRate Rat -3 0"));
  EXPECT_THAT(battle.Story(*commands), ElementsAre("ChangeAttackRate Rat 3 3"));
  // At the maximum of 3 nothing can be added, so the recorded change is 0. Adding kMax to 3
  // directly would overflow.
  rate.Change(kMax, *commands);
  EXPECT_EQ(battle.Story(*commands).back(), "ChangeAttackRate Rat 0 3");
  // Reset returns to the value from the start of the battle, 1, whereas ResetAttackRate goes up to
  // 3.
  rate.Reset();
  EXPECT_EQ(rate.CurrentValue(), 1);
}

TEST(ChancesTest, ADrawThatEqualsTheChanceHitsAndIsCritical) {
  struct Case {
    double chance;
    double draw;
    bool isMiss;
    bool isCritical;
  };
  for (const Case& each : {Case{100, 100, false, true}, Case{99.5, 99.5, false, true},
                           Case{99.5, 99.5001, true, false}, Case{0, 0, false, true},
                           Case{0, 0.0001, true, false}, Case{0, 100, false, false}}) {
    SCOPED_TRACE(testing::Message() << "a draw of " << each.draw << " for " << each.chance);
    BattleHeroData data = TestBattle::Hero();
    data.Accuracy = data.CriticalChance = each.chance;
    TestBattle battle(data);
    // One answer is for the accuracy and one for the critical chance. Both use up a draw even when
    // the chance is 0 or 100, as the count below confirms.
    battle.board.random.Answer({each.draw, each.draw});
    EXPECT_EQ(battle.ann.Accuracy().IsMiss(), each.isMiss);
    EXPECT_EQ(battle.ann.CriticalChance().IsCritical(), each.isCritical);
    EXPECT_EQ(battle.board.random.Draws().size(), 2u);
  }
}

}  // namespace
}  // namespace Brannick::Core::Battle
