#include "platform/ui/sprite_renderer.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"

namespace Platform {
namespace {

const Registered<SpriteRenderer> registered;

}  // namespace

Rect SpriteRenderer::Bounds() const {
  if (!_sprite) return {};
  const Vector2 size = _sprite->Part().Size() / _sprite->PixelsPerUnit();
  const Vector2 pivot = _sprite->Pivot();
  return {-size.X * pivot.X, -size.Y * pivot.Y, size.X, size.Y};
}

void SpriteRenderer::Draw(Drawing& drawing) const {
  if (_sprite) drawing.Add(*_sprite, Bounds(), _color, Change());
}

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields(FIELDS(_sprite, _color));
  fields.Animated("color", _color);
}

}  // namespace Platform
