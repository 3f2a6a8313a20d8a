#pragma once

#include <algorithm>
#include <cstddef>
#include <memory>
#include <utility>
#include <vector>

#include "base/callback.h"

namespace Base {

// A list of callbacks that are called in the order in which they were added. Handlers may add and
// remove handlers, or end the event itself, while it is raised: that counts from the next time on.
// Handlers whose target is gone are left out.
template <typename... Arguments>
class Event {
 public:
  using Handler = Callback<void(Arguments...)>;

  void Add(Handler handler) {
    if (handler == nullptr) return;
    std::vector<Handler>& handlers = Own();
    std::erase_if(handlers, [](const Handler& old) { return !old.IsAlive(); });
    handlers.push_back(std::move(handler));
  }

  // Removes the last equal handler; tells whether there was one.
  bool Remove(const Handler& handler) {
    if (!_handlers) return false;
    std::vector<Handler>& handlers = Own();
    const auto last = std::find(handlers.rbegin(), handlers.rend(), handler);
    if (last == handlers.rend()) return false;
    handlers.erase(std::next(last).base());
    return true;
  }

  void Clear() { _handlers = nullptr; }

  void operator()(Arguments... arguments) const {
    const std::shared_ptr<const std::vector<Handler>> handlers = _handlers;
    if (!handlers) return;
    for (const Handler& handler : *handlers)
      handler(arguments...);
  }

  // Whether anybody listens.
  explicit operator bool() const { return HandlerCount() > 0; }
  std::size_t HandlerCount() const {
    return _handlers ? std::ranges::count_if(*_handlers, &Handler::IsAlive) : 0;
  }

 private:
  // The list to change: a copy while the event is being raised.
  std::vector<Handler>& Own() {
    if (!_handlers) {
      _handlers = std::make_shared<std::vector<Handler>>();
    } else if (_handlers.use_count() > 1) {
      _handlers = std::make_shared<std::vector<Handler>>(*_handlers);
    }
    return *_handlers;
  }

  std::shared_ptr<std::vector<Handler>> _handlers;
};

}  // namespace Base
