#pragma once

#include <string>
#include <string_view>

namespace Platform {

// Implemented by components that stand for something that can be said in a word or a number, such
// as "1", "30%" or "off". What shows a screen as text, or before anybody has drawn it, asks them.
class IReadable {
 public:
  // Of what the player has chosen among others.
  static constexpr std::string_view kSelected = "selected";

  virtual ~IReadable() = default;
  // Empty when there is nothing to say.
  virtual std::string Reading() const = 0;
};

}  // namespace Platform
