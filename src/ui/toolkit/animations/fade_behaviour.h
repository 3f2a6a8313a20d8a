#pragma once

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class Graphic;
}

namespace Brannick::Ui {

// Fades a graphic. A new fade replaces the old one, whose callback is then never called.
class FadeBehaviour : public ExtendedBehaviour {
 public:
  using Action = Base::Callback<void()>;

  void FadeIn(Action onComplete = {}) { Fade(1, _fadeInTime, _fadeInCurve, std::move(onComplete)); }
  void FadeOut(Action onComplete = {}) {
    Fade(0, _fadeOutTime, _fadeOutCurve, std::move(onComplete));
  }

  void Describe(Platform::Fields& fields) override;

 private:
  void Fade(float alpha, float seconds, const Platform::Curve& curve, Action onComplete);

  Platform::Handle<Platform::Graphic> _graphic;
  float _fadeInTime = 1;
  Platform::Curve _fadeInCurve = Platform::Curve::Linear();
  float _fadeOutTime = 1;
  Platform::Curve _fadeOutCurve = Platform::Curve::Linear();

  // Set at run time, not by layouts.
  Platform::Tween _animation;
};

}  // namespace Brannick::Ui
