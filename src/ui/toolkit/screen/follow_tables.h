#pragma once

#include <functional>

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"

namespace Brannick::Ui {

// Calls a method after each answer of the server that brought one of these tables, or any table if
// none is named. An object follows once, as it subscribes to any event once: all its tables stand
// in one call.
//
//   FollowTables<Tables::Player, Tables::PlayerItemRef>(*this, &HomeCard::Refresh);
template <class... Updated, class Follower, class Method>
void FollowTables(Follower& follower, Method onUpdated, bool onlyWhileEnabled = false) {
  const auto* const services = SceneObject::ServiceLocator();
  if (!services) return;
  services->DataRoot()->DataUpdatedEvent.SubscribeOnceAsWeak(
      {&follower,
       [&follower, onUpdated]([[maybe_unused]] const Data::DataUpdatedEventArgs& args) {
         if (sizeof...(Updated) == 0 || (args.WasTypeUpdated<Updated>() || ...)) {
           std::invoke(onUpdated, follower);
         }
       }},
      onlyWhileEnabled);
}

}  // namespace Brannick::Ui
