/*
 * Measures writing a small record as JSON and reading it back, with goals in nanoseconds. The
 * record mixes numbers, text, a list and an empty optional, so one round touches many kinds of
 * value.
 */
#include "base/json.h"

#include <benchmark/benchmark.h>

#include "bench/goals.h"

namespace {

struct Reward {
  std::int64_t Id = 1234567890123;
  std::string Name = "Sir Galahad";
  int Level = 42;
  double Share = 0.25;
  bool IsOpen = true;
  std::string Kind = "Red";
  std::uint16_t Amount = 77;
  // The line break must be escaped in JSON, so both directions have to handle an escape.
  std::string Note = "a\nb";
  std::vector<int> Heroes = {1, 2, 3};
  std::optional<int> Last;
  RECORD(Id, Name, Level, Share, IsOpen, Kind, Amount, Note, Heroes, Last);
};

const Bench::TimeGoal writeGoal("WriteJson", 1000);
void WriteJson(benchmark::State& state) {
  const Reward reward;
  for (auto _ : state)
    benchmark::DoNotOptimize(Base::ToJson(reward));
}
BENCHMARK(WriteJson);

const Bench::TimeGoal readGoal("ReadJson", 1500);
void ReadJson(benchmark::State& state) {
  // Written once before the loop, so only the reading is timed.
  const std::string text = Base::ToJson(Reward());
  for (auto _ : state)
    benchmark::DoNotOptimize(Base::FromJson<Reward>(text));
}
BENCHMARK(ReadJson);

}  // namespace
