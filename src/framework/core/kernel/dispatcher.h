#pragma once

#include <atomic>

#include "base/callback.h"

namespace Ostrel::Core::Threading {

// The one way by which other threads reach the main thread.
class IDispatcher {
 public:
  using Action = Base::Callback<void()>;

  virtual ~IDispatcher() = default;
  virtual bool IsAppShuttingDown() = 0;
  // Returns once the action has run. False, without running it, while the application shuts down.
  virtual bool TryExecuteOnMainThread(Action action) = 0;
  // Queues the action and returns at once.
  virtual bool TryExecuteOnMainThreadAsync(Action action) = 0;
};

class IMainThreadChecker {
 public:
  virtual ~IMainThreadChecker() = default;
  virtual bool AmIOnTheMainThread() = 0;
};

// Stands in where no engine runs: the calling thread does the work.
class DispatcherMock final : public IDispatcher {
 public:
  bool IsAppShuttingDown() override { return _isAppShuttingDown; }
  void SetIsAppShuttingDown(bool isShuttingDown) { _isAppShuttingDown = isShuttingDown; }

  bool TryExecuteOnMainThread(Action action) override {
    if (_isAppShuttingDown) return false;
    action();
    return true;
  }
  bool TryExecuteOnMainThreadAsync(Action action) override {
    return TryExecuteOnMainThread(std::move(action));
  }

 private:
  std::atomic<bool> _isAppShuttingDown = false;
};

}  // namespace Ostrel::Core::Threading
