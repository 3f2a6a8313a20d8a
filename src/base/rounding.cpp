#include "base/rounding.h"

namespace Base {

double HalfToEvenDecimals(double value, int decimals) {
  // From here on a double has no fraction left to round.
  constexpr double kWhole = 1e16;
  const double scale = std::pow(10.0, decimals);
  if (!(std::abs(value) < kWhole) || !std::isfinite(value * scale)) return value;
  return std::nearbyint(value * scale) / scale;
}

}  // namespace Base
