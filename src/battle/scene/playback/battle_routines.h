#pragma once

#include <utility>

#include "platform/frame/routine.h"
#include "platform/frame/runtime.h"

namespace Brannick::BattleScene {

// Routines of a part that the queue may wait for. Unlike those of a component they go on while
// another screen hides the battle; whoever owns them ends them with it.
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
