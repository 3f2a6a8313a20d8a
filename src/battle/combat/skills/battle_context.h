#pragma once

#include <cstdint>
#include <utility>
#include <variant>

#include "battle/combat/heroes/status.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A BattleContext can contain data about one event: this struct or one of the next two.
struct HealthData {
  Battle::ChangeHealthType ChangeHealthType;
  std::int64_t Value;  // negative for damage
};
struct ManaData {
  double Value;
};
struct StatusData {
  Ref<IStatus> Status;  // about to be applied
};
using IBattleContextAdditionalData = std::variant<std::monostate, HealthData, ManaData, StatusData>;

// The situation in which a skill or trigger runs. It is created for a single use, and doesn't own
// its lists of heroes.
class BattleContext {
 public:
  BattleContext(ISkillCaster* caster, HeroSpan playerHeroes, EnemySpan enemyHeroes,
                BattleGrid& grid, IBattleContextAdditionalData additionalData = {})
      : _caster(caster),
        _playerHeroes(playerHeroes),
        _enemyHeroes(enemyHeroes),
        _grid(&grid),
        _additionalData(std::move(additionalData)) {}
  BattleContext(const BattleContext& context, IBattleContextAdditionalData additionalData)
      : BattleContext(context._caster, context._playerHeroes, context._enemyHeroes, *context._grid,
                      std::move(additionalData)) {}
  // Uses the whole team of the player, the current wave and the grid of a battle.
  BattleContext(const IGameConfig& gameConfig, ISkillCaster* caster,
                IBattleContextAdditionalData additionalData = {});

  ISkillCaster* Caster() const { return _caster; }  // null if there is no caster
  HeroSpan PlayerHeroes() const { return _playerHeroes; }
  EnemySpan EnemyHeroes() const { return _enemyHeroes; }
  BattleGrid& Grid() const { return *_grid; }
  const IBattleContextAdditionalData& AdditionalData() const { return _additionalData; }
  // Returns the additional data if it is of type `Data`, else null.
  template <typename Data>
  const Data* Get() const {
    return std::get_if<Data>(&_additionalData);
  }

 private:
  ISkillCaster* _caster;
  HeroSpan _playerHeroes;
  EnemySpan _enemyHeroes;
  BattleGrid* _grid;
  IBattleContextAdditionalData _additionalData;
};

// A context with a single target.
class BattleContextTarget : public BattleContext {
 public:
  BattleContextTarget(const BattleContext& context, ISkillTarget* target)
      : BattleContext(context), _target(target) {}

  ISkillTarget* Target() const { return _target; }

 private:
  ISkillTarget* _target;
};

}  // namespace Brannick::Core::Battle
