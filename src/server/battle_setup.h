#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "data/tables/player/battle_setup_generated.h"
#include "server/world.h"

namespace Brannick::Server {

struct BattlePlan {
  Records::LevelType Type = Records::LevelType_NULL;
  std::uint16_t LevelNo = 0;
  std::size_t TeamNo = 1;
  std::int64_t OpponentId = 0;  // in the arena
};

std::optional<Tables::StaticLevelEntity> FindLevel(const World& world, Records::LevelType type,
                                                   std::uint16_t no);
// One that must be there: a player who asks for another is refused.
Tables::StaticLevelEntity LevelOf(const World& world, Records::LevelType type, std::uint16_t no);

// Those of its tiles, by name.
std::set<std::string> ColoursOf(const World& world, const Tables::StaticLevelEntity& level);

std::uint32_t PowerOfHero(const World& world, const Account& account,
                          const Records::PlayerHeroRefT& hero);
// Of the player's strongest heroes, whether they are in a team or not.
std::uint32_t BestPower(const World& world, const Account& account);

// Both sides. Whoever looks at them again sees the same ones, until the player has begun a fight.
Records::BattleSetupT SetUpBattle(World& world, Account& account, const BattlePlan& plan,
                                  const Texts& texts);

// Somebody to fight in the arena: always the same one under an id.
struct Opponent {
  std::string Name;
  std::uint64_t AvatarFile = 0;
  std::vector<Records::BattleCharacterT> Team;
  std::uint32_t Power = 0;
};
Opponent MakeOpponent(const World& world, const Account& account, std::int64_t id);

}  // namespace Brannick::Server
