#pragma once

#include "platform/ui/graphic.h"

namespace Ostrel::Vantic {

// An invisible area that takes touches.
class EmptyGraphics : public Platform::InvisibleGraphic {};

}  // namespace Ostrel::Vantic
