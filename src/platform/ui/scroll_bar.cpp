#include "platform/ui/scroll_bar.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<ScrollBar> registered;

}  // namespace

void ScrollBar::SetSize(float size) {
  if (!IsNumber(size)) return Rectangle().Complain("ScrollBar._size must be a finite number");
  _size = std::clamp(size, 0.0F, 1.0F);
  Show();
}

void ScrollBar::SetDirection(SlideDirection direction) {
  _direction = direction;
  Show();
}

void ScrollBar::Set(float value, bool isReported) {
  if (!IsNumber(value)) return Rectangle().Complain("ScrollBar._value must be a finite number");
  const float next = std::clamp(value, 0.0F, 1.0F);
  if (_value == next) return;
  _value = next;
  Show();
  if (isReported) _onValueChanged(next);
}

void ScrollBar::Show() {
  const float begin = _value * (1 - _size);
  if (_handle) TieTo(*_handle, _direction, begin, begin + _size);
}

float ScrollBar::FractionAt(Vector2 screen) const {
  const Platform::Transform* const parent = _handle ? _handle->Parent() : nullptr;
  const RectTransform* const area = parent ? parent->AsRectangle() : nullptr;
  return Platform::FractionAt(area ? *area : Rectangle(), _direction, screen);
}

// If the drag starts on the handle, the touched point of the handle stays under the pointer.
// Otherwise the middle of the handle moves to the pointer.
void ScrollBar::OnBeginDrag(PointerEvent& event) {
  const float begin = _value * (1 - _size);
  const float grip = FractionAt(event.PressPosition) - begin;
  _gripOffset = grip >= 0 && grip <= _size ? grip : _size / 2;
}

void ScrollBar::OnDrag(PointerEvent& event) {
  if (!IsUsable() || _size >= 1) return;
  SetValue((FractionAt(event.Position) - _gripOffset) / (1 - _size));
}

void ScrollBar::OnEnabled() {
  Selectable::OnEnabled();
  Show();
}

void ScrollBar::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_value, _size, _direction, _handle, _onValueChanged));
  fields.Call("SetValue", &ScrollBar::SetValue);
}

}  // namespace Platform
