#pragma once

#include "platform/picture/display_list.h"
#include "platform/picture/surface.h"

namespace Platform {

// Paints a box in its own space. Ignores DrawnBox::Alpha.
void PaintBox(cairo_t* context, const DrawnBox& box);

// A path around the area, with rounded corners. Outline replaces the context's current path,
// AddOutline adds to it.
void Outline(cairo_t* context, const Rect& area, float radius);
void AddOutline(cairo_t* context, const Rect& area, float radius);

// Whether the whole box has a single colour, without a gradient, rim, shadow or other decoration.
bool HasOneColor(const DrawnBox& box);

}  // namespace Platform
