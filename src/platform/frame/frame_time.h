#pragma once

#include <cstdint>

namespace Platform {

// The clocks of the game, as they are during one frame. Game time runs at `TimeScale` and stands
// still at 0; unscaled time always runs. Both are in seconds and begin at 0.
struct FrameTime {
  int64_t FrameCount = 0;
  double Time = 0;
  float DeltaTime = 0;
  double UnscaledTime = 0;
  float UnscaledDeltaTime = 0;
  float TimeScale = 1;
  int TargetFrameRate = 60;

  // Begins the next frame, `seconds` after the last one.
  void Advance(double seconds) {
    ++FrameCount;
    DeltaTime = static_cast<float>(seconds * TimeScale);
    UnscaledDeltaTime = static_cast<float>(seconds);
    Time += seconds * TimeScale;
    UnscaledTime += seconds;
  }
};

}  // namespace Platform
