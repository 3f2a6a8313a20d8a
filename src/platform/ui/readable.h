#pragma once

#include <string>

namespace Platform {

// Implemented by components that stand for something that can be said in a word or a number, such
// as "1", "30%" or "off". What shows a screen as text, or before anybody has drawn it, asks them.
class IReadable {
 public:
  virtual ~IReadable() = default;
  // Empty when there is nothing to say.
  virtual std::string Reading() const = 0;
};

}  // namespace Platform
