/*
 * Answers random draws from a prepared list and logs the requested ranges, with all three public
 * methods going through `Next`.
 */
#include "tests/support/battle/scripted_random.h"

#include <stdexcept>
#include <string>

namespace Brannick::Core::Battle {

double ScriptedRandom::Next(double min, double max, bool withMax) {
  // Logged before the check, so a draw that throws is listed too.
  _draws.emplace_back(min, max);
  if (_next == _answers.size()) return min;
  const double answer = _answers[_next++];
  // The upper end is refused for integers unless the range is a single value: (0, 3) rejects 3,
  // but (3, 3) accepts it.
  if (answer < min || answer > max || (answer == max && !withMax && min < max)) {
    throw std::logic_error("the scripted answer " + std::to_string(answer) + " is not between " +
                           std::to_string(min) + " and " + std::to_string(max));
  }
  return answer;
}

float ScriptedRandom::RangeFloat(float min, float max) {
  return static_cast<float>(Next(min, max, true));
}

double ScriptedRandom::RangeDouble(double min, double max) {
  return Next(min, max, true);
}

std::int32_t ScriptedRandom::RangeInt(std::int32_t min, std::int32_t max) {
  return static_cast<std::int32_t>(Next(min, max, false));
}

}  // namespace Brannick::Core::Battle
