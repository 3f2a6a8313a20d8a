#pragma once

#include <string>
#include <string_view>

namespace Platform {

// Implemented by components whose state can be said in a word or a number, such as "1", "30%" or
// "off". This text is used to describe a screen in words, and to draw objects whose look isn't
// defined in a layout file.
class IReadable {
 public:
  // What Reading() returns for an object that the player has selected among others.
  static constexpr std::string_view kSelected = "selected";

  virtual ~IReadable() = default;
  // Returns an empty string if there is nothing to say.
  virtual std::string Reading() const = 0;
};

}  // namespace Platform
