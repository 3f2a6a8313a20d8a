#pragma once

#include "platform/frame/subscription.h"

namespace Brannick {

// Pauses the game's time. Every newly loaded scene begins at normal speed.
class TimeScaleWrapper {
 public:
  explicit TimeScaleWrapper(float originalTimeScale);

  void PauseTime();
  void RestoreOriginalTimeScale();

 private:
  const float _originalTimeScale;
  const Platform::Subscription _sceneLoaded;
};

}  // namespace Brannick
