#pragma once

#include <cairo.h>

#include <memory>

namespace Platform {

struct FreeCairo {
  void operator()(cairo_t* context) const { cairo_destroy(context); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(cairo_pattern_t* pattern) const { cairo_pattern_destroy(pattern); }
};
using Surface = std::unique_ptr<cairo_surface_t, FreeCairo>;
using SurfaceContext = std::unique_ptr<cairo_t, FreeCairo>;
using SurfacePattern = std::unique_ptr<cairo_pattern_t, FreeCairo>;

}  // namespace Platform
