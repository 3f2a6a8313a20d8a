#pragma once

#include <cstdint>

#include "data/tables/player/battle_setup_generated.h"
#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Lets the player take part in all events that are open at their campaign level. Those that are
// over end, with an award for the player's place, but not before a fight that began in time.
void JoinEvents(const World& world, Account& account, std::int64_t now);

// Players begin with an event of their own, and see no other as long as it takes.
bool HasNewbieEvent(const World& world, const Account& account, std::int64_t now);

// Refuses heroes that the event doesn't admit.
void CheckEventTeam(PlayerCall& call, std::uint64_t eventId, const Records::BattleSetupT& setup);

// The battles of an event cost its own energy. Refuses when the event is over.
void TakeEventEnergy(PlayerCall& call, const Schema::BattleT& battle,
                     const Tables::StaticLevelEntity& level);
// Open now, and the player takes part.
bool IsEventOpen(PlayerCall& call, std::uint64_t eventId);
// The same when the battle began.
bool WasEventOpen(PlayerCall& call, const Schema::BattleT& battle);
// Each hero is a point for the event of that summon.
void ScoreSummons(PlayerCall& call, std::uint32_t summonId, std::uint32_t heroes);
// Before each request.
void RefillEventEnergies(PlayerCall& call);
// After each request: events that ask for heroes count those who have come since `before`.
void UpdateEvents(PlayerCall& call, const Account& before);

// What a won battle of an event brings.
void EndEventBattle(PlayerCall& call, const Schema::BattleT& battle,
                    const Tables::StaticLevelEntity& level, Rewards& rewards);

// What the player has done on a level.
Records::PlayerLevelRefT& RecordOfLevel(Account& account, const Schema::BattleT& battle);

}  // namespace Brannick::Server
