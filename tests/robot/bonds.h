#pragma once

#include <cstddef>

namespace Robot {

// What binds the parts of a running game to each other. Whoever forgets to let go has more of it
// each time.
struct Bonds {
  static Bonds Count();

  size_t Routines = 0;
  // Handles to what the scenes hold, and all that events would call there.
  size_t Subscriptions = 0;
};

}  // namespace Robot
