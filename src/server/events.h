#pragma once

#include <cstdint>

#include "data/tables/player/battle_setup_generated.h"
#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Adds the player to all events that are open at their campaign level. Ends events that are over,
// and gives the award for the player's rank. An event in which the player is still fighting ends
// after that fight.
void JoinEvents(const World& world, Account& account, std::int64_t now);

// Whether the player is in an event for new players. Until it ends, they see no other event.
bool HasNewbieEvent(const World& world, const Account& account, std::int64_t now);

// Refuses heroes that the event doesn't admit.
void CheckEventTeam(PlayerCall& call, std::uint64_t eventId, const Records::BattleSetupT& setup);

// Takes the event's own energy for a battle. Refuses the request if the event is over.
void TakeEventEnergy(PlayerCall& call, const Schema::BattleT& battle,
                     const Tables::StaticLevelEntity& level);
// Whether the event is open now and the player takes part in it.
bool IsEventOpen(PlayerCall& call, std::uint64_t eventId);
// Whether the battle's event was open when the battle began.
bool WasEventOpen(PlayerCall& call, const Schema::BattleT& battle);
// Adds a point for each summoned hero to the player's score in events about this kind of summon.
void ScoreSummons(PlayerCall& call, std::uint32_t summonId, std::uint32_t heroes);
// Called before each request.
void RefillEventEnergies(PlayerCall& call);
// Called after each request. `before` is the account as it was before the request. Events with the
// goal to collect heroes count those that are new since then.
void UpdateEvents(PlayerCall& call, const Account& before);

// Gives the points and rewards for a victory in an event.
void EndEventBattle(PlayerCall& call, const Schema::BattleT& battle,
                    const Tables::StaticLevelEntity& level, Rewards& rewards);

// Returns the player's record of the battle's level. Adds it if there is none.
Records::PlayerLevelRefT& RecordOfLevel(Account& account, const Schema::BattleT& battle);

}  // namespace Brannick::Server
