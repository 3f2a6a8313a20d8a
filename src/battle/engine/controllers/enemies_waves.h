#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <span>
#include <utility>

#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

class IEnemiesWaves {
 public:
  virtual std::int64_t CurrentWaveNumber() const = 0;
  // The largest 32-bit number if the waves repeat endlessly.
  virtual std::int64_t MaxWaveNumber() const = 0;
  virtual EnemiesWave& CurrentWave() const = 0;
  virtual EnemiesWave* NextWave() const = 0;
  virtual std::span<EnemiesWave* const> Waves() const = 0;
  virtual EnemiesWave* ActivateNextWave() = 0;
  virtual bool CanActivateNextWave() const = 0;

 protected:
  ~IEnemiesWaves() = default;
};

class EnemiesWave final {
 public:
  explicit EnemiesWave(EnemyList heroes) : _heroes(std::move(heroes)) {}

  // Includes dead enemies.
  EnemySpan Heroes() const { return _heroes; }
  // Among the living enemies that can be hit through a column, returns those with the lowest
  // HitPriority.
  EnemyList GetHeroes(std::int32_t positionX) const;
  bool IsCleared() const;
  EnemyList GetAliveHeroes() const;
  EnemyList GetHeroesWith0AttackRate() const;

 private:
  EnemyList _heroes;
};

// Each wave comes once.
class EnemiesWavesNoLoop final : public IEnemiesWaves {
 public:
  // `waves` must not be empty.
  explicit EnemiesWavesNoLoop(List<EnemiesWave*> waves) : _waves(std::move(waves)) {}

  std::int64_t CurrentWaveNumber() const override {
    return static_cast<std::int64_t>(_current) + 1;
  }
  std::int64_t MaxWaveNumber() const override { return static_cast<std::int64_t>(_waves.size()); }
  EnemiesWave& CurrentWave() const override { return *_waves[_current]; }
  EnemiesWave* NextWave() const override;
  std::span<EnemiesWave* const> Waves() const override { return _waves; }
  EnemiesWave* ActivateNextWave() override;
  bool CanActivateNextWave() const override { return _current + 1 < _waves.size(); }

 private:
  List<EnemiesWave*> _waves;
  std::size_t _current = 0;
};

// The waves repeat endlessly. Their enemies are revived each time, and the maximum health of ghosts
// is multiplied.
class EnemiesWavesLoop final : public IEnemiesWaves {
 public:
  // `waves` must not be empty.
  EnemiesWavesLoop(List<EnemiesWave*> waves, float loopHpMultiplier)
      : _waves(std::move(waves)), _loopHpMultiplier(loopHpMultiplier) {}

  std::int64_t CurrentWaveNumber() const override { return _currentWaveNumber; }
  std::int64_t MaxWaveNumber() const override { return std::numeric_limits<std::int32_t>::max(); }
  EnemiesWave& CurrentWave() const override { return *_waves[_current]; }
  // Returns null in the last wave, although the first one follows it.
  EnemiesWave* NextWave() const override;
  std::span<EnemiesWave* const> Waves() const override { return _waves; }
  EnemiesWave* ActivateNextWave() override;
  bool CanActivateNextWave() const override { return true; }

 private:
  List<EnemiesWave*> _waves;
  float _loopHpMultiplier;
  std::size_t _current = 0;
  std::int64_t _currentWaveNumber = 1;  // isn't reset when the first wave returns
};

}  // namespace Brannick::Core::Battle
