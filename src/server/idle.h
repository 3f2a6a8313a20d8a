#pragma once

#include "data/tables/player/rewards_generated.h"
#include "server/world.h"

namespace Brannick::Server {

// What has gathered in the chest at home since it was emptied. Whoever looks twice sees the same
// heroes and things, and more of them.
Records::IdleRewardsT IdleRewardsOf(const World& world, const Account& account, std::int64_t now);

// It held `idle`. The time towards the next hero and thing goes on.
void EmptyIdleChest(Account& account, const Records::IdleRewardsT& idle, std::int64_t now);

}  // namespace Brannick::Server
