#pragma once

#include <cstdint>
#include <random>

namespace Platform {

// The random source for everything except the rules of battles, which must be repeatable. The same
// seed gives the same numbers on every machine.
class Random {
 public:
  Random() : Random(std::random_device()()) {}
  explicit Random(uint64_t seed) : _source(seed) {}

  void Seed(uint64_t seed) { _source.seed(seed); }

  // Returns a number from `from` to `to` - 1, or `from` if there is none.
  int32_t Range(int32_t from, int32_t to);
  // Returns a number from `from` to `to`.
  float Range(float from, float to);
  // Returns a number from 0 up to, but not including, 1.
  double Value();

 private:
  std::mt19937_64 _source;
};

}  // namespace Platform
