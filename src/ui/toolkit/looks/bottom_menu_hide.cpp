#include "ui/toolkit/looks/bottom_menu_hide.h"

#include "platform/animation/tweens.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<BottomMenuHide> registered;

}  // namespace

// If there is no `_hiddenPosition`, the object moves down by its own height.
Platform::Vector3 BottomMenuHide::PosOffset() const {
  const auto& self = *Transform().AsRectangle();
  if (_hiddenPosition) return _hiddenPosition->Position() - self.Position();
  return self.ToWorld({0, -self.Height()}) - self.Position();
}

// The positions are stored relative to the anchors, because the shape of the screen may change
// before the object moves again.
void BottomMenuHide::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  auto& self = *Transform().AsRectangle();
  if (!_shownPlace) _shownPlace = self.AnchoredPosition();
  const Platform::Vector2 now = self.AnchoredPosition();
  self.SetPosition(self.Position() + PosOffset());
  const Platform::Vector2 way = self.AnchoredPosition() - now;
  self.SetAnchoredPosition(now);
  MoveTo(*_shownPlace + way);
}

void BottomMenuHide::CustomOnDisable() {
  ExtendedBehaviour::CustomOnDisable();
  if (_shownPlace) MoveTo(*_shownPlace);
}

void BottomMenuHide::MoveTo(Platform::Vector2 place) {
  auto& self = *Transform().AsRectangle();
  _animation.Kill();
  if (_instantHide) return self.SetAnchoredPosition(place);
  _animation =
      Platform::Tweens::AnchoredPosition(self, place, _animationDuration).SetEase(_animationCurve);
}

void BottomMenuHide::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Optional(FIELDS(_hiddenPosition));
  fields(FIELDS(_animationDuration, _animationCurve));
}

}  // namespace Brannick::Ui
