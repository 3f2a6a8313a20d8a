#pragma once

#include <string_view>

namespace Platform {

// The theme as it was packed when the program was built, for runs without packed files.
extern const std::string_view kThemeText;

}  // namespace Platform
