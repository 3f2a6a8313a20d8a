#pragma once

#include "platform/picture/typeface.h"

namespace Platform {

// Returns the system's best typeface that has the letter, or null. Players write their names in
// more scripts than the game's own typefaces have.
const Typeface* SystemTypefaceWith(char32_t letter);

}  // namespace Platform
