#pragma once

#include <cairo.h>

#include <cstdint>
#include <memory>

#include "platform/math/affine.h"
#include "platform/math/vector.h"

namespace Platform {

struct FreeCairo {
  void operator()(cairo_t* context) const { cairo_destroy(context); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
};
using Surface = std::unique_ptr<cairo_surface_t, FreeCairo>;
using SurfaceContext = std::unique_ptr<cairo_t, FreeCairo>;
using SurfacePattern = std::unique_ptr<cairo_pattern_t, FreeCairo>;

// Creates a transparent surface.
Surface MakeSurface(int width, int height);
uint32_t* RowOf(cairo_surface_t* surface, int y);

void SetSource(cairo_t* context, const Color& color, float alpha = 1);
// Sets the space of everything that is drawn later. `place` maps it to pixels.
void SetPlace(cairo_t* context, const Affine& place);

}  // namespace Platform
