#pragma once

#include <string>

namespace Brannick {

struct AlertContent {
  std::string Message;  // in the player's language

  bool IsSame(const AlertContent& other) const { return Message == other.Message; }
};

// Shows short messages that rise over the screen and fade.
class IAlertManager {
 public:
  virtual ~IAlertManager() = default;
  // Does nothing if the same message is being shown already.
  virtual void Show(const AlertContent& content) = 0;
};

}  // namespace Brannick
