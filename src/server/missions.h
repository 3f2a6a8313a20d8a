#pragma once

#include <vector>

#include "server/world.h"

namespace Brannick::Server {

// Whether there are all whom the mission asks for among these heroes. Trainers go on none.
bool CanDoMission(const World& world, const Tables::StaticMissionEntity& mission,
                  const std::vector<const Records::PlayerHeroRefT*>& heroes);

// Adds new ones, by their chances, until there are as many as there can be.
void FillMissions(World& world, Account& account);

// Others in place of those that were neither begun nor locked.
void RenewMissions(World& world, Account& account);

void FinishMissions(Account& account, std::int64_t now);

}  // namespace Brannick::Server
