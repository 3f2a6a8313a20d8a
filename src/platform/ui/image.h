#pragma once

#include "platform/effects/texture.h"
#include "platform/ui/graphic.h"

namespace Platform {

// Shows a sprite, or without one a rectangle of its colour.
class Image : public Graphic {
 public:
  const std::shared_ptr<Platform::Sprite>& Sprite() const { return _sprite; }
  void SetSprite(std::shared_ptr<Platform::Sprite> sprite) { _sprite = std::move(sprite); }

  void SetNativeSize() override;
  bool StaysInside() const override { return true; }
  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _sprite;
};

// Shows a texture or a part of it. The coordinates of the part are from 0 to 1.
class RawImage : public Graphic {
 public:
  const std::shared_ptr<Platform::Texture>& Texture() const { return _texture; }
  void SetTexture(std::shared_ptr<Platform::Texture> texture) { _texture = std::move(texture); }
  const Rect& Part() const { return _part; }
  void SetPart(const Rect& part) { _part = part; }

  void SetNativeSize() override;
  bool StaysInside() const override { return true; }
  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Texture> _texture;
  Rect _part{0, 0, 1, 1};
};

}  // namespace Platform
