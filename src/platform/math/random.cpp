#include "platform/math/random.h"

#include <algorithm>

namespace Platform {

int32_t Random::Range(int32_t from, int32_t to) {
  if (from >= to) return from;
  const uint64_t count = static_cast<uint64_t>(int64_t{to} - from);
  // The highest random numbers would make the first results more likely, so they are replaced by
  // new ones.
  const uint64_t end = UINT64_MAX - UINT64_MAX % count;
  uint64_t drawn = _source();
  while (drawn >= end)
    drawn = _source();
  return static_cast<int32_t>(from + static_cast<int64_t>(drawn % count));
}

float Random::Range(float from, float to) {
  const float value = static_cast<float>(from + (double{to} - from) * Value());
  return std::clamp(value, std::min(from, to), std::max(from, to));
}

double Random::Value() {
  return static_cast<double>(_source() >> 11) * 0x1p-53;
}

}  // namespace Platform
