#include "platform/ui/image.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<Image, RawImage> registered;

constexpr float kPixelsPerUnit = 100;  // of sprites that are shown pixel for pixel

}  // namespace

void Image::SetNativeSize() {
  if (_sprite) {
    Rectangle().SetSize(_sprite->Part().Size() * (kPixelsPerUnit / _sprite->PixelsPerUnit()));
  }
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

void RawImage::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_texture, _part));
}

}  // namespace Platform
