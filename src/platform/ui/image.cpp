#include "platform/ui/image.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"

namespace Platform {
namespace {

const Registered<Image, RawImage> registered;

// If a sprite's PixelsPerUnit() has this value, SetNativeSize makes each of its pixels one canvas
// unit large.
constexpr float kPixelsPerUnit = 100;

}  // namespace

void Image::SetNativeSize() {
  if (_sprite) {
    Rectangle().SetSize(_sprite->Part().Size() * (kPixelsPerUnit / _sprite->PixelsPerUnit()));
  }
}

void Image::Draw(Drawing& drawing) const {
  if (!_sprite) return Graphic::Draw(drawing);
  drawing.Add(*_sprite, Rectangle().Rect(), DrawnColor(), ColorChange().With(Material().get()));
}

void Image::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_sprite));
  fields.Call("SetSprite", &Image::SetSprite);
}

void RawImage::SetNativeSize() {
  if (!_texture) return;
  Rectangle().SetSize({static_cast<float>(_texture->Width()) * _part.Width,
                       static_cast<float>(_texture->Height()) * _part.Height});
}

void RawImage::Draw(Drawing& drawing) const {
  if (!_texture) return Graphic::Draw(drawing);
  const Vector2 size{static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
  drawing.Add(
      {.Area = Rectangle().Rect(),
       .Texture = _texture,
       .Part = {_part.X * size.X, _part.Y * size.Y, _part.Width * size.X, _part.Height * size.Y},
       .Tint = DrawnColor(),
       .Change = ColorChange().With(Material().get())});
}

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_texture, _part));
}

}  // namespace Platform
