#include "framework/core/threading/thread_pool.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <stdexcept>

#include "framework/core/threading/concurrent_queue.h"
#include "framework/core/threading/thread_pool_thread.h"

namespace Ostrel::Core::Threading {
namespace {

using Thread = std::shared_ptr<ThreadPoolThread>;

// The newest pool, or null if it has been shut down.
std::atomic<const void*> CurrentPool = nullptr;

}  // namespace

class ThreadPool::Threads : public std::enable_shared_from_this<Threads> {
 public:
  Threads(bool useExceptionsQueue, std::shared_ptr<IOstrelLogger> logger,
          std::shared_ptr<ITimestampGenerator> timestampGenerator)
      : Clock(std::move(timestampGenerator)),
        _useExceptionsQueue(useExceptionsQueue),
        _logger(std::move(logger)) {
    if (CurrentPool.exchange(this) && _logger) {
      _logger->Warning("one or more thread pools already exists, do you really need it?");
    }
  }
  ~Threads() { ClearSharedData(); }

  std::shared_ptr<IThreadRun> Start(const std::shared_ptr<IDispatcher>& dispatcher,
                                    const BackgroundAction& action, std::string_view name) {
    while (true) {
      const Thread thread = GetFreeThread();
      try {
        auto run = thread->TryStart(name, MakeJob(thread, dispatcher, action));
        if (run) return run;
      } catch (...) {  // the system can't create another thread
        Drop(thread);
        throw;
      }
      Drop(thread);  // the thread ended before it got the job
    }
  }

  ThreadsInfo GetInfo() const {
    const std::lock_guard lock(_sync);
    return {{_freeThreads.rbegin(), _freeThreads.rend()},
            {_threadsInUse.begin(), _threadsInUse.end()}};
  }

  void Shutdown() {
    const std::lock_guard lock(_sync);
    ClearSharedData();
    _isShutdown = true;
    for (const Thread& thread : _freeThreads)
      thread->Shutdown();
    for (const Thread& thread : _threadsInUse)
      thread->Shutdown();
  }

  bool IsRunning(bool includeNetworkThreads) {
    const std::lock_guard lock(_sync);
    const auto runs = [&](const Thread& thread) {
      return !thread->IsShutdown() && (includeNetworkThreads || !thread->IsWaitingForNetwork());
    };
    if (std::ranges::any_of(_threadsInUse, runs) || std::ranges::any_of(_freeThreads, runs)) {
      return true;
    }
    _threadsInUse.clear();
    _freeThreads.clear();
    _threadsCount = 0;
    ClearSharedData();
    return false;
  }

  const std::shared_ptr<ITimestampGenerator> Clock;
  ConcurrentQueue<std::exception_ptr> UnhandledExceptions;

 private:
  Thread GetFreeThread() {
    const std::lock_guard lock(_sync);
    Thread thread;
    while (!thread && !_freeThreads.empty()) {
      if (!_freeThreads.back()->IsCancelled() && !_freeThreads.back()->IsShutdown()) {
        thread = std::move(_freeThreads.back());
      }
      _freeThreads.pop_back();
    }
    if (!thread) {
      thread = std::make_shared<ThreadPoolThread>(++_threadsCount, _logger, Clock);
      if (_isShutdown) thread->Shutdown();
    }
    _threadsInUse.push_back(thread);
    return thread;
  }

  ThreadPoolThread::Job MakeJob(const Thread& thread, std::shared_ptr<IDispatcher> dispatcher,
                                BackgroundAction action) {
    return
        [this, self = shared_from_this(), thread = thread.get(), dispatcher = std::move(dispatcher),
         action = std::move(action)](const std::shared_ptr<ThreadRun>& run) mutable {
          std::exception_ptr error;
          try {
            action(dispatcher, run);
          } catch (...) {
            error = std::current_exception();
          }
          // Destroy everything that the job holds before its thread counts as free.
          action = nullptr;
          dispatcher = nullptr;
          run->Finish();
          if (error) Report(std::move(error), *thread);
          ReturnThread(thread->shared_from_this());
        };
  }

  void Report(std::exception_ptr error, ThreadPoolThread& thread) {
    if (_useExceptionsQueue) return UnhandledExceptions.Enqueue(std::move(error));
    thread.Shutdown();
    if (_logger) _logger->Exception(error, {"Exception in " + thread.ThreadName()});
  }

  void ReturnThread(const Thread& thread) {
    const std::lock_guard lock(_sync);
    thread->MarkFinished();
    if (std::erase(_threadsInUse, thread) > 0) {
      _freeThreads.push_back(thread);
    } else {
      // During a shutdown, the pool has removed this thread without waiting for its job.
      thread->Shutdown();
    }
  }

  void Drop(const Thread& thread) {
    const std::lock_guard lock(_sync);
    std::erase(_threadsInUse, thread);
  }

  void ClearSharedData() {
    const void* self = this;
    CurrentPool.compare_exchange_strong(self, nullptr);
  }

  const bool _useExceptionsQueue;
  const std::shared_ptr<IOstrelLogger> _logger;

  mutable std::mutex _sync;  // nothing is logged while this is locked
  std::vector<Thread> _freeThreads;
  std::vector<Thread> _threadsInUse;
  int32_t _threadsCount = 0;
  bool _isShutdown = false;
};

ThreadPool::ThreadPool(bool useExceptionQueue, std::shared_ptr<IOstrelLogger> logger,
                       std::shared_ptr<ITimestampGenerator> timestampGenerator)
    : _threads(std::make_shared<Threads>(useExceptionQueue, std::move(logger),
                                         std::move(timestampGenerator))) {}

ThreadPool::~ThreadPool() {
  Shutdown();
}

std::shared_ptr<IThreadRun> ThreadPool::ExecuteActionInBackground(
    std::shared_ptr<IDispatcher> dispatcher, BackgroundAction action, std::string_view name) {
  if (!action) throw std::invalid_argument("Missing: action");
  return _threads->Start(dispatcher, action, name);
}

std::exception_ptr ThreadPool::TryPopUnhandledException() {
  return _threads->UnhandledExceptions.Dequeue();
}

ThreadPool::ThreadsInfo ThreadPool::GetThreadsInfo() const {
  return _threads->GetInfo();
}

void ThreadPool::Shutdown() {
  _threads->Shutdown();
}

bool ThreadPool::IsRunning(bool includeNetworkThreads) {
  return _threads->IsRunning(includeNetworkThreads);
}

const std::shared_ptr<ITimestampGenerator>& ThreadPool::TimestampGenerator() const {
  return _threads->Clock;
}

}  // namespace Ostrel::Core::Threading
