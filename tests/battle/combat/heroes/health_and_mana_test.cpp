/*
 * Plays changes of health and mana in a test battle and compares the recorded commands, written as
 * text, with the expected story. Changes made without a command list appear in the story of the
 * battle, the others in the list of the caller. Triggers count events, veto them or kill a hero in
 * the middle of a change. Death has two steps: the health drops to zero, then statuses and mana
 * are removed and the death is recorded.
 */
#include <gmock/gmock.h>

#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Counts the events of a hero, and vetoes them if `isVeto` is true.
class Witness final : public ITrigger {
 public:
  // The witness adds itself to the trigger list, so creating it is enough to start counting.
  Witness(Triggers& triggers, ISkillCaster& source, bool isVeto = false)
      : _source(source), _isVeto(isVeto) {
    triggers.AddTrigger(this);
  }

  int seen = 0;

  TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext&, CommandList&) override {
    // Triggers are shared by the whole battle, so events of other heroes are neither counted nor
    // vetoed.
    if (source != &_source) return {};
    ++seen;
    return {.IsFired = true, .IsVetoed = _isVeto};
  }

 private:
  ISkillCaster& _source;
  bool _isVeto;
};

TEST(HealthTest, HealsAreMultipliedAndRoundedUpAndStopAtTheFullHealth) {
  TestBattle battle;
  Health& health = battle.ann.Health();
  health.Change(-10, ChangeHealthType::NormalAttack, &battle.rat);
  // The modifier raises the factor from 1 to 1.5. A heal of 5 becomes 7.5 and is rounded up to 8;
  // 7 becomes 10.5 and then 11. The second heal would lead to 109, so the health stops at 100,
  // while the record still shows 11.
  health.HealMultiplier().AddModifier(New<StatModifier<double>>(0.5));
  health.Change(5, ChangeHealthType::Heal, &battle.bob);
  health.Change(7, ChangeHealthType::Heal, &battle.bob);
  health.Change(0, ChangeHealthType::Miss, &battle.rat);
  EXPECT_THAT(
      battle.Story(),
      ElementsAre("ChangeHealth Ann NormalAttack -10 90 Rat", "ChangeHealth Ann Heal 8 98 Bob",
                  "ChangeHealth Ann Heal 11 100 Bob", "ChangeHealth Ann Miss 0 100 Rat"));
}

TEST(HealthTest, DeathRemovesStatusesAndManaAndSkipsOnApplyDamage) {
  TestBattle battle;
  // Receiving damage and dying are reported with the victim as source, applying damage with the
  // attacker.
  const auto received = New<Witness>(battle.triggers.OnReceiveDamage(), battle.ann);
  const auto applied = New<Witness>(battle.triggers.OnApplyDamage(), battle.rat);
  const auto died = New<Witness>(battle.triggers.OnDie(), battle.ann);
  // A separate list keeps this gain out of the story checked below. The mana is there so that the
  // death has something to remove.
  const Ref<CommandList> mana = CommandList::New();
  battle.ann.Mana().ChangeManaValue(5, *mana, &battle.ann, false);
  const auto hit = [&](std::int64_t damage) {
    battle.ann.Health().Change(-damage, ChangeHealthType::NormalAttack, &battle.rat);
  };

  hit(80);
  EXPECT_EQ(applied->seen, 1);
  // Drops the record of the first hit, which left Ann with 20.
  battle.TakeStory();
  hit(30);
  // The record shows the full 30 although only 20 were left. `HeroDie` comes last, after statuses
  // and mana are gone.
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("ChangeHealth Ann NormalAttack -30 0 Rat", "RefreshStatuses Ann []",
                          "ChangeMana Ann -5 0 false", "CanUseSkill Ann false", "HeroDie Ann"));
  EXPECT_TRUE(battle.ann.IsDied());
  // The count is still that of the first hit: a killing blow through `Change` does not set off
  // `OnApplyDamage`.
  EXPECT_EQ(applied->seen, 1);
  EXPECT_EQ(died->seen, 1);

  // A hit on a dead hero is recorded and sets off both damage triggers again, but it causes no
  // second death.
  hit(10);
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeHealth Ann NormalAttack -10 0 Rat"));
  EXPECT_EQ(received->seen, 3);
  EXPECT_EQ(applied->seen, 2);
  EXPECT_EQ(died->seen, 1);
}

TEST(HealthTest, AHitLeavesTheRecordOfADeathToTheCaller) {
  TestBattle battle;
  const auto died = New<Witness>(battle.triggers.OnDie(), battle.rat);
  const auto applied = New<Witness>(battle.triggers.OnApplyDamage(), battle.ann);
  const Ref<CommandList> commands = CommandList::New();
  // `Hit` leaves the list empty and does not set off `OnDie`, so the caller decides when the death
  // is recorded. Unlike a killing `Change`, it does set off `OnApplyDamage`.
  EXPECT_TRUE(
      battle.rat.Health().Hit(-100, ChangeHealthType::NormalAttack, *commands, &battle.ann));
  EXPECT_TRUE(commands->IsEmpty());
  EXPECT_TRUE(battle.rat.IsDied());
  EXPECT_EQ(died->seen, 0);
  EXPECT_EQ(applied->seen, 1);

  // The rat is healed, but this trigger vetoes its revival. So the rat stays dead, and
  // `FinishDeath` records its death.
  const auto veto = New<Witness>(battle.triggers.OnResurrect(), battle.rat, true);
  battle.rat.Health().Change(50, ChangeHealthType::Heal, &battle.owl);
  battle.rat.Health().FinishDeath(*commands);
  // The second call must do nothing: the story contains the death once, and `OnDie` has fired
  // once.
  battle.rat.Health().FinishDeath(*commands);
  EXPECT_THAT(battle.Story(*commands),
              ElementsAre("RefreshStatuses Rat []", "ChangeMana Rat -0 0 false",
                          "CanUseSkill Rat false", "HeroDie Rat"));
  EXPECT_EQ(died->seen, 1);
}

