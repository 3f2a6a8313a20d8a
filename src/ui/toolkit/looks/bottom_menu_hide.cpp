#include "ui/toolkit/looks/bottom_menu_hide.h"

#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BottomMenuHide> registered;

}  // namespace

// Without a marker it sinks by its own height.
Platform::Vector3 BottomMenuHide::PosOffset() const {
  const Platform::Transform& self = Transform();
  if (_hiddenPosition) return _hiddenPosition->Position() - self.Position();
  const auto* const rectangle = self.AsRectangle();
  const float height = rectangle ? rectangle->Height() : 0;
  return self.ToWorld({0, -height}) - self.Position();
}

void BottomMenuHide::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  if (!std::exchange(_hasMoved, true)) {
    Platform::Transform& self = Transform();
    _shownPlace = self.LocalPosition();
    self.SetPosition(self.Position() + PosOffset());
    _hiddenPlace = self.LocalPosition();
    self.SetLocalPosition(_shownPlace);
  }
  MoveTo(_hiddenPlace);
}

void BottomMenuHide::CustomOnDisable() {
  ExtendedBehaviour::CustomOnDisable();
  MoveTo(_shownPlace);
}

void BottomMenuHide::MoveTo(const Platform::Vector3& position) {
  _animation.Kill();
  if (_instantHide) return Transform().SetLocalPosition(position);
  _animation = Platform::Tweens::LocalPosition(Transform(), position, _animationDuration)
                   .SetEase(_animationCurve);
}

void BottomMenuHide::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_hiddenPosition));
  fields(FIELDS(_animationDuration, _animationCurve));
}

}  // namespace Brannick::Ui
