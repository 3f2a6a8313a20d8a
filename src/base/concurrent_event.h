#pragma once

#include <algorithm>
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>

#include "base/listeners.h"
#include "base/subscription.h"

namespace Base {

// An event that any thread may raise and subscribe to. Its handlers are called on the thread that
// raises it, for as long as their subscriptions are held.
//
// Dropping a subscription doesn't wait for a call that another thread has already begun. That call
// continues, and keeps the handler and its captures alive until it returns. So a handler must own
// everything it uses. Capturing `this` is only safe if the event is raised on one thread only.
template <class... Arguments>
class ConcurrentEvent {
 public:
  using Handler = std::function<void(Arguments...)>;

  [[nodiscard]] Subscription Subscribe(Handler handler) {
    auto subscriber = std::make_shared<Subscriber>(std::move(handler));
    {
      const std::lock_guard lock(_lock);
      _subscribers.Change([&](auto& subscribers) {
        std::erase_if(subscribers, [](const auto& old) { return old.expired(); });
        subscribers.push_back(subscriber);
      });
    }
    void* const address = subscriber.get();
    return {address, [subscriber = std::move(subscriber)](void*) mutable {
              subscriber->IsWanted = false;
              subscriber.reset();
            }};
  }

  void operator()(Arguments... arguments) const {
    ForEach([&](const Handler& handler) { handler(arguments...); });
  }

  // Passes each handler to `call`, which can do something before and after it runs the handler.
  template <class Call>
  void ForEach(const Call& call) const {
    const auto subscribers = Snapshot();
    if (!subscribers) return;
    for (const auto& each : *subscribers) {
      const auto subscriber = each.lock();
      if (subscriber && subscriber->IsWanted) call(subscriber->Handler);
    }
  }

  // Returns false if nobody is subscribed.
  explicit operator bool() const {
    const auto subscribers = Snapshot();
    return subscribers && !std::ranges::all_of(*subscribers, &std::weak_ptr<Subscriber>::expired);
  }

 private:
  struct Subscriber {
    explicit Subscriber(ConcurrentEvent::Handler handler) : Handler(std::move(handler)) {}

    const ConcurrentEvent::Handler Handler;
    std::atomic<bool> IsWanted = true;
  };
  using Subscribers = Listeners<std::weak_ptr<Subscriber>>;

  std::shared_ptr<const typename Subscribers::List> Snapshot() const {
    const std::lock_guard lock(_lock);
    return _subscribers.Snapshot();
  }

  mutable std::mutex _lock;
  Subscribers _subscribers;
};

}  // namespace Base
