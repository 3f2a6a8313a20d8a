/*
 * Checks how triggers react to damage and healing, and how runaway chains of triggers are cut off.
 * Most tests send an event straight to a list of triggers and examine the returned result, while
 * FakeSkill counts its uses, notes the casters it is given and can raise further events during its
 * own use. The last test builds real skills and starts with a real health change, so the strikes
 * can be read off the heroes' health.
 */
#include "battle/combat/skills/triggers.h"

#include <gmock/gmock.h>

#include <functional>
#include <memory>

#include "battle/combat/skills/hero_behaviours.h"
#include "tests/battle/combat/skills/fake_skills.h"
#include "tests/support/battle/recorded_log.h"

namespace Brannick::Core::Battle {
namespace {

using testing::ElementsAre;

// A skill that calls a function of the test.
class FakeSkill final : public ISkill {
 public:
  explicit FakeSkill(std::function<void(const BattleContext&)> action = {})
      : _action(std::move(action)) {}

  ISkillCaster* targetsCaster = nullptr;
  ISkillCaster* caster = nullptr;
  int uses = 0;

  // Returns no targets, yet the tests expect ApplySkill to be called all the same, so an empty
  // target list must not stop a skill.
  SkillTargetsList GetTargets(ISkillCaster* from, HeroSpan, EnemySpan, BattleGrid&) override {
    targetsCaster = from;
    return {};
  }
  bool ApplySkill(const BattleContext& context, SkillTargetsList&, bool, CommandList*) override {
    ++uses;
    // This caster can differ from the one in GetTargets. When rat hits ann, GetTargets receives
    // rat, but the context holds ann.
    caster = context.Caster();
    if (_action) _action(context);
    return true;
  }

 private:
  std::function<void(const BattleContext&)> _action;
};

struct TriggersTest : testing::Test, TestBattle {
  Ref<CommandList> commands = CommandList::New();

