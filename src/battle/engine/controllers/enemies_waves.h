#pragma once

#include <cstdint>
#include <span>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class IEnemiesWave {
 public:
  // Dead ones included.
  virtual EnemySpan Heroes() const = 0;
  // The enemies that an attack through a column of the grid hits.
  virtual EnemyList GetHeroes(std::int32_t positionX) const = 0;
  virtual bool IsCleared() const = 0;
  virtual EnemyList GetAliveHeroes() const = 0;
  virtual EnemyList GetHeroesWith0AttackRate() const = 0;

 protected:
  ~IEnemiesWave() = default;
};

class IEnemiesWaves {
 public:
  virtual std::int64_t CurrentWaveNumber() const = 0;
  // The largest 32-bit number when the waves come round for ever.
  virtual std::int64_t MaxWaveNumber() const = 0;
  virtual IEnemiesWave& CurrentWave() const = 0;
  virtual IEnemiesWave* NextWave() const = 0;
  virtual std::span<IEnemiesWave* const> Waves() const = 0;
  virtual IEnemiesWave* ActivateNextWave() = 0;
  virtual bool CanActivateNextWave() const = 0;

 protected:
  ~IEnemiesWaves() = default;
};

}  // namespace Brannick::Core::Battle
