#pragma once

#include <algorithm>
#include <array>
#include <cstddef>

namespace Platform {

// Shortens one or two long frames, such as those that create a screen, so that animations that
// start in them are seen from the beginning. If most frames are long, they count in full.
class SteadyTime {
 public:
  double Take(double seconds) {
    _last[_next++ % _last.size()] = seconds;
    auto sorted = _last;
    std::ranges::sort(sorted);
    const double usual = sorted[sorted.size() / 2];
    return std::min(seconds, std::max(usual * 1.5, kShort));
  }

 private:
  static constexpr double kShort = 1.0 / 30;

  std::array<double, 5> _last{};
  size_t _next = 0;
};

}  // namespace Platform
