#pragma once

#include <cstdint>

#include "battle/engine/core/command.h"
#include "battle/scene/forward.h"

namespace Brannick::BattleScene {

// Accepts a record only if it is newer than all accepted before. Records may arrive in the wrong
// order, because a shot that was fired earlier may land later.
class NewestRecord {
 public:
  // From now on, only records with higher ids are accepted.
  void Reset(uint64_t commandId = 0) { _commandId = commandId; }
  bool Take(const Battle::ICommand& command) {
    if (command.CommandId() <= _commandId) return false;
    _commandId = command.CommandId();
    return true;
  }

 private:
  uint64_t _commandId = 0;
};

}  // namespace Brannick::BattleScene
