#pragma once

#include <cstdint>

#include "server/world.h"

namespace Brannick::Server {

// Corrects times that were stored while the machine's clock was ahead. A time that is too far in
// the future becomes the latest possible one, because nothing would happen until then. But the
// clock may also be wrong now, so nothing is lost that the player has earned or paid for.
void LimitStoredTimes(const World& world, Account& account, std::int64_t now);

}  // namespace Brannick::Server
