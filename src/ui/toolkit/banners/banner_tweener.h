#pragma once

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

// Slides a banner in from above, and out again.
class BannerTweener : public ExtendedBehaviour {
 public:
  using Action = Base::Callback<void()>;

  void ShowBanner(Action onShown);
  void HideBanner(Action onHidden);

  void Describe(Platform::Fields& fields) override;

 private:
  bool HasBanner() const;

  Platform::Handle<Platform::RectTransform> _startPos;
  Platform::Handle<Platform::RectTransform> _animatedTransform;
  float _slideDuration = 1;
  float _hideDelay = 1;
  float _slideDistance = 300;
  Platform::Curve _moveEaseOpen = Platform::Curve::Linear();
  Platform::Curve _moveEaseClose = Platform::Curve::Linear();

  // Set at run time, not by layouts.
  Platform::Tween _slide;
};

}  // namespace Brannick::Ui
