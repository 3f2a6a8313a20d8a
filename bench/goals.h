#pragma once

#include <benchmark/benchmark.h>

#include <string>

namespace Bench {

// Goals are declared beside their benchmarks. A goal is the longest time for one iteration, or the
// largest ratio between two benchmarks of the same run.
struct TimeGoal {
  TimeGoal(std::string benchmark, double nanoseconds);
};
struct RatioGoal {
  RatioGoal(std::string benchmark, std::string floor, double atMost);
};

}  // namespace Bench
