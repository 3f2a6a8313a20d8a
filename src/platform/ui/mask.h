#pragma once

#include "platform/ui/ui_component.h"

namespace Platform {

// What is below it is neither seen nor touched outside of its rectangle.
class RectMask : public UiComponent {};

}  // namespace Platform
