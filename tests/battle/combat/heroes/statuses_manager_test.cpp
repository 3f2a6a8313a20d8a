/*
 * Follows statuses through their life on a hero: whether a new one may replace another, which
 * triggers run around it, when it acts within a turn and how it ends. A status is applied through
 * the battle and then owned by the hero's manager, whose OnTurnBegin and OnTurnEnd make it act and
 * count down. The tests compare the list of statuses with the recorded story, because a wrong
 * order or a double ending can leave the same final numbers. Taking the story empties it, so a
 * test does this before the step it wants to look at.
 */
#include "battle/combat/heroes/statuses_manager.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/statuses.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A status that can be dispelled and isn't global gives way to any newcomer in the table. One that
// can't be dispelled yields only to its own caster, and only if the new one can't be dispelled
// either. A global status yields to its own caster, even for a dispellable one, but not to another
// caster.
TEST(StatusesManagerTest, OnlySomeStatusesReplaceAnotherOfTheSameKind) {
  TestBattle battle;
  ISkillCaster* const ann = &battle.ann;
  ISkillCaster* const bob = &battle.bob;
  // The statuses differ in caster and flags but have the same target, length and strength, so
  // nothing else can decide whether one is replaced.
  const auto make = [&](ISkillCaster* caster, bool cantBeDispelled, bool isGlobal = false) {
    return New<AttackChangeStatus>(StatusTerms{caster, battle.rat, 3, cantBeDispelled}, 10,
                                   std::nullopt, isGlobal);
  };
  struct Case {
    Ref<IStatus> present;
    Ref<IStatus> added;
    bool isReplaced;
  };
  const Case cases[] = {
      {make(ann, false), make(bob, false), true},
      {make(ann, false), make(bob, true), true},
      {make(ann, true), make(ann, false), false},
      {make(ann, true), make(bob, true), false},
      {make(ann, true), make(ann, true), true},
      {make(ann, true, true), make(bob, true), false},
      {make(ann, false, true), make(bob, true), false},
      {make(ann, true, true), make(ann, false), true},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(&each - cases);
    // The rat is shared by the cases, so whatever the previous case left on it has to go first.
    battle.rat.Reset();
    battle.Apply(each.present);
    // Drops the records of the first status, so that the story below holds the effect of the
    // second one alone.
    battle.TakeStory();
    battle.Apply(each.added);
    // Both statuses have the same values, so they are told apart by identity.
    EXPECT_THAT(battle.rat.StatusesManager().GetAllStatuses(),
                ElementsAre(each.isReplaced ? each.added : each.present));
    // Either status alone gives 100 + 10 % = 110. If both were active, the attack would be 120.
    EXPECT_EQ(battle.rat.AttackPower().GetCurrentRawAttackPower(), 110);
    if (each.isReplaced) {
      // The old status is undone before the new one starts, so the attack goes from 110 to 100 and
      // back, with a single refresh at the end.
      EXPECT_THAT(battle.TakeStory(), ElementsAre("ChangeAttackPower Rat none -10 100",
                                                  "ChangeAttackPower Rat none 10 110",
                                                  "RefreshStatuses Rat [AttackChangeStatus]"));
    } else {
      EXPECT_THAT(battle.TakeStory(), IsEmpty());
    }
  }
}

// Records how many statuses a hero has whenever the trigger is called.
class CountsStatuses final : public ITrigger {
 public:
  explicit CountsStatuses(IBattleHero& hero) : _hero(hero) {}

  std::vector<std::size_t> counts;
  // Can be switched between calls, so one trigger can let a status pass and later refuse another.
  bool isVeto = false;

  // The number is noted before the veto is returned, so a refused status leaves an entry too.
  TriggerResult ActivateTrigger(ISkillCaster*, const BattleContext&, CommandList&) override {
    counts.push_back(_hero.StatusesManager().GetAllStatuses().size());
    return {.IsFired = true, .IsVetoed = isVeto};
  }

 private:
  // The trigger doesn't own the hero, which has to outlive it.
  IBattleHero& _hero;
};

// The first trigger runs before the status is in the list and sees 0, the second runs afterwards
// and sees 1. On the second attempt the first trigger sees the 1 status already there and vetoes,
// so the other one isn't called again and keeps a single entry.
TEST(StatusesManagerTest, TriggersRunBeforeAndAfterAStatusIsAdded) {
  TestBattle battle;
  const auto asked = New<CountsStatuses>(battle.ann);
  const auto told = New<CountsStatuses>(battle.ann);
  battle.triggers.BeforeApplyStatusTrigger().AddTrigger(asked);
  battle.triggers.AfterApplyStatusTrigger().AddTrigger(told);
  const auto add = [&] {
    battle.Apply(New<HealPerTurnStatus>(StatusTerms{&battle.bob, battle.ann, 1, false}, 5));
  };
  add();
  asked->isVeto = true;
  add();
  EXPECT_THAT(asked->counts, ElementsAre(0, 1));
  EXPECT_THAT(told->counts, ElementsAre(1));
}

