#pragma once

#include <algorithm>
#include <cstddef>
#include <iterator>
#include <utility>

#include "base/callback.h"
#include "base/listeners.h"

namespace Base {

// A list of callbacks, which can be removed by value. They are called in the order in which they
// were added. Callbacks whose target is gone are skipped.
template <typename... Arguments>
class Event {
 public:
  using Handler = Callback<void(Arguments...)>;

  void Add(Handler handler) {
    if (handler == nullptr) return;
    _handlers.Change([&](auto& handlers) {
      std::erase_if(handlers, [](const Handler& old) { return !old.IsAlive(); });
      handlers.push_back(std::move(handler));
    });
  }

  // Removes the last handler that equals the argument. Returns whether there was one.
  bool Remove(const Handler& handler) {
    bool isFound = false;
    _handlers.Change([&](auto& handlers) {
      const auto last = std::find(handlers.rbegin(), handlers.rend(), handler);
      isFound = last != handlers.rend();
      if (isFound) handlers.erase(std::next(last).base());
    });
    return isFound;
  }

  void Clear() { _handlers = {}; }

  void operator()(Arguments... arguments) const {
    _handlers.ForEach([&](const Handler& handler) { handler(arguments...); });
  }

  // Passes each handler to `call`, which can do something before and after it runs the handler.
  template <class Call>
  void ForEach(const Call& call) const {
    _handlers.ForEach(call);
  }

  // Returns true if there is any handler to call. Handlers whose target is gone don't count.
  explicit operator bool() const { return HandlerCount() > 0; }
  std::size_t HandlerCount() const {
    const auto handlers = _handlers.Snapshot();
    return handlers ? std::ranges::count_if(*handlers, &Handler::IsAlive) : 0;
  }

 private:
  Listeners<Handler> _handlers;
};

}  // namespace Base
