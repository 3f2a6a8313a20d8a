/*
 * Gives the skill tests a behaviour and a status whose answers a test can set and read. A skill
 * hands its targets to FakeBehaviour, which notes them in `applied` and then runs the function it
 * was given, so a test can check who was hit or change the battle itself. FakeStatus describes
 * itself from its constructor arguments and two public flags, and leaves the battle untouched.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/combat/skills/skill.h"
#include "tests/support/battle/test_battle.h"

namespace Brannick::Core::Battle {

// Records its targets and calls a function of the test.
class FakeBehaviour final : public Described<FakeBehaviour, SkillBehaviourBase> {
 public:
  using Action = std::function<void(const BattleContextTarget&, CommandList&)>;

  // Without a function the behaviour still records its targets, which is enough for a test of
  // target choice.
  explicit FakeBehaviour(Action action = {}) : _action(std::move(action)) {}

  std::vector<ISkillTarget*> applied;

  bool IsValidTarget(ISkillCaster*, ISkillTarget* target) const override {
    // A target that is not a hero, such as a slot, is accepted, while a hero is refused once it
    // has died.
    return !target->AsHero() || !target->AsHero()->IsDied();
  }

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override {
    applied.push_back(context.Target());
    if (_action) _action(context, commands);
  }

  Action _action;
};

// A status that does nothing.
class FakeStatus final : public Described<FakeStatus, IStatus> {
 public:
  FakeStatus(IBattleHero& hero, Battle::StatusType type,
             Battle::StatusChangeHeroPropertyType propertyType)
      : _hero(hero), _type(type), _propertyType(propertyType) {}

  // The getters read these flags at the time of the call, so a test can set them after building
  // the status.
  bool cantBeDispelled = false;
  bool isGlobal = false;

  Battle::StatusType StatusType() const override { return _type; }
  Battle::StatusResolveMode StatusResolveMode() const override {
    return Battle::StatusResolveMode::OnTurnBegin;
  }
  Battle::StatusChangeHeroPropertyType StatusChangeHeroPropertyType() const override {
    return _propertyType;
  }
  bool CantBeDispelled() const override { return cantBeDispelled; }
  bool IsGlobalStatus() const override { return isGlobal; }
  std::int64_t Turns() const override { return 1; }
  ISkillCaster* Caster() const override { return nullptr; }
  IBattleHero& TargetHero() const override { return _hero; }
  std::uint64_t Priority() const override { return 1; }
  void OnBeginStatus(CommandList&) override {}
  void OnTurnStatus() override {}
  void OnEndStatus() override {}
  void DecreaseTurns() override {}
  std::string FormatDescription(std::string_view text) const override { return std::string(text); }

 private:
  IBattleHero& _hero;
  Battle::StatusType _type;
  Battle::StatusChangeHeroPropertyType _propertyType;
};

}  // namespace Brannick::Core::Battle
