#pragma once

#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Chooses the heroes or slots that a skill effect may act on. GetTargets first finds out which side
// the caster is on.
class SkillTargetsBase : public Shared {
 public:
  TargetsDTO GetTargets(ISkillCaster* caster, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                        BattleGrid& grid, const List<ISkillTarget*>& previousTargets);

 protected:
  // Allies and enemies are those of the caster, dead heroes included.
  struct Candidates {
    ISkillCaster* Caster;
    HeroSpan Allies;
    HeroSpan Enemies;
    BattleGrid& Grid;
    const List<ISkillTarget*>& PreviousTargets;
  };
  virtual TargetsDTO GetTargetsInternal(const Candidates& candidates) = 0;
  static HeroList GetOnlyAliveHeroes(HeroSpan heroes);
};

class Caster final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

// This class and the next two also choose dead heroes.
class AllAllies final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

class AllEnemies final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

class AllHeroes final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

// Chooses among living allies.
class RandomAlly final : public SkillTargetsBase {
 public:
  explicit RandomAlly(IRandom& random) : _random(random) {}

 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;

  IRandom& _random;
};

// Chooses among living enemies.
class RandomEnemy final : public SkillTargetsBase {
 public:
  explicit RandomEnemy(IRandom& random) : _random(random) {}

 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;

  IRandom& _random;
};

// The enemy that the player marked if it is alive, otherwise a random living one.
class MarkedEnemy final : public SkillTargetsBase {
 public:
  MarkedEnemy(IRandom& random, MarkedTarget& markedTarget)
      : _random(random), _markedTarget(markedTarget) {}

 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;

  IRandom& _random;
  MarkedTarget& _markedTarget;
};

// The heroes next to the targets of the previous effect.
class Nearby final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

// Always the same hero, while it lives.
class GivenTarget final : public SkillTargetsBase {
 public:
  explicit GivenTarget(ISkillTarget& target) : _target(target) {}

 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;

  ISkillTarget& _target;
};

class UsePreviousTargets final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

class RandomGridSlot final : public SkillTargetsBase {
 public:
  explicit RandomGridSlot(IRandom& random) : _random(random) {}

 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;

  IRandom& _random;
};

// This class and the next two return all candidates, and the player picks one.
class ConsumablePickOneAlly final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

class ConsumablePickOneEnemy final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

class ConsumablePickOneGridSlot final : public SkillTargetsBase {
 private:
  TargetsDTO GetTargetsInternal(const Candidates& candidates) override;
};

// The enemy that the player marked as preferred target.
class MarkedTarget final {
 public:
  void SetTarget(IBattleHero* hero) { _target = hero; }
  IBattleHero* GetTarget() const { return _target; }

 private:
  IBattleHero* _target = nullptr;
};

}  // namespace Brannick::Core::Battle
