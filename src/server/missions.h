#pragma once

#include <vector>

#include "server/world.h"

namespace Brannick::Server {

// Whether there are all whom the mission asks for among these heroes. Trainers go on none.
bool CanDoMission(const World& world, const Tables::StaticMissionEntity& mission,
                  const std::vector<const Records::PlayerHeroRefT*>& heroes);

// Those of a new player's first day, with what he is doing already.
void FillMissions(World& world, Account& account);

// Those of a new day, by their chances. Only what the player has locked stays in place of one: who
// sends his heroes out in the evening has as much to do the next day as everybody.
void OfferMissions(World& world, Account& account);

// One in place of each that was neither begun nor locked.
void ReplaceMissions(World& world, Account& account);

void FinishMissions(Account& account, std::int64_t now);

}  // namespace Brannick::Server
