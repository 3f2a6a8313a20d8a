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

// A job may outlive the run of the game that started it. So it shares ownership of all it uses, and
// reaches scene objects only through the dispatcher.
using BackgroundAction = std::function<void(const std::shared_ptr<IDispatcher>& dispatcher,
                                            const std::shared_ptr<IThreadRun>& run)>;

// Runs the background work of one run of the game. Each job gets a thread of its own; a thread
// whose job has ended is kept for the next one.
class ThreadPool {
 public:
  // With the exception queue, what escapes a job waits there for the main thread. Without it, the
  // exception is logged and ends its thread.
  ThreadPool(bool useExceptionQueue, std::shared_ptr<IOstrelLogger> logger,
             std::shared_ptr<ITimestampGenerator> timestampGenerator);
  ThreadPool(const ThreadPool&) = delete;
  ThreadPool& operator=(const ThreadPool&) = delete;
  // Shuts the pool down without waiting for its threads.
  ~ThreadPool();

  // After the shut-down a job still runs, but starts cancelled.
  std::shared_ptr<IThreadRun> ExecuteActionInBackground(std::shared_ptr<IDispatcher> dispatcher,
                                                        BackgroundAction action,
                                                        std::string_view name);

  // The oldest exception that escaped a job, or none.
  std::exception_ptr TryPopUnhandledException();

  struct ThreadsInfo {
    std::vector<std::shared_ptr<const IThreadPoolThreadInfo>> FreeThreads;  // next to use first
    std::vector<std::shared_ptr<const IThreadPoolThreadInfo>> ThreadsInUse;
  };
  ThreadsInfo GetThreadsInfo() const;

  // Asks every thread to end. Never wait for one on the main thread: it may be waiting for a line
  // to be printed there. Ask once a frame whether some still run.
  void Shutdown();
  bool IsRunning(bool includeNetworkThreads);

  const std::shared_ptr<ITimestampGenerator>& TimestampGenerator() const;

 private:
  class Threads;

  const std::shared_ptr<Threads> _threads;  // shared with the jobs
};

}  // namespace Ostrel::Core::Threading
