#pragma once

#include <optional>
#include <string_view>

#include "platform/math/vector.h"

namespace Platform {

// Parses "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA". Returns nullopt for anything else.
std::optional<Color> ParseHexColor(std::string_view text);

}  // namespace Platform
