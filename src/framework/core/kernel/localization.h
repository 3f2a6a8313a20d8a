#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "base/format.h"

namespace Ostrel::Core {

class ILocalization {
 public:
  virtual ~ILocalization() = default;
  // The text of the tag in the player's language, with the arguments in their places.
  virtual std::string Translate(std::string_view tag,
                                std::span<const Base::FormatArgument> args) = 0;
  // The text of the id, or the default when the language has none.
  virtual std::string Translate(uint32_t id, std::string_view defaultValue) = 0;
};

}  // namespace Ostrel::Core
