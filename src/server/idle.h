#pragma once

#include "data/tables/player/rewards_generated.h"
#include "server/world.h"

namespace Brannick::Server {

// Returns what the chest on the main screen has gathered since it was last emptied. Later calls
// return the same heroes and extra items, and more of them.
Records::IdleRewardsT IdleRewardsOf(const World& world, const Account& account, std::int64_t now);

// Empties the chest, which held `idle`. Keeps the time that has passed towards the next hero and
// the next extra item.
void EmptyIdleChest(Account& account, const Records::IdleRewardsT& idle, std::int64_t now);

}  // namespace Brannick::Server
