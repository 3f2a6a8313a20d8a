#pragma once

#include <array>
#include <vector>

#include "server/world.h"

// Functions that several answers use.
namespace Brannick::Server {

// Adds the current versions of the game's data and pictures, so that clients notice if theirs are
// old.
void AddVersions(Call& call);
void AddWorldState(Call& call);
const Schema::HeroOfTheMonthT& HeroOfTheMonth(const Call& call);
void AddLogin(const Account& account, Answer& answer);
void AddUnreadMessages(const Account& account, Answer& answer);

// If the player's language has changed, resends the texts that the server itself has written.
void FollowLanguage(PlayerCall& call);

// Starts a new day if one is due. Answers that depend on the day call this, because clients ask for
// the new day only some time after midnight.
void StartDueDay(PlayerCall& call);

inline constexpr std::array kExpeditions{
    Records::LevelType_ExpeditionElixir, Records::LevelType_ExpeditionGem,
    Records::LevelType_ExpeditionGold, Records::LevelType_ExpeditionBattleItems,
    Records::LevelType_ExpeditionHeroShards};
// Returns the expeditions that are open today.
std::vector<Records::LevelType> OpenExpeditions(std::int64_t now);
// Returns the expeditions that are closed today, in the order in which they will open.
std::vector<Records::LevelType> ClosedExpeditions(std::int64_t now);

// Returns a hero that the player has, or refuses the request.
Records::PlayerHeroRefT& HeroOf(PlayerCall& call, std::uint64_t id);

// Takes the price, or refuses the request.
void Pay(PlayerCall& call, std::uint32_t itemId, std::int64_t amount);

}  // namespace Brannick::Server
