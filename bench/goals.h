#pragma once

#include <benchmark/benchmark.h>

#include <string>

namespace Bench {

// A goal for one benchmark: the longest time that an iteration may take, in nanoseconds. Goals are
// declared beside their benchmarks.
struct TimeGoal {
  TimeGoal(std::string benchmark, double nanoseconds);
};
// A goal that compares two benchmarks: the first may take at most `atMost` times as long as the
// second, `floor`.
struct RatioGoal {
  RatioGoal(std::string benchmark, std::string floor, double atMost);
};

}  // namespace Bench
