#pragma once

#include "platform/picture/surface.h"

namespace Platform {

// Scales a picture down to this size, but never up. Each pixel is the average of the area that it
// replaces. Cairo takes ten times as long for this.
Surface Shrink(Surface picture, int width, int height);

}  // namespace Platform
