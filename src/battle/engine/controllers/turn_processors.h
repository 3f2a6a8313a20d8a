#pragma once

#include "battle/engine/core/forward.h"

// The services that a turn runs between one move of the player and the next.
namespace Brannick::Core::Battle {

class IEnemiesStatusesProcessor {
 public:
  virtual void ProcessEnemiesStatuesOnTurnBegin() = 0;
  virtual void ProcessEnemiesStatuesOnTurnEnd() = 0;

 protected:
  ~IEnemiesStatusesProcessor() = default;
};

class IPlayerHeroesStatusesProcessor {
 public:
  virtual void ProcessPlayerHeroesStatusesOnTurnBegin() = 0;
  virtual void ProcessPlayerHeroesStatusesOnTurnEnd() = 0;

 protected:
  ~IPlayerHeroesStatusesProcessor() = default;
};

class IEnemiesAbilityProcessor {
 public:
  // The enemies that were given their skill.
  virtual EnemyList TryUseEnemiesAbility() = 0;
  virtual void AddMana(EnemySpan enemiesThatUsedSkill) = 0;

 protected:
  ~IEnemiesAbilityProcessor() = default;
};

class IEnemiesAttackProcessor {
 public:
  virtual void TryEnemiesAttack(EnemySpan enemiesThatUsedSkill) = 0;

 protected:
  ~IEnemiesAttackProcessor() = default;
};

}  // namespace Brannick::Core::Battle
