#pragma once

#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/log/logger.h"
#include "framework/core/threading/thread_info.h"
#include "framework/core/threading/thread_run.h"

namespace Ostrel::Core::Threading {

// A job may outlive the run of the game that started it. So it must share ownership of everything
// it uses, and access scene objects only through the dispatcher.
using BackgroundAction = std::function<void(const std::shared_ptr<IDispatcher>& dispatcher,
                                            const std::shared_ptr<IThreadRun>& run)>;

// Runs the background jobs of one run of the game. Each job gets its own thread. When the job has
// ended, its thread is kept for later jobs.
class ThreadPool {
 public:
  // With `useExceptionQueue`, exceptions that escape a job are queued for the main thread. Without
  // it, they are logged and end the job's thread.
  ThreadPool(bool useExceptionQueue, std::shared_ptr<IOstrelLogger> logger,
             std::shared_ptr<ITimestampGenerator> timestampGenerator);
  ThreadPool(const ThreadPool&) = delete;
  ThreadPool& operator=(const ThreadPool&) = delete;
  // Shuts the pool down without waiting for its threads.
  ~ThreadPool();

  // After Shutdown, the job still runs, but is told from the start that it must end.
  std::shared_ptr<IThreadRun> ExecuteActionInBackground(std::shared_ptr<IDispatcher> dispatcher,
                                                        BackgroundAction action,
                                                        std::string_view name);

  // Removes and returns the oldest exception that escaped a job, or returns null.
  std::exception_ptr TryPopUnhandledException();

  struct ThreadsInfo {
    // The thread that gets the next job comes first.
    std::vector<std::shared_ptr<const IThreadPoolThreadInfo>> FreeThreads;
    std::vector<std::shared_ptr<const IThreadPoolThreadInfo>> ThreadsInUse;
  };
  ThreadsInfo GetThreadsInfo() const;

  // Asks every thread to end. Never block the main thread until they have ended: a thread may be
  // waiting for the main thread to print a log line. Instead, call IsRunning once a frame.
  void Shutdown();
  bool IsRunning(bool includeNetworkThreads);

  const std::shared_ptr<ITimestampGenerator>& TimestampGenerator() const;

 private:
  class Threads;

  const std::shared_ptr<Threads> _threads;  // shared with the jobs
};

}  // namespace Ostrel::Core::Threading
