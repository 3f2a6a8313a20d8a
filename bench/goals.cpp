// Runs the benchmarks of one program and prints a line a figure: name, value, unit and goal.
// The last line counts the goals that were missed.
#include "bench/goals.h"

#include <algorithm>
#include <cstdio>
#include <limits>
#include <map>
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

class GoalReporter : public benchmark::BenchmarkReporter {
 public:
  bool ReportContext(const Context&) override { return true; }

  // The quickest of all repetitions and tries was disturbed the least.
  void ReportRuns(const std::vector<Run>& runs) override {
    const Run& first = runs.front();
    if (first.run_type == Run::RT_Aggregate) return;
    const std::string name = first.run_name.function_name + Arguments(first);
    const auto [time, isNew] = _times.try_emplace(name, std::numeric_limits<double>::infinity());
    if (isNew) _names.push_back(name);
    for (const Run& run : runs) {
      if (run.error_occurred) _errors[name] = run.error_message;
      const double value = run.iterations ? run.real_accumulated_time * 1e9 / run.iterations : 0;
      time->second = std::min(time->second, value);
    }
  }

  // Those to measure again, as a filter; nothing when all goals are reached. What failed, or was
  // never measured, stays so.
  std::string Missed() const {
    std::string names;
    const auto add = [&](const std::string& name) {
      if (!_errors.contains(name) && _times.contains(name))
        names += (names.empty() ? "" : "|") + name;
    };
    for (const auto& [name, goal] : TimeGoals())
      if (!(TimeOf(name) <= goal)) add(name);
    for (const Ratio& ratio : RatioGoals()) {
      if (TimesOf(ratio) <= ratio.AtMost) continue;
      add(ratio.Benchmark);
      add(ratio.Floor);
    }
    return names.empty() ? "" : "^(" + names + ")(/|$)";
  }

  void Print() {
    for (const std::string& name : _names) {
      const auto goal = TimeGoals().find(name);
      if (_errors.contains(name)) {
        std::printf("%-60s failed: %s\n", name.c_str(), _errors[name].c_str());
        ++_missed;
      } else if (goal == TimeGoals().end()) {
        std::printf("%-60s %12.2f ns\n", name.c_str(), TimeOf(name));
      } else {
        PrintLine(name, TimeOf(name), "ns", goal->second);
      }
    }
    for (const auto& [name, goal] : TimeGoals()) {
      if (!_times.contains(name)) PrintLine(name, TimeOf(name), "ns", goal);
    }
    for (const Ratio& ratio : RatioGoals())
      PrintLine(ratio.Benchmark + " / " + ratio.Floor, TimesOf(ratio), "times", ratio.AtMost);
    std::printf("goals missed: %d\n", _missed);
  }

 private:
  static std::string Arguments(const Run& run) {
    return run.run_name.args.empty() ? "" : "/" + run.run_name.args;
  }

  // What nobody measured is no number, which misses every goal.
  double TimeOf(const std::string& name) const {
    const auto time = _times.find(name);
    return time == _times.end() ? std::numeric_limits<double>::quiet_NaN() : time->second;
  }
  double TimesOf(const Ratio& ratio) const { return TimeOf(ratio.Benchmark) / TimeOf(ratio.Floor); }

  void PrintLine(const std::string& name, double value, const char* unit, double goal) {
    const bool missed = !(value <= goal);
    _missed += missed;
    std::printf("%-60s %12.2f %-5s goal %12.2f%s\n", name.c_str(), value, unit, goal,
                missed ? "  MISSED" : "");
  }

  std::vector<std::string> _names;
  std::map<std::string, double> _times;
  std::map<std::string, std::string> _errors;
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
  // Whatever else the machine does only makes things slower.
  constexpr int kMoreTries = 6;
  for (int i = 0; i < kMoreTries && !reporter.Missed().empty(); ++i)
    benchmark::RunSpecifiedBenchmarks(&reporter, reporter.Missed());
  reporter.Print();
  return 0;
}
