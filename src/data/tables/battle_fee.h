#pragma once

#include <cstdint>

namespace Brannick::Tables {

class GameSettings;
class StaticEventEntity;
class StaticLevelEntity;

// What the player pays when a battle begins, and doesn't get back when he leaves it.
struct BattleFee {
  std::uint16_t ItemId = 0;  // 0 if the battle is free
  std::uint32_t Amount = 0;
};
// `event` is null if the battle belongs to no event.
BattleFee FeeOf(const StaticLevelEntity& level, const StaticEventEntity* event,
                const GameSettings& settings);

}  // namespace Brannick::Tables
