#pragma once

#include "platform/frame/runtime.h"

namespace Platform {

// Tells whether the program has waited before this frame because nothing moved on the screen. The
// length of such a frame says nothing about the speed of the device.
struct IdleWait final : RuntimeSystem {
  bool WasBeforeThisFrame = false;
};

}  // namespace Platform
