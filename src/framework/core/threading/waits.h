#pragma once

#include <cstdint>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/threading/timestamp_provider.h"
#include "platform/frame/frame_time.h"

// More that timed routines can wait for. The time runs from the making of the wait.
namespace Ostrel::Vantic::Utils {

class WaitForFrames {
 public:
  explicit WaitForFrames(int32_t frames);
  bool ShouldWait(const Platform::FrameTime& time) const { return time.FrameCount < _frameCount; }

 private:
  int64_t _frameCount;
};

// Until a clock reaches a time. The clock is asked once per interval of real time, so a time that
// has passed already is noticed after one interval. A clock that is gone never gets there.
class WaitForTimestamp {
 public:
  using ITimestampProvider = Core::Utils::ITimestampProvider;

  // The update function is called at every check.
  WaitForTimestamp(int64_t timestamp, ITimestampProvider* timestampProvider,
                   float checkIntervalSeconds, Base::Callback<void()> onUpdate = {});
  bool ShouldWait(const Platform::FrameTime& time);

 private:
  int64_t _timestamp;
  Base::Weak<ITimestampProvider> _timestampProvider;
  double _checkIntervalSeconds;
  Base::Callback<void()> _onUpdate;
  double _lastCheck;
  bool _keepWaiting = true;
};

}  // namespace Ostrel::Vantic::Utils
