#pragma once

#include <cstdint>

#include "base/callback.h"
#include "base/weak.h"
#include "framework/core/threading/timestamp_provider.h"
#include "platform/frame/frame_time.h"

// Conditions that routines can wait for, in addition to those of the engine. Their time counts from
// their construction.
namespace Ostrel::Vantic::Utils {

class WaitForFrames {
 public:
  explicit WaitForFrames(int32_t frames);
  bool ShouldWait(const Platform::FrameTime& time) const { return time.FrameCount < _frameCount; }

 private:
  int64_t _frameCount;
};

// Waits until a clock reaches a timestamp. The clock is read once per interval of real time, so
// even a timestamp in the past ends the wait only after one interval. If the clock has been
// destroyed, the wait never ends.
class WaitForTimestamp {
 public:
  using ITimestampProvider = Core::Utils::ITimestampProvider;

  // `onUpdate` is called at every check.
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
