#pragma once

#include <cstdint>
#include <utility>

#include "platform/frame/runtime.h"

namespace Brannick::BattleScene {

// Makes sure that a sound plays only once if many tiles cause it in the same frame.
class OnceAFrame {
 public:
  bool IsFirst() {
    const int64_t frame = Platform::Runtime::Current().Time().FrameCount;
    return std::exchange(_frame, frame) != frame;
  }

 private:
  int64_t _frame = -1;
};

}  // namespace Brannick::BattleScene
