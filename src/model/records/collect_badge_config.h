#pragma once

#include <cstdint>
#include <optional>

#include "base/callback.h"
#include "framework/core/events/events_container.h"

namespace Brannick::Model {

// The conditions for the marks on a badge. The badge checks them whenever one of `Events` is
// raised, and shows the first mark whose condition is true. If the object that a condition belongs
// to is gone, the condition is false.
struct CollectBadgeConfig {
  using Done = Base::Callback<bool()>;
  using Counter = Base::Callback<int32_t()>;

  std::optional<Ostrel::Core::EventsContainer> Events;
  Done DoneDelegate;         // a check mark
  Done ExclamationDelegate;  // an exclamation mark
  Counter CounterDelegate;   // a number above 0
};

}  // namespace Brannick::Model
