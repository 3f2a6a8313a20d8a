#pragma once

#include "base/enum_names.h"
#include "platform/effects/texture.h"
#include "platform/ui/graphic.h"

namespace Platform {

// Shows a sprite, or without one a rectangle of its colour.
class Image : public Graphic {
 public:
  const std::shared_ptr<Platform::Sprite>& Sprite() const { return _sprite; }
  void SetSprite(std::shared_ptr<Platform::Sprite> sprite) { _sprite = std::move(sprite); }

  // How much of it is shown, from 0 to 1, for bars and clocks.
  float FillAmount() const { return _fillAmount; }
  void SetFillAmount(float amount);
  bool PreservesAspect() const { return _preservesAspect; }
  void SetPreservesAspect(bool preserves) { _preservesAspect = preserves; }

  void SetNativeSize() override;
  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Sprite> _sprite;
  float _fillAmount = 1;
  bool _preservesAspect = false;
};

// Shows a texture, or the part of it that lies in a rectangle from 0 to 1.
class RawImage : public Graphic {
 public:
  const std::shared_ptr<Platform::Texture>& Texture() const { return _texture; }
  void SetTexture(std::shared_ptr<Platform::Texture> texture) { _texture = std::move(texture); }
  const Rect& Part() const { return _part; }
  void SetPart(const Rect& part) { _part = part; }

  void SetNativeSize() override;
  void Describe(Fields& fields) override;

 private:
  std::shared_ptr<Platform::Texture> _texture;
  Rect _part{0, 0, 1, 1};
};

}  // namespace Platform
