#include "platform/ui/sprite_renderer.h"

#include "platform/class_info.h"
#include "platform/fields.h"

namespace Platform {
namespace {

const Registered<SpriteRenderer> registered;

}  // namespace

Rect SpriteRenderer::Bounds() const {
  if (!_sprite) return {};
  const Vector2 size = _sprite->Part().Size() / _sprite->PixelsPerUnit();
  const Vector2 pivot{_isFlippedX ? 1 - _sprite->Pivot().X : _sprite->Pivot().X,
                      _isFlippedY ? 1 - _sprite->Pivot().Y : _sprite->Pivot().Y};
  return {-size.X * pivot.X, -size.Y * pivot.Y, size.X, size.Y};
}

void SpriteRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields(FIELDS(_sprite, _color, _isFlippedX, _isFlippedY));
  fields.Animated("color", _color);
}

}  // namespace Platform
