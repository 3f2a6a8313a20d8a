/*
 * Runs the completion actions once, in the order in which they were added.
 */
#include "platform/async_operation.h"

#include <utility>

#include "platform/log.h"

namespace Platform {

void AsyncOperation::OnCompleted(std::function<void()> action) {
  if (_isDone) {
    action();
  } else {
    _actions.push_back(std::move(action));
  }
}

void AsyncOperation::Complete() {
  // Set before the actions run, so that an action added by one of them runs at once.
  if (std::exchange(_isDone, true)) return;
  for (const auto& action : std::exchange(_actions, {}))
    Log::Guard(action);
}

}  // namespace Platform
