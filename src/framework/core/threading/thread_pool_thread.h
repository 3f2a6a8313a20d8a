#pragma once

#include <condition_variable>
#include <functional>
#include <memory>
#include <mutex>
#include <stop_token>
#include <string>
#include <string_view>

#include "framework/core/kernel/clocks.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/thread_info.h"
#include "framework/core/threading/thread_run.h"

namespace Ostrel::Core::Threading {

// A system thread that runs one job after another and sleeps in between. It owns itself: it lives
// until its last job has returned, even if the pool is gone.
class ThreadPoolThread final : public IThreadPoolThreadInfo,
                               public IThreadStatusNotifier,
                               public std::enable_shared_from_this<ThreadPoolThread> {
 public:
  using Job = std::function<void(const std::shared_ptr<ThreadRun>&)>;

  ThreadPoolThread(int32_t threadNumber, std::shared_ptr<IOstrelLogger> logger,
                   std::shared_ptr<ITimestampGenerator> timestampGenerator);

  // Returns null if the thread has ended. Otherwise, the job is certain to run.
  std::shared_ptr<IThreadRun> TryStart(std::string_view name, Job job);
  void MarkFinished();

  // Cancels the current job, and ends the thread after it.
  void Shutdown();
  bool IsCancelled() const { return _cancellation.stop_requested(); }

  int32_t ThreadNumber() const override { return _threadNumber; }
  std::string CurrentActionName() const override;
  bool IsShutdown() const override { return State() != ThreadState::Running; }
  std::string ThreadName() const override;
  ThreadState State() const override;
  ThreadStatus Status() const override;
  double RunningTimeMilliseconds() const override;
  std::string LastDebugInfo() const override;
  bool IsWaitingForNetwork() const override;
  void SetState(ThreadStatus threadStatus) override;

 private:
  void ThreadMethod();
  Job TakeJob();
  std::shared_ptr<ThreadRun> Run() const;

  const int32_t _threadNumber;
  const std::shared_ptr<IOstrelLogger> _logger;
  const std::shared_ptr<ITimestampGenerator> _timestampGenerator;
  std::stop_source _cancellation;

  mutable std::mutex _lock;
  std::condition_variable _newAction;
  Job _actionToExecute;
  std::shared_ptr<ThreadRun> _run;
  std::string _currentActionName;
  ThreadState _state = ThreadState::Unstarted;
  ThreadStatus _status = ThreadStatus::Waiting;
  double _runningSince = 0;
};

}  // namespace Ostrel::Core::Threading
