#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/tables/static/texts.h"

namespace Brannick::Tables {

// The text in the language with this code, such as "de". English if there is no translation.
std::optional<std::string> TextIn(const StaticClientStringEntity& text, std::string_view language);
// Whether `shown` is this text in any of the languages.
bool IsTextOf(const StaticClientStringEntity& text, std::string_view shown);

}  // namespace Brannick::Tables
