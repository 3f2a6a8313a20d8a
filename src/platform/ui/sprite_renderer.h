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
  bool IsFlippedX() const { return _isFlippedX; }
  void SetFlippedX(bool isFlipped) { _isFlippedX = isFlipped; }
  bool IsFlippedY() const { return _isFlippedY; }
  void SetFlippedY(bool isFlipped) { _isFlippedY = isFlipped; }

  // What it covers in its own space.
  Rect Bounds() const;

  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _sprite;
  Platform::Color _color;
  bool _isFlippedX = false;
  bool _isFlippedY = false;
};

}  // namespace Platform
