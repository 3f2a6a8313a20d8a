#pragma once

#include <atomic>

#include "base/callback.h"

namespace Ostrel::Core::Threading {

// Other threads reach the main thread only through a dispatcher.
class IDispatcher {
 public:
  using Action = Base::Callback<void()>;

  virtual ~IDispatcher() = default;
  virtual bool IsAppShuttingDown() = 0;
  // Returns true once the action has run. While the application shuts down, it returns false and
  // doesn't run the action.
  virtual bool TryExecuteOnMainThread(Action action) = 0;
  // Queues the action and returns at once.
  virtual bool TryExecuteOnMainThreadAsync(Action action) = 0;
};

class IMainThreadChecker {
 public:
  virtual ~IMainThreadChecker() = default;
  virtual bool AmIOnTheMainThread() = 0;
};

// For use without an engine: runs actions on the calling thread.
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
