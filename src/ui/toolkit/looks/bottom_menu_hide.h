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

// Moves its object out of the way while this component is enabled, and back when it is disabled.
class BottomMenuHide : public ExtendedBehaviour {
 public:
  bool InstantHide() const { return _instantHide; }
  void SetInstantHide(bool isInstant) { _instantHide = isInstant; }

  // Returns the offset from the visible to the hidden position, in world space.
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

  // Set at run time, not by layouts.
  bool _instantHide = false;
  std::optional<Platform::Vector2> _shownPlace;  // set when the object first moves
  Platform::Tween _animation;
};

}  // namespace Brannick::Ui
