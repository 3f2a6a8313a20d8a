#pragma once

#include <utility>

#include "base/concurrent_event.h"
#include "platform/device/log.h"
#include "platform/frame/subscription.h"

namespace Platform {

// Tells systems about the frame and the device, on the main thread. Handlers may come and go while
// it does so: one that went is not called any more, one that came waits for the next time. A
// handler that throws is logged and keeps none of the others from being called.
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
