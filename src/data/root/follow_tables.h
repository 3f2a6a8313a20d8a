#pragma once

#include <functional>
#include <type_traits>

#include "data/root/data_root.h"

namespace Brannick::Data {

// Calls a method when one of these tables has changed, or any table if none is named. An object can
// subscribe to an event only once, so name all tables in one call. If the method takes the event's
// arguments, it can find out which tables have changed.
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
