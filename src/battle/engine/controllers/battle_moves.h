#pragma once

#include <cstdint>
#include <span>
#include <variant>
#include <vector>

#include "base/callback.h"
#include "base/record.h"
#include "battle/combat/skills/targets_dto.h"
#include "battle/engine/core/forward.h"
#include "battle/engine/core/point2int.h"

namespace Base {
class JsonValue;
class JsonWriter;
}  // namespace Base

// The player's actions as they are saved and replayed. They only contain positions and indexes.
namespace Brannick::Core::Battle {

void WriteJson(Base::JsonWriter& writer, const Point2Int& position);
void ReadJson(const Base::JsonValue& value, Point2Int& position);

// These functions return the index of an object in its list, or -1 if the object is null or not in
// the list.
namespace ReplayHelperClass {
std::int32_t GetPlayerIndex(const IBattleHero* hero, HeroSpan playerHeroes);
std::int32_t GetEnemyIndex(const IBattleHero* hero, EnemySpan enemiesInWave);
std::int32_t GetSlotIndex(const Slot* slot, std::span<Slot* const> slots);
}  // namespace ReplayHelperClass

struct GridClick {
  Point2Int Position;
  RECORD(Position);
};

struct SkillUse {
  SkillUse() = default;
  SkillUse(const IBattleHero* playerHero, HeroSpan playerHeroes, const IBattleHero* enemyHero,
           EnemySpan enemiesInWave);

  std::int32_t PlayerIndex = -1;
  std::int32_t EnemyIndex = -1;
  RECORD(PlayerIndex, EnemyIndex);
};

struct ConsumableUse {
  enum class TargetType : std::int32_t { PlayerHero = 0, EnemyHero = 1, Slot = 2 };
  struct Target {
    TargetType Type;
    std::int32_t Index;
    RECORD(Type, Index);
  };
  struct Targets {
    std::int32_t MaxTargets = 0;
    std::vector<Target> TargetsList;
    RECORD(MaxTargets, TargetsList);
  };

  ConsumableUse() = default;
  ConsumableUse(const BattleConsumableItem* item, std::span<BattleConsumableInfo* const> infos,
                const SkillTargetsList& targets, HeroSpan playerHeroes, EnemySpan enemiesInWave,
                std::span<Slot* const> slots);

  std::int32_t ConsumableIndex = -1;
  std::vector<std::vector<Targets>> TargetsList;
  RECORD(ConsumableIndex, TargetsList);
};

struct ReviveAll {
  float PercentOfHealth = 0;
  RECORD(PercentOfHealth);
};

using IBattleMove = std::variant<GridClick, SkillUse, ConsumableUse, ReviveAll>;

struct BattleMovesDTO {
  std::vector<IBattleMove> Moves;
  RECORD(Moves);
};

class BattleMovesRecorder final {
 public:
  const Battle::BattleMovesDTO& BattleMovesDTO() const { return _battleMovesDTO; }
  void AddMove(IBattleMove move);
  // Adds a listener that is called after every move.
  void OnMoveAction(Base::Callback<void()> listener);

 private:
  Battle::BattleMovesDTO _battleMovesDTO;
  std::vector<Base::Callback<void()>> _onAddMove;
};

}  // namespace Brannick::Core::Battle
