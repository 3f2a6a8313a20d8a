#pragma once

#include "platform/effects/renderer.h"
#include "platform/effects/texture.h"

namespace Platform {

// Shows a sprite in the world.
class SpriteRenderer : public Renderer {
 public:
  const std::shared_ptr<Platform::Sprite>& Sprite() const { return _sprite; }
  void SetSprite(std::shared_ptr<Platform::Sprite> sprite) { _sprite = std::move(sprite); }
  const Platform::Color& Color() const { return _color; }
  void SetColor(const Platform::Color& color) { _color = color; }

  // The area that the sprite covers in its own space.
  Rect Bounds() const;

  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _sprite;
  Platform::Color _color;
};

}  // namespace Platform
