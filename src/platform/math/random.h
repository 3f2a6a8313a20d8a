#pragma once

#include <cstdint>
#include <random>

namespace Platform {

// The general random source, for all that needs no repeatable battle. The same seed gives the same
// numbers on every machine.
class Random {
 public:
  Random() : Random(std::random_device()()) {}
  explicit Random(uint64_t seed) : _source(seed) {}

  void Seed(uint64_t seed) { _source.seed(seed); }

  // From `from` up to, but without, `to`; `from` when there is nothing between them.
  int32_t Range(int32_t from, int32_t to);
  // From `from` to `to`.
  float Range(float from, float to);
  // From 0 up to, but without, 1.
  double Value();

 private:
  std::mt19937_64 _source;
};

}  // namespace Platform
