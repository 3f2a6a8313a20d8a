#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/skill.h"
#include "tests/support/battle/fake_hero.h"

namespace Brannick::Core::Battle {

// Notes its targets and does what the test wants.
class FakeBehaviour final : public SkillBehaviourBase {
 public:
  static constexpr ClassDescription kClass{"FakeBehaviour", &SkillBehaviourBase::kClass};
  using Action = std::function<void(const BattleContextTarget&, CommandList&)>;

  explicit FakeBehaviour(Action action = {}) : _action(std::move(action)) {}

  std::vector<ISkillTarget*> applied;

  const ClassDescription& Class() const override { return kClass; }
  bool IsValidTarget(ISkillCaster*, ISkillTarget* target) const override {
    return !target->AsHero() || !target->AsHero()->IsDied();
  }

 private:
  void ApplySkillInternal(const BattleContextTarget& context, CommandList& commands) override {
    applied.push_back(context.Target());
    if (_action) _action(context, commands);
  }

  Action _action;
};

// Two against two on a small board.
struct Duel {
  TestGrid board{"r r\nb y"};
  FakeHero ann{board, "Ann"};
  FakeHero bob{board, "Bob"};
  FakeEnemy rat{board, "Rat"};
  FakeEnemy owl{board, "Owl"};
  HeroList players{&ann, &bob};
  EnemyList enemies{&rat, &owl};

  BattleContext Context(ISkillCaster* caster, IBattleContextAdditionalData data = {}) {
    return {caster, players, enemies, board.grid, std::move(data)};
  }
};

}  // namespace Brannick::Core::Battle
