#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Base {

// Somebody asked something of an object that is gone or was never set.
class MissingReference : public std::runtime_error {
 public:
  // Whoever knows it says where the reference is.
  explicit MissingReference(std::string_view type, const std::string& place = {})
      : std::runtime_error("The " + std::string(type) + " that is asked for is missing" +
                           (place.empty() ? "" : ": " + place)) {}
};

}  // namespace Base
