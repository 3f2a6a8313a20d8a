#pragma once

#include <algorithm>

namespace Platform {

// A single long frame, such as one that makes a screen, counts for less than it took, so that what
// begins to move in it is seen from its beginning. Where most frames are long, they count in full.
class SteadyTime {
 public:
  double Take(double seconds) {
    const double counted = std::min(seconds, std::max(_usual * 1.5, kShort));
    _usual += (seconds - _usual) / 4;
    return counted;
  }

 private:
  static constexpr double kShort = 1.0 / 30;

  double _usual = 0;
};

}  // namespace Platform
