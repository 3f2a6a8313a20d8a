#pragma once

#include "platform/picture/surface.h"

namespace Platform {

// As large as that where the picture is larger. Each pixel is what the picture has in its place, on
// average; cairo takes ten times as long for it.
Surface Shrink(Surface picture, int width, int height);

}  // namespace Platform
