#pragma once

#include <vector>

#include "server/world.h"

namespace Brannick::Server {

// Whether these heroes meet the mission's requirements. Doesn't count trainers, a kind of hero that
// can't go on missions.
bool CanDoMission(const World& world, const Tables::StaticMissionEntity& mission,
                  const std::vector<const Records::PlayerHeroRefT*>& heroes);

// Adds the missions of a new player's first day. Missions that he already has count towards their
// number.
void FillMissions(World& world, Account& account);

// Replaces the missions on offer with those of a new day. Locked missions stay and count towards
// the number per day, but missions that have been started don't. So players who send out their
// heroes in the evening have as much to do the next day as others.
void OfferMissions(World& world, Account& account);

// Replaces each mission that is neither started nor locked.
void ReplaceMissions(World& world, Account& account);

void FinishMissions(Account& account, std::int64_t now);

}  // namespace Brannick::Server
