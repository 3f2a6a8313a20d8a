#pragma once

#include <cstddef>

#include "battle/engine/core/pool.h"

namespace Brannick::Core::Battle {

// A member function and the object on which it is called, which belongs to the same battle:
//   Handler<int>::Of<&Bar::OnChanged>(this)
template <typename... Arguments>
class Handler {
 public:
  template <auto method, typename Target>
  static Handler Of(Target* target) {
    return Handler(target, [](void* object, Arguments... arguments) {
      (static_cast<Target*>(object)->*method)(arguments...);
    });
  }

  void operator()(Arguments... arguments) const { _call(_target, arguments...); }
  friend bool operator==(const Handler&, const Handler&) = default;

 private:
  using Call = void (*)(void*, Arguments...);
  Handler(void* target, Call call) : _target(target), _call(call) {}

  void* _target;
  Call _call;
};

// Calls its handlers in the order in which they were added. A handler may remove itself while it
// runs.
template <typename... Arguments>
class Handlers {
 public:
  void Add(Handler<Arguments...> handler) { _handlers.push_back(handler); }
  void Remove(Handler<Arguments...> handler) {
    for (std::size_t i = 0; i < _handlers.size(); ++i) {
      if (_handlers[i] == handler) {
        _handlers.erase(_handlers.begin() + static_cast<std::ptrdiff_t>(i));
        return;
      }
    }
  }
  void Raise(Arguments... arguments) const {
    for (std::size_t i = 0; i < _handlers.size();) {
      const Handler<Arguments...> handler = _handlers[i];
      handler(arguments...);
      if (i < _handlers.size() && _handlers[i] == handler) ++i;
    }
  }

 private:
  List<Handler<Arguments...>> _handlers;
};

}  // namespace Brannick::Core::Battle
