#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/tables/static/texts.h"

namespace Brannick::Tables {

// The text in the language of that code, such as "de". English where the language has none.
std::optional<std::string> TextIn(const StaticClientStringEntity& text, std::string_view language);
// Whether it reads so in one of the languages.
bool IsTextOf(const StaticClientStringEntity& text, std::string_view shown);

}  // namespace Brannick::Tables
