#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/core/threading/background_worker.h"

namespace Ostrel::Core::Threading {

// Keeps background jobs until the test runs them, on the test's thread. A job that waits continues
// at once. After it has waited more often than the test allows, it is told to end.
class HeldJobs final : public IBackgroundWorker {
 public:
  std::shared_ptr<IThreadRun> TryExecuteOnBackgroundThread(BackgroundAction action,
                                                           std::string_view name) override {
    const auto run = std::make_shared<Run>();
    _jobs.push_back({std::string(name), std::move(action), run});
    return run;
  }

  // Runs the jobs that were added since the last call, and returns their names.
  std::string RunAll(int waits = 0) {
    std::string names;
    for (const Job& job : std::exchange(_jobs, {})) {
      names += job.Name + ";";
      job.Run->WaitsLeft = waits;
      job.Action(Dispatcher, job.Run);
    }
    return names;
  }

  std::shared_ptr<DispatcherMock> Dispatcher = std::make_shared<DispatcherMock>();

 private:
  struct Run final : IThreadRun {
    void Wait(std::string_view) override { --WaitsLeft; }
    void Wait(int32_t, std::string_view) override { --WaitsLeft; }
    void Resume(std::string_view) override {}
    void Shutdown() override { WaitsLeft = -1; }
    bool IsShutdown() const override { return WaitsLeft < 0; }
    void NetworkRequestWait() override {}
    void NetworkRequestResume() override {}
    bool IsWaitingForNetwork() const override { return false; }
    std::string LastDebugInfo() const override { return ""; }
    int WaitsLeft = 0;
  };
  struct Job {
    std::string Name;
    BackgroundAction Action;
    std::shared_ptr<HeldJobs::Run> Run;
  };

  std::vector<Job> _jobs;
};

}  // namespace Ostrel::Core::Threading
