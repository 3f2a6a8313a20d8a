#pragma once

#include <optional>

#include "app/contract/extended_behaviour.h"
#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"

namespace Platform {
class RectTransform;
}

namespace Brannick::Ui {

// Moves its object out of the way while it is enabled, and back afterwards.
class BottomMenuHide : public ExtendedBehaviour {
 public:
  bool InstantHide() const { return _instantHide; }
  void SetInstantHide(bool isInstant) { _instantHide = isInstant; }

  // In the world, from where the object is shown to where it is hidden.
  Platform::Vector3 PosOffset() const;

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomOnEnable() override;
  void CustomOnDisable() override;

 private:
  void MoveTo(Platform::Vector2 place);

  Platform::Handle<Platform::RectTransform> _hiddenPosition;
  float _animationDuration = 0.5F;
  Platform::Curve _animationCurve = Platform::Curve::Linear();

  // At run time.
  bool _instantHide = false;
  std::optional<Platform::Vector2> _shownPlace;  // once it has moved
  Platform::Tween _animation;
};

}  // namespace Brannick::Ui
