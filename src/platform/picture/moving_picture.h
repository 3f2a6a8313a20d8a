#pragma once

#include "platform/effects/material.h"
#include "platform/math/affine.h"
#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"

namespace Platform {

// A picture that rotates, grows or flashes looks different in each frame, so its finished look
// isn't worth caching. Instead, the source is read for each pixel of the target.
struct MovingPicture {
  cairo_surface_t* Source = nullptr;
  PixelArea Visible;  // the part of the source that isn't transparent
  Affine Place;  // maps the source's pixels to those of the target
  Color Tint;
  ColorChange Change;
  bool HasSharpEdges = false;  // otherwise the edges fade out
};

// Draws only the pixels in `area`. They look the same as if the whole window were drawn.
void Draw(const MovingPicture& picture, cairo_surface_t* target, const PixelArea& window,
          const PixelArea& area);

}  // namespace Platform
