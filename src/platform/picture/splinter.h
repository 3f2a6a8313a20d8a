#pragma once

#include "platform/picture/changed_area.h"
#include "platform/picture/surface.h"

namespace Platform {

// When tiles burst, hundreds of small rectangles fly about at once, each turned in its own way.
bool IsSplinter(const DrawnShape& shape);

// Far quicker than as an outline. The target has no alpha.
void DrawSplinter(const DrawnShape& shape, cairo_surface_t* target, const PixelArea& window);

}  // namespace Platform
