#include "framework/core/threading/waits.h"

#include "platform/frame/runtime.h"

namespace Ostrel::Vantic::Utils {

WaitForFrames::WaitForFrames(int32_t frames)
    : _frameCount(Platform::Runtime::Current().Time().FrameCount + frames) {}

WaitForTimestamp::WaitForTimestamp(int64_t timestamp, ITimestampProvider* timestampProvider,
                                   float checkIntervalSeconds, Base::Callback<void()> onUpdate)
    : _timestamp(timestamp),
      _timestampProvider(timestampProvider),
      _checkIntervalSeconds(checkIntervalSeconds),
      _onUpdate(std::move(onUpdate)),
      _lastCheck(Platform::Runtime::Current().Time().UnscaledTime) {}

bool WaitForTimestamp::ShouldWait(const Platform::FrameTime& time) {
  if (!_keepWaiting || time.UnscaledTime - _lastCheck < _checkIntervalSeconds) return _keepWaiting;
  _lastCheck = time.UnscaledTime;
  if (_onUpdate) _onUpdate();
  _keepWaiting = !_timestampProvider || _timestampProvider->GetTimeSeconds() < _timestamp;
  return _keepWaiting;
}

}  // namespace Ostrel::Vantic::Utils
