#pragma once

#include <cstdint>

#include "server/rewards.h"
#include "server/world.h"

namespace Brannick::Server {

// Lets the player take part in all events that are open at their campaign level.
void JoinEvents(const World& world, Account& account, std::int64_t now);

// The battles of an event cost its own energy.
void TakeEventEnergy(PlayerCall& call, const Schema::BattleT& battle,
                     const Tables::StaticLevelEntity& level);
// What a won battle brings for its event.
void EndEventBattle(PlayerCall& call, const Schema::BattleT& battle, Rewards& rewards);

// What the player has done on a level.
Records::PlayerLevelRefT& RecordOfLevel(Account& account, const Schema::BattleT& battle);

}  // namespace Brannick::Server
