#pragma once

#include <optional>
#include <string_view>

#include "platform/math/vector.h"

namespace Platform {

// "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA"; nothing when it is anything else.
std::optional<Color> ParseHexColor(std::string_view text);

}  // namespace Platform
