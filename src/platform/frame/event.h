#pragma once

#include <utility>

#include "base/concurrent_event.h"
#include "platform/device/log.h"
#include "platform/frame/subscription.h"

namespace Platform {

// An event about the frame or the device. Systems subscribe to it, and it is raised on the main
// thread. Handlers may be added and removed while it is being raised: removed ones are not called
// any more, and new ones are called from the next time on. If a handler throws, the exception is
// logged and the others are still called.
template <class... Arguments>
class Event {
 public:
  using Handler = typename Base::ConcurrentEvent<Arguments...>::Handler;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    return _handlers.Subscribe(std::move(handler));
  }

  void Raise(Arguments... arguments) const {
    _handlers.ForEach([&](const Handler& handler) { Log::Guard([&] { handler(arguments...); }); });
  }

 private:
  Base::ConcurrentEvent<Arguments...> _handlers;
};

}  // namespace Platform
