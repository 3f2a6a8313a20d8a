#pragma once

#include <cstdint>

#include "server/world.h"

namespace Brannick::Server {

// Corrects times that were stored while the machine's clock was ahead. A time that is too far in
// the future becomes the latest possible one. Otherwise, the player would wait too long, for
// example for new quests. What he has earned or paid for is kept, because the clock may also be
// wrong now.
void LimitStoredTimes(const World& world, Account& account, std::int64_t now);

}  // namespace Brannick::Server
