#pragma once

#include "server/world.h"

namespace Brannick::Server {

// Adds new ones, by their chances, until there are as many as there can be.
void FillMissions(World& world, Account& account);

// Others in place of those that were neither begun nor locked.
void RenewMissions(World& world, Account& account);

void FinishMissions(Account& account, std::int64_t now);

}  // namespace Brannick::Server
