#pragma once

#include <cstdint>
#include <optional>

#include "base/callback.h"
#include "framework/core/events/events_container.h"

namespace Brannick::Model {

// What a badge follows: it looks again after each of the events, and shows the first mark whose
// condition holds. Conditions end with the object that they ask.
struct CollectBadgeConfig {
  using Done = Base::Callback<bool()>;
  using Counter = Base::Callback<int32_t()>;

  std::optional<Ostrel::Core::EventsContainer> Events;
  Done DoneDelegate;         // a check mark
  Done ExclamationDelegate;  // an exclamation mark
  Counter CounterDelegate;   // a number above 0
};

}  // namespace Brannick::Model
