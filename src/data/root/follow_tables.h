#pragma once

#include <functional>
#include <type_traits>

#include "data/root/data_root.h"

namespace Brannick::Data {

// Calls a method after each answer of the server that brought one of these tables, or any table if
// none is named. An object follows once, as it subscribes to any event once: all its tables stand
// in one call. A method that wants to know which tables came takes the event's arguments.
template <class... Updated, class Follower, class Method>
void FollowTables(DataRoot& data, Follower& follower, Method onUpdated,
                  bool onlyWhileEnabled = false) {
  data.DataUpdatedEvent.SubscribeOnceAsWeak(
      {&follower,
       [&follower, onUpdated](const DataUpdatedEventArgs& args) {
         if (sizeof...(Updated) != 0 && !(args.WasTypeUpdated<Updated>() || ...)) return;
         if constexpr (std::is_invocable_v<Method, Follower&, const DataUpdatedEventArgs&>) {
           std::invoke(onUpdated, follower, args);
         } else {
           std::invoke(onUpdated, follower);
         }
       }},
      onlyWhileEnabled);
}

}  // namespace Brannick::Data
