#include "platform/ui/graphic.h"

#include "platform/animation/tween.h"
#include "platform/effects/material.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/ray_casts.h"

namespace Platform {
namespace {

const Registered<Graphic, InvisibleGraphic> registered;

}  // namespace

Graphic::Graphic() = default;
Graphic::~Graphic() = default;

void Graphic::CrossFadeColor(const Platform::Color& tint, float seconds, bool ignoresTimeScale,
                             bool usesAlpha) {
  Platform::Color end = tint;
  if (!usesAlpha) end.A = _tint.A;
  if (_fade) _fade->Kill();
  _fade = nullptr;
  if (end == _tint) return;
  if (!(seconds > 0) || !IsActiveAndEnabled()) return SetTint(end);
  _fade = std::make_unique<Tween>(
      Tween::Property(*this, &Graphic::Tint, &Graphic::SetTint, end, seconds));
  _fade->SetEase(Ease::Linear).SetUnscaled(ignoresTimeScale);
}

void Graphic::CrossFadeAlpha(float alpha, float seconds, bool ignoresTimeScale) {
  CrossFadeColor({_tint.R, _tint.G, _tint.B, alpha}, seconds, ignoresTimeScale, true);
}

Color Graphic::ShownColor() const {
  Platform::Color shown = DrawnColor();
  shown.A *= CanvasGroup::On(Object()).Alpha;
  return shown;
}

void Graphic::Draw(Drawing& drawing) const {
  drawing.Add(Rectangle().Rect(), DrawnColor());
}

void Graphic::OnEnabled() {
  RayCasts::Current().Add(*this);
}

void Graphic::OnDisabled() {
  RayCasts::Current().Remove(*this);
}

void Graphic::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_color, _material, _isRayCastTarget));
  fields.Animated("color", _color);
  fields.Call("SetColor", &Graphic::SetColor);
  fields.Call("SetNativeSize", &Graphic::SetNativeSize);
}

}  // namespace Platform
