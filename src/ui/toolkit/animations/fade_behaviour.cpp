#include "ui/toolkit/animations/fade_behaviour.h"

#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/graphic.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<FadeBehaviour> registered;

}  // namespace

void FadeBehaviour::Fade(float alpha, float seconds, const Platform::Curve& curve,
                         Action onComplete) {
  _animation.Kill();
  _animation = Platform::Tweens::Alpha(*_graphic, alpha, seconds)
                   .SetOwner(*this)
                   .SetEase(curve)
                   .OnComplete(std::move(onComplete));
}

void FadeBehaviour::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_graphic));
  fields(FIELDS(_fadeInTime, _fadeInCurve, _fadeOutTime, _fadeOutCurve));
}

}  // namespace Brannick::Ui
