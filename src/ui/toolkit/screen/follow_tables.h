#pragma once

#include "app/contract/scene_object.h"
#include "app/contract/service_locator.h"
#include "data/root/follow_tables.h"

namespace Brannick::Ui {

// Calls a method of a screen, or of a part of it, when one of these tables has changed. Works like
// `Data::FollowTables`:
//
//   FollowTables<Tables::Player, Tables::PlayerItemRef>(*this, &HomeCard::Refresh);
template <class... Updated, class Follower, class Method>
void FollowTables(Follower& follower, Method onUpdated, bool onlyWhileEnabled = false) {
  Data::FollowTables<Updated...>(*SceneObject::Services().DataRoot(), follower, onUpdated,
                                 onlyWhileEnabled);
}

}  // namespace Brannick::Ui