TEST(HealthTest, AVetoedChangeHasNoEffect) {
  TestBattle battle;
  const auto damage = New<Witness>(battle.triggers.OnReceiveDamage(), battle.ann, true);
  const auto heal = New<Witness>(battle.triggers.OnHeal(), battle.ann, true);
  EXPECT_FALSE(battle.ann.Health().Change(-10, ChangeHealthType::NormalAttack, &battle.rat));
  EXPECT_FALSE(battle.ann.Health().Change(10, ChangeHealthType::Heal, &battle.bob));
  // A change without an amount is neither damage nor a heal, so neither veto applies and it is
  // recorded.
  EXPECT_TRUE(battle.ann.Health().Change(0, ChangeHealthType::Immune, &battle.rat));
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeHealth Ann Immune 0 100 Rat"));
}

TEST(HealthTest, AVetoedRevivalLeavesTheHeroDead) {
  TestBattle battle;
  Health& health = battle.ann.Health();
  health.Change(-100, ChangeHealthType::NormalAttack, &battle.rat);
  battle.TakeStory();
  {
    const auto veto = New<Witness>(battle.triggers.OnResurrect(), battle.ann, true);
    EXPECT_FALSE(health.Change(50, ChangeHealthType::Heal, &battle.bob));
    // Taken off the list so that the second heal below meets no veto.
    battle.triggers.OnResurrect().RemoveTrigger(veto.get());
  }
  EXPECT_TRUE(battle.ann.IsDied());
  // The revival is only vetoed after the heal has been applied, so the story shows the 50 points
  // being given and taken back.
  EXPECT_THAT(battle.TakeStory(),
              ElementsAre("ChangeHealth Ann Heal 50 50 Bob", "ChangeHealth Ann Heal -50 0 Bob"));
  EXPECT_TRUE(health.Change(50, ChangeHealthType::Heal, &battle.bob));
  EXPECT_FALSE(battle.ann.IsDied());
  EXPECT_THAT(battle.Story(), ElementsAre("ChangeHealth Ann Heal 50 50 Bob", "HeroResurrect Ann"));
}

// A trigger that kills the hero who set it off.
struct Killer final : ITrigger {
  TriggerResult ActivateTrigger(ISkillCaster* source, const BattleContext&,
                                CommandList& commands) override {
    // Writes to the list it was given, so the death lands among the commands of the mana change
    // that set it off.
    source->AsHero()->Health().Change(-100, ChangeHealthType::NormalAttack, commands, source);
    return {.IsFired = true};
  }
};

TEST(ManaTest, DeadHeroesGainNoMana) {
  TestBattle battle;
  battle.triggers.OnManaAdd().AddTrigger(New<Killer>());
  const Ref<CommandList> commands = CommandList::New();
  battle.ann.Mana().ChangeManaValue(3, *commands, &battle.ann, false);
  EXPECT_TRUE(battle.ann.IsDied());
  // The hero dies while the gain is being handled. Nothing may follow the death in the list, so
  // the gain itself is dropped.
  EXPECT_EQ(battle.Story(*commands).back(), "HeroDie Ann");
  commands->Clear();
  battle.ann.Mana().ChangeManaValue(3, *commands, &battle.ann, false);
  EXPECT_TRUE(commands->IsEmpty());
  EXPECT_EQ(battle.ann.Mana().CurrentValue(), 0);
}

TEST(ManaTest, GainsAreMultipliedAndFullManaAllowsTheSkill) {
  TestBattle battle;
  Mana& mana = battle.ann.Mana();
  const auto change = [&](double value) {
    const Ref<CommandList> commands = CommandList::New();
    mana.ChangeManaValue(value, *commands, &battle.ann, false);
    return battle.Story(*commands);
  };
  // The factor drops to 0.5, so a gain of 3 gives 1.5. Losses are not multiplied: -0.5 leaves
  // exactly 1. A change of 0 is still recorded.
  mana.ManaMultiplier().AddModifier(New<StatModifier<double>>(-0.5));
  EXPECT_THAT(change(3),
              ElementsAre("ChangeMana Ann 1.500000 1.500000 false", "CanUseSkill Ann false"));
  EXPECT_THAT(change(-0.5),
              ElementsAre("ChangeMana Ann -0.500000 1 false", "CanUseSkill Ann false"));
  EXPECT_THAT(change(0), ElementsAre("ChangeMana Ann 0 1 false", "CanUseSkill Ann false"));
  // Half of this is 3.9999999, which brings the mana to 4.9999999. That is below the maximum of 5,
  // but near enough to count as full.
  change(7.9999998);
  EXPECT_LT(mana.CurrentValue(), mana.MaxValue());
  EXPECT_TRUE(mana.CanUseSkill());
  mana.SetIsSkillUsageBlocked(true);
  // Blocking affects only the use of the skill, not whether the mana counts as full.
  EXPECT_TRUE(mana.IsManaFull());
  EXPECT_FALSE(mana.CanUseSkill());

  const auto removal = New<Witness>(battle.triggers.OnManaRemove(), battle.ann, true);
  EXPECT_THAT(change(-1), IsEmpty());
  mana.Reset();
  EXPECT_EQ(mana.CurrentValue(), 0);
  // `Reset` must also have dropped the multiplier and the block. With the factor 0.5 still in
  // place, 5 points would give only 2.5.
  change(5);
  EXPECT_TRUE(mana.CanUseSkill());
}

}  // namespace
}  // namespace Brannick::Core::Battle
