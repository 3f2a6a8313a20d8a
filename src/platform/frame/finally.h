#pragma once

#include <utility>

#include "base/callback.h"
#include "platform/device/log.h"

namespace Platform {

// Runs a clean-up action in its destructor. As a parameter of a routine, it runs however the
// routine ends: normally, by an exception, when it is stopped, or without ever starting. If the
// target of the action is gone, it does nothing, whereas a guard that uses a handle in its
// destructor would end the program.
//
//   Routine Battle::Replay(Finally unblock);
//   StartRoutine(Replay(Finally({_blocker.Get(), &InputBlocker::Unblock})));
class Finally {
 public:
  using Action = Base::Callback<void()>;

  explicit Finally(Action action) : _action(std::move(action)) {}
  Finally(Finally&& other) noexcept : _action(std::exchange(other._action, nullptr)) {}
  Finally& operator=(Finally&&) = delete;
  ~Finally() {
    if (_action) Log::Guard(_action);
  }

 private:
  Action _action;
};

}  // namespace Platform
