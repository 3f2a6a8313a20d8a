#pragma once

#include <cstdint>
#include <utility>

#include "battle/combat/skills/battle_context.h"
#include "battle/combat/skills/conditions.h"
#include "battle/combat/skills/skill_behaviour.h"
#include "battle/combat/skills/skill_interface.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// One effect of a skill: its targets, what it does to them, and whether it can miss.
class SkillEffect final : public Shared {
 public:
  SkillEffect(Ref<SkillTargetsBase> targets, Ref<ISkillBehaviour> skillBehaviour,
              bool isOffensiveSkill)
      : _targets(std::move(targets)),
        _skillBehaviour(std::move(skillBehaviour)),
        _isOffensiveSkill(isOffensiveSkill) {}

  SkillTargetsBase& Targets() const { return *_targets; }
  ISkillBehaviour* SkillBehaviour() const { return _skillBehaviour.get(); }
  bool IsOffensiveSkill() const { return _isOffensiveSkill; }

 private:
  Ref<SkillTargetsBase> _targets;
  Ref<ISkillBehaviour> _skillBehaviour;
  bool _isOffensiveSkill;
};
using ISkillEffect = SkillEffect;

// Remembers which targets a skill misses. This is decided at random when the skill is used, once
// for each target.
class OffensiveMisses {
 public:
  void Add(const ISkillTarget* target, bool isMissed) { _rolls.push_back({target, isMissed}); }
  bool IsRolled(const ISkillTarget* target) const { return Find(target); }
  bool IsMissed(const ISkillTarget* target) const {
    const Roll* const roll = Find(target);
    return roll && roll->isMissed;
  }

 private:
  struct Roll {
    const ISkillTarget* target;
    bool isMissed;
  };
  const Roll* Find(const ISkillTarget* target) const {
    for (const Roll& roll : _rolls) {
      if (roll.target == target) return &roll;
    }
    return nullptr;
  }

  List<Roll> _rolls;
};

// Effects that run under the same conditions.
class EffectsChain final : public Shared {
 public:
  EffectsChain(Ref<Battle::Conditions> conditions, List<Ref<SkillEffect>> effects);

  const Ref<Battle::Conditions>& Conditions() const { return _conditions; }
  List<TargetsDTO> GetTargets(ISkillCaster* caster, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                              BattleGrid& grid, const TargetsDTO& previousTargets);
  bool Apply(const BattleContext& context, List<TargetsDTO>& targets,
             List<CommandUseSkill::SkillData>& skillsData, const OffensiveMisses& misses);

 private:
  Ref<Battle::Conditions> _conditions;
  List<Ref<SkillEffect>> _effects;
};

class Skill final : public ISkill {
 public:
  Skill(GridController& gridController, List<Ref<EffectsChain>> effectsChains);

  SkillTargetsList GetTargets(ISkillCaster* caster, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                              BattleGrid& grid) override;
  bool ApplySkill(const BattleContext& context, SkillTargetsList& cachedTargets, bool isSilent,
                  CommandList* chainedCommands) override;

 private:
  void SettleGrid();

  GridController& _gridController;
  CommandsGatherer& _commandsGatherer;
  List<Ref<EffectsChain>> _effectsChains;
};

}  // namespace Brannick::Core::Battle
