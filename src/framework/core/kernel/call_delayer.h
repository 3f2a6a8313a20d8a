#pragma once

#include <cstdint>

#include "base/callback.h"

namespace Ostrel::Core {

class ICallDelayer {
 public:
  virtual ~ICallDelayer() = default;
  // Calls the action on the main thread after the given real time, but not before the next frame.
  // Returns whether the call was scheduled.
  virtual bool TryToDelayCall(int32_t delayInMilliseconds, Base::Callback<void()> actionToCall) = 0;
};

}  // namespace Ostrel::Core
