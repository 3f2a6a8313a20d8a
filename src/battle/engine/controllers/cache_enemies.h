#pragma once

#include <cstdint>

#include "battle/engine/core/command.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// The enemies that the player's attacks reach in one action. The first attack through a column
// chooses whom all later ones reach, even when it died meanwhile.
class CacheEnemies final {
 public:
  struct CacheEnemy {
    IBattleEnemyHero* Hero;
    Ref<CommandList> CommandsList;  // of the last attack
  };

  void Clear() { _enemies.clear(); }
  // Those hit through a column; none when only ghosts stand there. They are valid until the next
  // call.
  List<CacheEnemy*> GetDefenders(const EnemiesWave& wave, std::int32_t positionX);
  // Lets each enemy that died do so after the last attack that reached it.
  void AddDieCommands();

 private:
  List<CacheEnemy*> FindByPositionX(std::int32_t positionX);

  List<CacheEnemy> _enemies;
};

}  // namespace Brannick::Core::Battle
