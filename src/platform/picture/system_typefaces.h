#pragma once

#include "platform/picture/typeface.h"

namespace Platform {

// Returns the best typeface of the system that has the letter, or null. The game has no typefaces
// of its own for all the scripts in which players write their names.
const Typeface* SystemTypefaceWith(char32_t letter);

}  // namespace Platform
