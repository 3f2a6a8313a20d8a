// Runs the benchmarks of one program. Prints a line for each result, with name, value, unit and
// goal. The last line counts the goals that were missed.
#include "bench/goals.h"

#include <algorithm>
#include <cstdio>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace {

struct Ratio {
  std::string Benchmark;
  std::string Floor;
  double AtMost;
};

std::map<std::string, double>& TimeGoals() {
  static std::map<std::string, double> goals;
  return goals;
}

std::vector<Ratio>& RatioGoals() {
  static std::vector<Ratio> goals;
  return goals;
}

// Returns why a benchmark failed, or null if it didn't. The names of the fields differ between
// versions of the library.
std::optional<std::string> FailureOf(const auto& run) {
  if constexpr (requires { run.error_occurred; }) {
    if (run.error_occurred) return run.error_message;
  } else {
    if (run.skipped) return run.skip_message;
  }
  return {};
}

class GoalReporter : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }

  // Called with all repetitions of a benchmark. The quickest one counts, since it was disturbed the
  // least.
  void ReportRuns(const std::vector<Run>& runs) override {
    const Run& first = runs.front();
    if (first.run_type == Run::RT_Aggregate) return;
    const std::string name = first.run_name.function_name + Arguments(first);
    double quickest = std::numeric_limits<double>::infinity();
    for (const Run& run : runs) {
      if (const auto failure = FailureOf(run)) {
        std::printf("%-60s failed: %s\n", name.c_str(), failure->c_str());
        ++_missed;
        _times[name] = std::numeric_limits<double>::infinity();
        return;
      }
      const double value = run.iterations ? run.real_accumulated_time * 1e9 / run.iterations : 0;
      quickest = std::min(quickest, value);
    }
    _times[name] = quickest;
    Print(name, quickest);
  }

  void Finish() {
    for (const auto& [name, goal] : TimeGoals()) {
      if (!_times.contains(name)) PrintLine(name, TimeOf(name), "ns", goal);
    }
    for (const Ratio& ratio : RatioGoals()) {
      const double times = TimeOf(ratio.Benchmark) / TimeOf(ratio.Floor);
      PrintLine(ratio.Benchmark + " / " + ratio.Floor, times, "times", ratio.AtMost);
    }
    std::printf("goals missed: %d\n", _missed);
  }

 private:
  static std::string Arguments(const Run& run) {
    return run.run_name.args.empty() ? "" : "/" + run.run_name.args;
  }

  // Returns NaN for a benchmark that wasn't measured, which misses every goal.
  double TimeOf(const std::string& name) const {
    const auto time = _times.find(name);
    return time == _times.end() ? std::numeric_limits<double>::quiet_NaN() : time->second;
  }

  void Print(const std::string& name, double nanoseconds) {
    const auto goal = TimeGoals().find(name);
    if (goal == TimeGoals().end()) {
      std::printf("%-60s %12.2f ns\n", name.c_str(), nanoseconds);
    } else {
      PrintLine(name, nanoseconds, "ns", goal->second);
    }
    std::fflush(stdout);
  }

  void PrintLine(const std::string& name, double value, const char* unit, double goal) {
    const bool missed = !(value <= goal);
    _missed += missed;
    std::printf("%-60s %12.2f %-5s goal %12.2f%s\n", name.c_str(), value, unit, goal,
                missed ? "  MISSED" : "");
  }

  std::map<std::string, double> _times;
  int _missed = 0;
};

}  // namespace

Bench::TimeGoal::TimeGoal(std::string benchmark, double nanoseconds) {
  TimeGoals()[std::move(benchmark)] = nanoseconds;
}

Bench::RatioGoal::RatioGoal(std::string benchmark, std::string floor, double atMost) {
  RatioGoals().push_back({std::move(benchmark), std::move(floor), atMost});
}

int main(int argc, char** argv) {
  benchmark::Initialize(&argc, argv);
  if (benchmark::ReportUnrecognizedArguments(argc, argv)) return 2;
  GoalReporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  reporter.Finish();
  return 0;
}
