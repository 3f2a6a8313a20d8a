#pragma once

#include <cstdint>

#include "battle/engine/core/command.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The enemies that the player's attacks hit in one action. The first attack through a column
// chooses the enemy for all later ones, even if that enemy has died since then.
class CacheEnemies final {
 public:
  struct CacheEnemy {
    IBattleEnemyHero* Hero;
    Ref<CommandList> CommandsList;  // what the last attack caused
  };

  void Clear() { _enemies.clear(); }
  // Returns the enemies that are hit through a column. Enemies with IsGhost are never hit. The
  // pointers are valid until the next call.
  List<CacheEnemy*> GetDefenders(const EnemiesWave& wave, std::int32_t positionX);
  // Records the death of each enemy that has died, at the end of the last attack on that enemy.
  void AddDieCommands();

 private:
  List<CacheEnemy*> FindByPositionX(std::int32_t positionX);

  List<CacheEnemy> _enemies;
};

}  // namespace Brannick::Core::Battle
