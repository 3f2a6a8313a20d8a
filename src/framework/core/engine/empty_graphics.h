#pragma once

#include "platform/ui/graphic.h"

namespace Ostrel::Vantic {

// A place that can be touched but not seen.
class EmptyGraphics : public Platform::InvisibleGraphic {};

}  // namespace Ostrel::Vantic
