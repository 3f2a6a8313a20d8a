#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "base/format.h"

namespace Ostrel::Core::Utils::StringExtensions {

// Fills in a format string that isn't part of the code. If it doesn't match the arguments, returns
// a description of the error. Without arguments, returns the format string unchanged.
std::string SafeFormat(std::string_view format, std::span<const Base::FormatArgument> args);
inline std::string SafeFormat(std::string_view format,
                              std::initializer_list<Base::FormatArgument> args) {
  return SafeFormat(format, std::span(args.begin(), args.size()));
}

// For example, "ShowPanel" becomes "show_panel".
std::string ToUnderscore(std::string_view camelCase);

}  // namespace Ostrel::Core::Utils::StringExtensions
