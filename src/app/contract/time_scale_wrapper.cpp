#include "app/contract/time_scale_wrapper.h"

#include "platform/frame/runtime.h"
#include "platform/scene/scene_loader.h"
#include "services/log/glog.h"

namespace Brannick {

TimeScaleWrapper::TimeScaleWrapper(float originalTimeScale)
    : _originalTimeScale(originalTimeScale),
      _sceneLoaded(Platform::SceneLoader::Current().SceneLoaded.Subscribe(
          [this](auto&) { RestoreOriginalTimeScale(); })) {
  Platform::Runtime::Current().SetTimeScale(originalTimeScale);
}

void TimeScaleWrapper::PauseTime() {
  if (Platform::Runtime::Current().Time().TimeScale == 0) return;
  GLog::Info("pausing Vantic time");
  Platform::Runtime::Current().SetTimeScale(0);
}

void TimeScaleWrapper::RestoreOriginalTimeScale() {
  if (Platform::Runtime::Current().Time().TimeScale == _originalTimeScale) return;
  GLog::Info("resuming Vantic time");
  Platform::Runtime::Current().SetTimeScale(_originalTimeScale);
}

}  // namespace Brannick
