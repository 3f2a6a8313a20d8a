/*
 * Starts named actions on the thread pool unless the application is shutting down. The worker asks
 * the dispatcher about this before it hands over the action, and gives the same dispatcher to the
 * pool with the action.
 */
#pragma once

#include <memory>
#include <string_view>

#include "framework/core/threading/thread_pool.h"

namespace Ostrel::Core::Threading {

class IBackgroundWorker {
 public:
  virtual ~IBackgroundWorker() = default;
  // Returns null and doesn't run the action if the application is shutting down.
  virtual std::shared_ptr<IThreadRun> TryExecuteOnBackgroundThread(BackgroundAction action,
                                                                   std::string_view name) = 0;
};

class BackgroundWorker final : public IBackgroundWorker {
 public:
  BackgroundWorker(std::shared_ptr<ThreadPool> threadPool, std::shared_ptr<IDispatcher> dispatcher)
      : _threadPool(std::move(threadPool)), _dispatcher(std::move(dispatcher)) {}

  std::shared_ptr<IThreadRun> TryExecuteOnBackgroundThread(BackgroundAction action,
                                                           std::string_view name) override {
    // This is checked once per call, before the action is moved to the pool. It doesn't affect
    // runs that were started earlier, and callers must expect null instead of a run.
    if (_dispatcher->IsAppShuttingDown()) return nullptr;
    return _threadPool->ExecuteActionInBackground(_dispatcher, std::move(action), name);
  }

 private:
  const std::shared_ptr<ThreadPool> _threadPool;
  const std::shared_ptr<IDispatcher> _dispatcher;
};

}  // namespace Ostrel::Core::Threading
