#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

namespace Base {

// Thrown on access to an object that is gone, or by a reference that was never set.
class MissingReference : public std::runtime_error {
 public:
  // `place` says where the reference is, if the caller knows that.
  explicit MissingReference(std::string_view type, const std::string& place = {})
      : std::runtime_error("The " + std::string(type) + " doesn't exist" +
                           (place.empty() ? "" : ": " + place)) {}
};

}  // namespace Base
