#include "platform/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"

namespace Platform {
namespace {

const Registered<Slider> registered;

}  // namespace

float Slider::Value() const {
  return _hasWholeNumbers ? std::round(_value) : _value;
}

float Slider::NormalizedValue() const {
  return _maxValue > _minValue ? (Value() - _minValue) / (_maxValue - _minValue) : 0;
}

void Slider::SetNormalizedValue(float value) {
  SetValue(Lerp(_minValue, _maxValue, value));
}

void Slider::SetMaxValue(float value) {
  _maxValue = value;
  Set(_value, true);
  Show();
}

float Slider::Clamp(float value) const {
  const float inside = std::min(std::max(value, _minValue), std::max(_minValue, _maxValue));
  return _hasWholeNumbers ? std::round(inside) : inside;
}

void Slider::Set(float value, bool isReported) {
  if (!IsNumber(value)) return Rectangle().Complain("Slider._value must be a finite number");
  const float next = Clamp(value);
  if (_value == next) return;
  _value = next;
  Show();
  if (isReported) _onValueChanged(next);
}

void Slider::Show() {
  const float end = NormalizedValue();
  if (_fill) _fill->SetAnchors({0, _fill->AnchorMin().Y}, {end, _fill->AnchorMax().Y});
  if (_handle) _handle->SetAnchors({end, _handle->AnchorMin().Y}, {end, _handle->AnchorMax().Y});
}

std::string Slider::Reading() const {
  if (!IsInteractable()) return Selectable::Reading();
  return std::to_string(std::lround(NormalizedValue() * 100)) + '%';
}

void Slider::Follow(const PointerEvent& event) {
  if (!IsUsable()) return;
  const RectTransform* area = &Rectangle();
  const Platform::Transform* const parent = _handle ? _handle->Parent() : nullptr;
  if (parent && parent->AsRectangle()) area = parent->AsRectangle();
  const Rect rect = area->Rect();
  const float distance = Camera::Main().ScreenPointToLocal(*area, event.Position).X - rect.X;
  SetNormalizedValue(rect.Width > 0 ? std::clamp(distance / rect.Width, 0.0F, 1.0F) : 0);
}

void Slider::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  Follow(event);
}

void Slider::OnDrag(PointerEvent& event) {
  Follow(event);
}

void Slider::OnEnabled() {
  Selectable::OnEnabled();
  _value = Clamp(_value);
  Show();
}

void Slider::OnAnimationApplied() {
  _value = Clamp(_value);
  Show();
}

void Slider::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_minValue, _maxValue, _value, _hasWholeNumbers, _fill, _handle, _onValueChanged));
  fields.Animated("value", _value);
  fields.Call("SetValue", &Slider::SetValue);
}

}  // namespace Platform
