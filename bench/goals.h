#pragma once

#include <benchmark/benchmark.h>

#include <string>

namespace Bench {

// The goals stand beside the benchmarks that they judge. A goal is a time for one iteration, or a
// ratio between two benchmarks of the same run.
struct TimeGoal {
  TimeGoal(std::string benchmark, double nanoseconds);
};
struct RatioGoal {
  RatioGoal(std::string benchmark, std::string floor, double atMost);
};

}  // namespace Bench
