#pragma once

#include <deque>
#include <mutex>
#include <optional>

#include "framework/core/kernel/dispatcher.h"

namespace Ostrel::Core::Threading {

// Queues actions from other threads for the main thread. It is shared, because other threads may
// still need it after the scene object that runs the actions has been destroyed.
class MainThreadDispatcher final : public IDispatcher, public IMainThreadChecker {
 public:
  bool IsAppShuttingDown() override;
  // On the main thread, the action runs at once. On other threads, the caller waits until it has
  // run. An exception from the action is thrown on the main thread, not to the caller.
  bool TryExecuteOnMainThread(Action action) override;
  bool TryExecuteOnMainThreadAsync(Action action) override;
  bool AmIOnTheMainThread() override;

  // Must be called once a frame on the main thread. Also runs actions that are queued during the
  // call. If an action throws, the remaining ones wait for the next call. Returns false if there
  // were no actions.
  bool RunQueuedActions();

  // Accepts no more actions, and runs those in the queue, because other threads may wait for them.
  void ShutDown();

 private:
  std::optional<Action> TakeAction();

  std::mutex _lock;
  std::deque<Action> _actions;
  bool _isAppShuttingDown = false;
};

}  // namespace Ostrel::Core::Threading
