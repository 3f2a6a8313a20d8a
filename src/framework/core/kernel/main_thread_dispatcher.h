#pragma once

#include <deque>
#include <mutex>
#include <optional>

#include "framework/core/kernel/dispatcher.h"

namespace Ostrel::Core::Threading {

// Hands the main thread what other threads give it. It is shared by all who may still need it when
// the scene object that runs the actions is gone.
class MainThreadDispatcher final : public IDispatcher, public IMainThreadChecker {
 public:
  bool IsAppShuttingDown() override;
  // On the main thread the action runs at once. Elsewhere the caller waits until it has run; an
  // exception passes through to the main thread.
  bool TryExecuteOnMainThread(Action action) override;
  bool TryExecuteOnMainThreadAsync(Action action) override;
  bool AmIOnTheMainThread() override;

  // Once a frame, on the main thread. Actions queued meanwhile run too. An exception ends the pass;
  // the actions after it wait for the next one. False when there were none.
  bool RunQueuedActions();

  // Takes no more actions, and runs those that it has: nobody waits in vain.
  void ShutDown();

 private:
  std::optional<Action> TakeAction();

  std::mutex _lock;
  std::deque<Action> _actions;
  bool _isAppShuttingDown = false;
};

}  // namespace Ostrel::Core::Threading
