#pragma once

#include "platform/picture/display_list.h"
#include "platform/picture/surface.h"

namespace Platform {

// Paints a box in its own space, all of it but its alpha.
void PaintBox(cairo_t* context, const DrawnBox& box);

// A path around the area, with round corners. The second one keeps what the path has already.
void Outline(cairo_t* context, const Rect& area, float radius);
void AddOutline(cairo_t* context, const Rect& area, float radius);

// Whether there is nothing but its area, in a single colour.
bool HasOneColor(const DrawnBox& box);

}  // namespace Platform
