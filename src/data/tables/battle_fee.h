#pragma once

#include <cstdint>

namespace Brannick::Tables {

class GameSettings;
class StaticEventEntity;
class StaticLevelEntity;

// What the player pays when a battle begins, and doesn't get back when he leaves it.
struct BattleFee {
  std::uint16_t ItemId = 0;  // none for a battle that is free
  std::uint32_t Amount = 0;
};
// The event is null for a battle of none.
BattleFee FeeOf(const StaticLevelEntity& level, const StaticEventEntity* event,
                const GameSettings& settings);

}  // namespace Brannick::Tables
