#pragma once

#include "platform/math/vector.h"

namespace Platform {

class Drawing;

// Draws a grey tile instead of a missing picture.
void DrawMissingPicture(Drawing& drawing, const Rect& area, const Color& tint);

}  // namespace Platform
