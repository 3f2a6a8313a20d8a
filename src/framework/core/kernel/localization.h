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
  // Returns the tag's text in the player's language, with the arguments filled in.
  virtual std::string Translate(std::string_view tag,
                                std::span<const Base::FormatArgument> args) = 0;
  // Returns the text with this id, or the default if the language doesn't have it.
  virtual std::string Translate(uint32_t id, std::string_view defaultValue) = 0;
};

}  // namespace Ostrel::Core
