#include "platform/picture/drawing.h"

#include "platform/effects/texture.h"
#include "platform/theme/missing_picture.h"

namespace Platform {

void Drawing::Add(const Box& box) {
  AddItem(DrawnBox{.Place = _place,
                   .Area = box.Area,
                   .Radius = box.Radius,
                   .Top = box.Top,
                   .Bottom = box.Bottom,
                   .RimWidth = box.RimWidth,
                   .Rim = box.Rim,
                   .Shadow = box.Shadow,
                   .Drop = box.Drop,
                   .Light = box.Light,
                   .Lip = box.Lip,
                   .Line = box.Line,
                   .Alpha = box.Alpha * _alpha});
}

void Drawing::Add(const Picture& picture) {
  DrawnPicture drawn{.Place = _place,
                     .Area = picture.Area,
                     .Texture = picture.Texture,
                     .Part = picture.Part,
                     .Tint = picture.Tint,
                     .Change = picture.Change};
  drawn.Tint.A *= _alpha;
  AddItem(std::move(drawn));
}

void Drawing::Add(const Sprite& sprite, const Rect& area, const Color& tint,
                  const ColorChange& change) {
  if (!sprite.Texture()) return DrawMissingPicture(*this, area, tint);
  Add({.Area = area,
       .Texture = sprite.Texture(),
       .Part = sprite.Part(),
       .Tint = tint,
       .Change = change});
}

void Drawing::Add(const Shape& shape) {
  const float scale = _place.X.Length();
  DrawnShape drawn{.Fill = shape.Fill, .RimWidth = shape.RimWidth * scale, .Rim = shape.Rim};
  drawn.Corners.reserve(shape.Corners.size());
  for (const Vector2 corner : shape.Corners)
    drawn.Corners.push_back(_place(corner));
  if (shape.FadesWithin != Vector2{}) {
    drawn.Fades =
        _place * Affine{{shape.FadesWithin.X, 0}, {0, shape.FadesWithin.Y}, shape.Corners.front()};
  }
  drawn.Fill.A *= _alpha;
  drawn.Rim.A *= _alpha;
  AddItem(std::move(drawn));
}

// Consecutive letters with the same clip belong to one text.
void Drawing::Add(const Letter& letter) {
  const auto place = static_cast<uint32_t>(_list.Letters.size());
  DrawnLetter& drawn =
      _list.Letters.emplace_back(DrawnLetter{letter.Face, letter.Glyph, letter.Stroke,
                                             letter.Outline, _place * letter.Place, letter.Color});
  drawn.Color.A *= _alpha;
  if (_isTextOpen && _list.Items.back().Clip == _clip) {
    ++std::get<DrawnText>(_list.Items.back().What).Count;
    return;
  }
  AddItem(DrawnText{place, 1});
  _isTextOpen = true;
}

}  // namespace Platform
