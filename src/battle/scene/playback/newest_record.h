#pragma once

#include <cstdint>

#include "battle/engine/core/command.h"
#include "battle/scene/forward.h"

namespace Brannick::BattleScene {

// Records that come late are left out: shots that were fired earlier may land later.
class NewestRecord {
 public:
  // Those up to that one count as taken.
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