TEST(StatusesManagerTest, StatusesActInTheirPartOfTheTurnUntilTheyEnd) {
  TestBattle battle;
  StatusesManager& manager = battle.ann.StatusesManager();
  // The total of 7 over 2 turns is split into 4 and 3, and its negative sign doesn't matter.
  battle.Apply(New<DamagePerTurnStatus>(StatusTerms{&battle.rat, battle.ann, 2, false}, -7,
                                        DamagePerTurnType::Burn));
  battle.Apply(New<HealPerTurnStatus>(StatusTerms{&battle.bob, battle.ann, 1, false}, 5));
  battle.Apply(New<BlockSkillUsageStatus>(StatusTerms{&battle.rat, battle.ann, 0, false}));
  battle.TakeStory();

  // The healing acts before the burn, although it was applied later. Its one turn is then over, so
  // it leaves the list before the burn takes 4. The blocked skill stays, even with 0 turns.
  manager.OnTurnEnd();
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("ChangeHealth Ann Heal 5 100 HealPerTurnStatus",
                          "RefreshStatuses Ann [DamagePerTurnStatus, BlockSkillUsageStatus]",
                          "ChangeHealth Ann Burn -4 96 DamagePerTurnStatus"));
  // The block ends here, at the beginning of a turn. Ann still can't use her skill, since she has
  // no mana.
  manager.OnTurnBegin();
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("CanUseSkill Ann false", "RefreshStatuses Ann [DamagePerTurnStatus]"));
  manager.OnTurnEnd();
  EXPECT_THAT(battle.TakeStory(), ElementsAre("ChangeHealth Ann Burn -3 93 DamagePerTurnStatus",
                                              "RefreshStatuses Ann []"));
}

// The statuses have one turn left, so both the end of the turn and Ann's death could end them. The
// attack change must still be undone once, and the list refreshed once.
TEST(StatusesManagerTest, ADeathEndsAllStatusesOnce) {
  TestBattle battle;
  const auto add = [&](DamagePerTurnType type) {
    battle.Apply(
        New<DamagePerTurnStatus>(StatusTerms{&battle.rat, battle.ann, 1, false}, 100, type));
  };
  add(DamagePerTurnType::Poison);
  battle.Apply(
      New<AttackChangeStatus>(StatusTerms{&battle.bob, battle.ann, 1, false}, 10, std::nullopt));
  add(DamagePerTurnType::Bleed);
  battle.TakeStory();
  // The poison takes Ann from 100 to 0 and she dies. The bleed still acts afterwards and is
  // recorded with a health of 0, but there is no second HeroDie.
  battle.ann.StatusesManager().OnTurnEnd();
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeAttackPower Ann none -10 100",
                                          "ChangeHealth Ann Poison -100 0 DamagePerTurnStatus",
                                          "RefreshStatuses Ann []", "ChangeMana Ann -0 0 false",
                                          "CanUseSkill Ann false", "HeroDie Ann",
                                          "ChangeHealth Ann Bleed -100 0 DamagePerTurnStatus"));
}

TEST(StatusesManagerTest, AStatusIsFoundByItsClassAndEndsOnce) {
  TestBattle battle;
  StatusesManager& manager = battle.ann.StatusesManager();
  const Ref<IStatus> status =
      New<SuddenDeathStatus>(static_cast<ISkillCaster*>(&battle.rat), battle.ann, 10, 10);
  battle.Apply(status);
  // A search for a class also finds a status of a more special one: here a SuddenDeathStatus
  // counts as an AttackChangeStatus.
  EXPECT_EQ(manager.FindStatusType<AttackChangeStatus>().get(), status.get());
  EXPECT_FALSE(manager.FindStatusType<HealPerTurnStatus>());
  battle.TakeStory();
  manager.RemoveStatus(*status);
  // The second removal must find nothing to do. Undoing the 10 twice would leave an attack of 90.
  // The reference held by the test keeps the status alive for this call.
  manager.RemoveStatus(*status);
  EXPECT_THAT(battle.Story(),
              ElementsAre("ChangeAttackPower Ann none -10 100", "RefreshStatuses Ann []"));
}

}  // namespace
}  // namespace Brannick::Core::Battle
