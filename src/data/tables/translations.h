#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/tables/static/texts.h"

namespace Brannick::Tables {

// The text in the language of that code, such as "de". English where the language has none.
std::optional<std::string> TextIn(const StaticClientStringEntity& text, std::string_view language);

}  // namespace Brannick::Tables
