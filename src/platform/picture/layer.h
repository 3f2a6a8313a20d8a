#pragma once

#include <variant>

#include "platform/picture/moving_picture.h"
#include "platform/picture/shape_painter.h"
#include "platform/picture/typeface.h"

namespace Platform {

// Pixels that are there as they shall be seen. Their middle column stands for all that lack.
struct RestingPicture {
  cairo_surface_t* Source = nullptr;
  PixelArea Place;
  float Alpha = 1;
  PixelArea Solid = {};  // the part of its place where only the alpha lets something through
};

struct PlainArea {
  PixelArea Place;
  Platform::Color Color;
};

struct PlacedLetter {
  const LetterMask* Mask = nullptr;
  int Left = 0;
  int Top = 0;
  Platform::Color Color;
};

// One of the things that lie over each other in a picture, with all that it takes to put its pixels
// down: several threads can do so at once, each in another area.
struct Layer {
  PixelArea Window;  // it isn't seen outside
  std::variant<RestingPicture, PlainArea, MovingPicture, const DrawnShape*, PlacedLetter> What;

  // Where nothing below is seen.
  PixelArea Solid() const;
};

class LayerPainter {
 public:
  void Draw(const Layer& layer, cairo_surface_t* target, const PixelArea& area);

 private:
  ShapePainter _shapes;
};

}  // namespace Platform
