#pragma once

#include <array>
#include <vector>

#include "server/world.h"

// What several answers have.
namespace Brannick::Server {

// By these clients see that they lack data or pictures.
void AddVersions(Call& call);
void AddWorldState(Call& call);
const Schema::HeroOfTheMonthT& HeroOfTheMonth(const Call& call);
void AddLogin(const Account& account, Answer& answer);
void AddUnreadMessages(const Account& account, Answer& answer);

// Whoever reads another language than before is told again what the server words itself.
void FollowLanguage(PlayerCall& call);

// For answers that depend on the day. Clients ask for all that is new only some time after
// midnight.
void StartDueDay(PlayerCall& call);

inline constexpr std::array kExpeditions{
    Records::LevelType_ExpeditionElixir, Records::LevelType_ExpeditionGem,
    Records::LevelType_ExpeditionGold, Records::LevelType_ExpeditionBattleItems,
    Records::LevelType_ExpeditionHeroShards};
// Some are open each day, others the next.
std::vector<Records::LevelType> OpenExpeditions(std::int64_t now);
// The others, the next one to open first.
std::vector<Records::LevelType> ClosedExpeditions(std::int64_t now);

// One that the player has; else the request is refused.
Records::PlayerHeroRefT& HeroOf(PlayerCall& call, std::uint64_t id);

// Takes the price, or refuses the request.
void Pay(PlayerCall& call, std::uint32_t itemId, std::int64_t amount);

}  // namespace Brannick::Server