  TriggerResult Hurt(IBattleHero& hero, IBattleHero& attacker) {
    const HealthData data{ChangeHealthType::NormalAttack, -5};
    // The hero who was hit is passed separately, and the attacker is the caster of the event.
    // Swapping them would address the triggers of the wrong hero.
    return triggers.OnReceiveDamage().InvokeTrigger(&hero, Context(&attacker, data), *commands);
  }
};

TEST_F(TriggersTest, ATriggerOnlyReactsToItsOwnHero) {
  const auto skill = New<FakeSkill>();
  const auto trigger = New<Trigger>(ann, skill, true, nullptr, false);
  triggers.OnReceiveDamage().AddTrigger(trigger);
  // Adding the same trigger again must have no effect, so one hit leaves `uses` at 1.
  triggers.OnReceiveDamage().AddTrigger(trigger);

  EXPECT_FALSE(Hurt(bob, rat).IsFired);
  const TriggerResult result = Hurt(ann, rat);
  EXPECT_TRUE(result.IsFired);
  EXPECT_TRUE(result.IsVetoed);
  EXPECT_EQ(skill->uses, 1);
  EXPECT_EQ(skill->targetsCaster, &rat) << "allies and enemies are seen from the attacker's side";
  EXPECT_EQ(skill->caster, &ann);

  triggers.OnReceiveDamage().RemoveTrigger(trigger.get());
  // Nothing is left to remove here, and the call must tolerate that.
  triggers.OnReceiveDamage().RemoveTrigger(trigger.get());
  EXPECT_FALSE(Hurt(ann, rat).IsFired);
}

TEST_F(TriggersTest, ConditionsAreTestedOnTheEventAndOnTheHero) {
  const auto isBlow = New<ConditionHealthChange<BattleContext>>(
      List<ChangeHealthType>{ChangeHealthType::NormalAttack});
  const auto isBlue =
      New<ConditionHeroColor<BattleContextTarget>>(ConditionTarget::Target, ElementColor::Blue);
  const auto conditions = New<Conditions>(ConditionsList<BattleContext>{isBlow},
                                          ConditionsList<BattleContextTarget>{isBlue});
  // A trigger without a skill can still veto, so the veto alone shows whether both conditions
  // hold.
  triggers.OnReceiveDamage().AddTrigger(New<Trigger>(ann, nullptr, true, conditions, false));
  EXPECT_FALSE(Hurt(ann, rat).IsVetoed);
  ann.SetHeroColor(ElementColor::Blue);
  EXPECT_TRUE(Hurt(ann, rat).IsVetoed);
  // The hero is blue by now, but this event carries no health data, so the condition on the blow
  // fails.
  EXPECT_FALSE(triggers.OnReceiveDamage().InvokeTrigger(&ann, Context(&rat), *commands).IsFired);
}

TEST_F(TriggersTest, TriggersMayAddAndRemoveTriggers) {
  Triggers& heal = triggers.OnHeal();
  std::vector<std::string> order;
  const auto add = [&](std::string name, std::function<void(ITrigger*)> action) {
    // Points to the trigger without keeping it alive. Only the list of triggers keeps it alive.
    const auto own = std::make_shared<ITrigger*>();
    // Everything but `order` is captured by value, because `add` returns before the skill runs. An
    // owning reference to the trigger would close a cycle from trigger to skill to function and
    // back.
    const auto skill = New<FakeSkill>([=, &order](const BattleContext&) {
      action(*own);
      // If the action has removed its own trigger, the list no longer holds it while this function
      // is still running. Reading `name` therefore needs the invocation to keep the trigger and
      // its skill alive until the skill returns.
      order.push_back(name);
    });
    const auto trigger = New<Trigger>(ann, skill, false, nullptr, false);
    *own = trigger.get();
    heal.AddTrigger(trigger);
  };
  add("first",
      [&](ITrigger*) { add("passing", [&](ITrigger* passing) { heal.RemoveTrigger(passing); }); });
  heal.InvokeTrigger(&ann, Context(&ann), *commands);
  heal.InvokeTrigger(&ann, Context(&ann), *commands);
  // A trigger added during an invocation is reached by that same invocation. If "passing" didn't
  // remove itself, it would run twice in the second round.
  EXPECT_THAT(order, ElementsAre("first", "passing", "first", "passing"));
}

TEST_F(TriggersTest, EndlessStrikingBackIsStopped) {
  RecordedLog log;
  // Each hero strikes back twice.
  const auto strikeBack = [&](IBattleHero& hero, IBattleHero& other) {
    // Both captured names are references to heroes of the fixture, so they stay valid after
    // `strikeBack` returns.
    const auto skill = New<FakeSkill>([&](const BattleContext&) {
      Hurt(other, hero);
      Hurt(other, hero);
    });
    triggers.OnReceiveDamage().AddTrigger(New<Trigger>(hero, skill, false, nullptr, false));
    return skill;
  };
  const auto annStrikes = strikeBack(ann, bob);
  const auto bobStrikes = strikeBack(bob, ann);

  Hurt(ann, rat);
  const int uses = annStrikes->uses + bobStrikes->uses;
  EXPECT_GE(uses, TriggersLimit::kMaxFired);
  // The count may overshoot the limit, but by less than the greatest depth.
  EXPECT_LT(uses, TriggersLimit::kMaxFired + TriggersLimit::kMaxDepth);
  EXPECT_EQ(log.lines.size(), 1u);
  EXPECT_FALSE(Hurt(ann, rat).IsFired) << "the limit applies until the next action";

  // A new action lifts the block. The chain then runs into the limit again, which logs the second
  // message.
  triggers.OnActionStart();
  EXPECT_TRUE(Hurt(ann, rat).IsFired);
  EXPECT_EQ(log.lines.size(), 2u);
}

TEST(TriggersOfRealHeroesTest, StrikingBackIsStoppedAtTheDepthLimit) {
  RecordedLog log;
  TestBattle battle;
  const auto strikeBack = [&](IBattleHero& hero) {
    // `Caster` targets the caster of the event, who is the attacker.
    const auto effect =
        New<SkillEffect>(New<Caster>(), New<ChangeHealthConstSkillBehaviour>(-1), false);
    const auto chain = New<EffectsChain>(New<Conditions>(), List<Ref<SkillEffect>>{effect});
    const auto skill = New<Skill>(battle.controller, List<Ref<EffectsChain>>{chain});
    battle.triggers.OnReceiveDamage().AddTrigger(New<Trigger>(hero, skill, false, nullptr, true));
  };
  strikeBack(battle.ann);
  strikeBack(battle.rat);
  EXPECT_TRUE(battle.rat.Health().Change(-10, ChangeHealthType::NormalAttack, &battle.ann));
  // The heroes strike in turn, so each makes half of the strikes. If the limit were 10, five
  // strikes each would leave ann with 95 and rat with 85. The halves are equal only if the limit
  // is even.
  const std::int64_t strikes = TriggersLimit::kMaxDepth / 2;
  EXPECT_EQ(battle.rat.Health().CurrentValue(), 100 - 10 - strikes);
  EXPECT_EQ(battle.ann.Health().CurrentValue(), 100 - strikes);
  EXPECT_EQ(log.lines.size(), 1u);
}

}  // namespace
}  // namespace Brannick::Core::Battle
