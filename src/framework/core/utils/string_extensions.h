#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "base/format.h"

namespace Ostrel::Core::Utils::StringExtensions {

// Fills a format that comes from outside. When it does not fit its arguments, the text says so.
// Without arguments it stays as it is.
std::string SafeFormat(std::string_view format, std::span<const Base::FormatArgument> args);
inline std::string SafeFormat(std::string_view format,
                              std::initializer_list<Base::FormatArgument> args) {
  return SafeFormat(format, std::span(args.begin(), args.size()));
}

// "ShowPanel" becomes "show_panel".
std::string ToUnderscore(std::string_view camelCase);

}  // namespace Ostrel::Core::Utils::StringExtensions
