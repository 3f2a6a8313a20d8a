#pragma once

#include "platform/ui/ui_component.h"

namespace Platform {

// The descendants of this object are invisible and can't be touched outside its rectangle.
class RectMask : public UiComponent {};

}  // namespace Platform
