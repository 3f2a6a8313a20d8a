#pragma once

#include <variant>

#include "platform/picture/moving_picture.h"
#include "platform/picture/shape_painter.h"
#include "platform/picture/typeface.h"

namespace Platform {

// A finished picture, which is copied to `Place`. If `Place` is wider than the picture, the
// picture's middle column is repeated.
struct RestingPicture {
  cairo_surface_t* Source = nullptr;
  PixelArea Place;
  float Alpha = 1;
  PixelArea Solid = {};  // the part of the place that is opaque if Alpha is 1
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

// One layer of a picture, with everything that is needed to draw it. Several threads can draw it at
// the same time, each in another area.
struct Layer {
  PixelArea Window;  // the layer is invisible outside this area
  std::variant<RestingPicture, PlainArea, MovingPicture, const DrawnShape*, PlacedLetter> What;

  // Returns the area in which this layer hides everything below it.
  PixelArea Solid() const;
};

class LayerPainter {
 public:
  void Draw(const Layer& layer, cairo_surface_t* target, const PixelArea& area);

 private:
  ShapePainter _shapes;
};

}  // namespace Platform
