#pragma once

#include <utility>

#include "platform/frame/routine.h"
#include "platform/frame/runtime.h"

namespace Brannick::BattleScene {

// Runs routines of a battle part. Unlike the routines of a component, they keep running while
// another screen hides the battle, because the playback of the battle may wait for them. They end
// when this object is destroyed.
class BattleRoutines {
 public:
  Platform::RoutineHandle Start(Platform::Routine routine) {
    return Platform::Runtime::Current().Routines().Start(std::move(routine), &_owner);
  }
  void Stop() { _owner.StopRoutines(); }

 private:
  Platform::RoutineOwner _owner;
};

}  // namespace Brannick::BattleScene
