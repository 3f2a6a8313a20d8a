#pragma once

#include <cstdint>

#include "server/world.h"

namespace Brannick::Server {

// The machine's clock may have been ahead while somebody played. Whatever was noted then for a time
// that can't be due so late comes at its latest possible time; else it stands still until then. But
// it may as well be the present clock that is wrong, so nothing is lost that was earned or paid
// for.
void BringBackTimes(const World& world, Account& account, std::int64_t now);

}  // namespace Brannick::Server
