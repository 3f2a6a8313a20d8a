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
  std::int64_t OpponentId = 0;  // only in the arena
};

std::optional<Tables::StaticLevelEntity> FindLevel(const World& world, Records::LevelType type,
                                                   std::uint16_t no);
// Returns the level, or refuses the request if there is no such level.
Tables::StaticLevelEntity LevelOf(const World& world, Records::LevelType type, std::uint16_t no);

// Returns the names of the colours that the level's tiles have.
std::set<std::string> ColoursOf(const World& world, const Tables::StaticLevelEntity& level);

std::uint32_t PowerOfHero(const World& world, const Account& account,
                          const Records::PlayerHeroRefT& hero);
// Returns the total power of the player's five strongest heroes, whether they are in a team or not.
std::uint32_t BestPower(const World& world, const Account& account);

// Returns both sides of a battle. They stay the same in each preview until the player begins a
// fight.
Records::BattleSetupT SetUpBattle(World& world, Account& account, const BattlePlan& plan,
                                  const Texts& texts);

// A made-up opponent in the arena. An id stands for the same opponent all day.
struct Opponent {
  std::string Name;
  std::uint64_t AvatarFile = 0;
  std::vector<Records::BattleCharacterT> Team;
  std::uint32_t Power = 0;
};
Opponent MakeOpponent(const World& world, const Account& account, std::int64_t id);

}  // namespace Brannick::Server
