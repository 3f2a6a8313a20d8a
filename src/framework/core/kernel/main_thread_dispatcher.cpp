/*
 * Hands actions to the main thread through a queue guarded by one lock, which is released before
 * an action runs, so that actions can queue more. The blocking call queues a wrapper that fulfils
 * a promise, then waits for it. ShutDown closes the queue before emptying it, so an action is
 * either refused or run.
 */
#include "framework/core/kernel/main_thread_dispatcher.h"

#include <future>

#include "platform/device/log.h"
#include "platform/frame/main_thread.h"

namespace Ostrel::Core::Threading {

bool MainThreadDispatcher::IsAppShuttingDown() {
  const std::lock_guard lock(_lock);
  return _isAppShuttingDown;
}

bool MainThreadDispatcher::AmIOnTheMainThread() {
  return Platform::IsMainThread();
}

bool MainThreadDispatcher::TryExecuteOnMainThread(Action action) {
  if (AmIOnTheMainThread()) {
    action();
    return true;
  }
  auto hasRun = std::make_shared<std::promise<void>>();
  const std::future<void> end = hasRun->get_future();
  const auto runAndRelease = [action = std::move(action), hasRun] {
    try {
      // The promise is fulfilled even if the action throws. Otherwise the thread that queued it
      // would wait forever.
      action();
    } catch (...) {
      hasRun->set_value();
      throw;
    }
    hasRun->set_value();
  };
  // A refused action will never run, so waiting for it would not end.
  if (!TryExecuteOnMainThreadAsync(runAndRelease)) return false;
  end.wait();
  return true;
}

bool MainThreadDispatcher::TryExecuteOnMainThreadAsync(Action action) {
  const std::lock_guard lock(_lock);
  if (_isAppShuttingDown) return false;
  _actions.push_back(std::move(action));
  return true;
}

bool MainThreadDispatcher::RunQueuedActions() {
  bool hasRun = false;
  for (; const std::optional<Action> action = TakeAction(); hasRun = true)
    (*action)();
  return hasRun;
}

void MainThreadDispatcher::ShutDown() {
  {
    const std::lock_guard lock(_lock);
    _isAppShuttingDown = true;
  }
  // Guard catches an exception, so the remaining actions still run and release their waiting
  // threads.
  while (const std::optional<Action> action = TakeAction())
    Platform::Log::Guard(*action);
}

std::optional<IDispatcher::Action> MainThreadDispatcher::TakeAction() {
  const std::lock_guard lock(_lock);
  if (_actions.empty()) return std::nullopt;
  Action first = std::move(_actions.front());
  _actions.pop_front();
  return first;
}

}  // namespace Ostrel::Core::Threading
