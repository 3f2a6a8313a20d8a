#pragma once

#include "platform/effects/material.h"
#include "platform/math/affine.h"
#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"

namespace Platform {

// A picture that turns, grows or flashes looks different in each frame. So nothing is made of it to
// be kept: it is read where it lies, at the place of each pixel.
struct MovingPicture {
  cairo_surface_t* Source = nullptr;
  Affine Place;  // from the source's pixels to those of the target
  Color Tint;
  ColorChange Change;
  bool HasSharpEdges = false;  // so that the pixels at the rim reach to the end
};

// The target has no alpha. Only the area is drawn, and looks as it does in the whole window.
void Draw(const MovingPicture& picture, cairo_surface_t* target, const PixelArea& window,
          const PixelArea& area);

}  // namespace Platform
