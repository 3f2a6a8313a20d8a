#pragma once

#include <cstdint>

#include "base/rounding.h"

namespace Ostrel::Core::Utils {

// How long the player has been playing, in seconds.
struct GameplayTimerData {
  double DurationWithPause = 0;
  double DurationWithoutPause = 0;

  // Rounded up to whole seconds.
  int64_t GetDurationWithPauseSeconds() const { return Base::Ceiling<int64_t>(DurationWithPause); }
  int64_t GetDurationWithoutPauseSeconds() const {
    return Base::Ceiling<int64_t>(DurationWithoutPause);
  }
  void Reset() { *this = {}; }
};

}  // namespace Ostrel::Core::Utils
