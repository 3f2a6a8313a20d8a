/*
 * Draws pseudo-random numbers from one generator that all Random objects share. Constructing a
 * Random reseeds that generator, which also changes what existing objects draw next. The float and
 * double ranges are scaled to integers and go through RangeInt, which calls Next. The same seed
 * gives the same results only if the calls come in the same order.
 */
#include "battle/engine/core/random.h"

#include <chrono>
#include <limits>
#include <stdexcept>

#include "base/arithmetic.h"
#include "base/rounding.h"

namespace Brannick::Core::Battle {

namespace {

constexpr std::int32_t kBig = std::numeric_limits<std::int32_t>::max();

// Wraps a negative difference back into range: 3 - 5 gives -2, which becomes 2147483645.
std::int32_t Difference(std::int32_t a, std::int32_t b) {
  const std::int32_t difference = Base::WrappingSubtract(a, b);
  return difference < 0 ? difference + kBig : difference;
}

std::int32_t TickCount() {
  const auto now = std::chrono::steady_clock::now().time_since_epoch();
  return static_cast<std::int32_t>(
      std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}

}  // namespace

Random::Generator::Generator(std::int32_t seed) {
  // The smallest int32 has no positive counterpart, so it is replaced before negation. Seeds 5 and
  // -5 give the same sequence.
  const std::int32_t subtraction =
      seed == std::numeric_limits<std::int32_t>::min() ? kBig : (seed < 0 ? -seed : seed);
  std::int32_t mj = 161803398 - subtraction;
  std::int32_t mk = 1;
  _table[55] = mj;
  for (std::size_t i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each entry from 1 to 54
    // once. Entry 0 stays unused.
    std::int32_t& entry = _table[21 * i % 55];
    entry = mk;
    mk = Difference(mj, mk);
    mj = entry;
  }
  for (int round = 0; round < 4; ++round) {
    // Works in place, so the order matters: from i = 25 the partner index wraps to 1 and reads
    // entries already changed in this round.
    for (std::size_t i = 1; i < 56; ++i)
      _table[i] = Difference(_table[i], _table[1 + (i + 30) % 55]);
  }
}

std::int32_t Random::Generator::Next() {
  if (++_next == 56) _next = 1;
  if (++_nextp == 56) _nextp = 1;
  std::int32_t& entry = _table[static_cast<std::size_t>(_next)];
  std::int32_t result = Base::WrappingSubtract(entry, _table[static_cast<std::size_t>(_nextp)]);
  // Together with the next line, this keeps results from 0 to kBig - 1, so that the fraction in
  // RangeInt stays below 1.
  if (result == kBig) --result;
  if (result < 0) result += kBig;
  return entry = result;
}

Random::Generator& Random::Current() {
  static Generator generator(TickCount());
  return generator;
}

Random::Random() : Random(TickCount()) {}

Random::Random(std::int32_t seed) : _seed(seed) {
  Current() = Generator(seed);
}

// `max` is excluded: for 0 to 3, a fraction of 0.5 gives 1. If min equals max, the result is min,
// but a draw is still used up.
std::int32_t Random::RangeInt(std::int32_t min, std::int32_t max) {
  if (min > max) throw std::invalid_argument("Random range: min is above max");
  Generator& generator = Current();
  // In 64 bits, because the distance between two int32 values can exceed int32.
  const std::int64_t range = std::int64_t{max} - min;
  if (range <= kBig) {
    const double fraction = generator.Next() * (1.0 / kBig);
    return min + static_cast<std::int32_t>(fraction * static_cast<double>(range));
  }
  // One draw can't cover this range, so a second draw decides the sign of the first.
  double draw = generator.Next();
  if (generator.Next() % 2 == 0) draw = -draw;
  // The signed draw is shifted to run from 0 to 2 * kBig - 2, then divided by one more than that
  // maximum.
  const double fraction = (draw + (kBig - 1)) / (2.0 * kBig - 1.0);
  const auto offset = static_cast<std::int64_t>(fraction * static_cast<double>(range));
  return static_cast<std::int32_t>(min + offset);
}

float Random::RangeFloat(float min, float max) {
  const auto low = Base::TowardZero<std::int32_t>(min * static_cast<float>(FLOAT_SHIFT));
  // RangeInt excludes its upper bound, so 1 is added below to let the scaled max be drawn. Results
  // are multiples of 1 / FLOAT_SHIFT.
  const auto high = Base::TowardZero<std::int32_t>(max * static_cast<float>(FLOAT_SHIFT));
  return static_cast<float>(RangeInt(low, Base::SaturatingAdd(high, 1))) /
         static_cast<float>(FLOAT_SHIFT);
}

double Random::RangeDouble(double min, double max) {
  const auto low = Base::TowardZero<std::int32_t>(min * DOUBLE_SHIFT);
  const auto high = Base::TowardZero<std::int32_t>(max * DOUBLE_SHIFT);
  return static_cast<double>(RangeInt(low, Base::SaturatingAdd(high, 1))) / DOUBLE_SHIFT;
}

}  // namespace Brannick::Core::Battle
