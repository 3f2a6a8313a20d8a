#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "platform/device/log.h"
#include "platform/frame/subscription.h"

namespace Platform {

// Calls its handlers on the main thread in the order in which they subscribed. Handlers may come
// and go while it does so: one that went is not called any more, one that came waits for the next
// time. A handler that throws is logged and keeps none of the others from being called.
template <class... Arguments>
class Event {
 public:
  using Handler = std::function<void(Arguments...)>;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    auto kept = std::make_shared<Handler>(std::move(handler));
    _handlers.push_back(kept);
    return kept;
  }

  void Raise(Arguments... arguments) {
    std::erase_if(_handlers, [](const auto& handler) { return handler.expired(); });
    const auto handlers = _handlers;
    for (const auto& weak : handlers) {
      const auto handler = weak.lock();
      if (handler) Log::Guard([&] { (*handler)(arguments...); });
    }
  }

 private:
  std::vector<std::weak_ptr<Handler>> _handlers;
};

}  // namespace Platform
