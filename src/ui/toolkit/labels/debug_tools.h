#pragma once

#include <string>

namespace Brannick::Ui {

struct DebugTools {
  // Returns a text that only developers see on labels, such as an id. It is empty unless they have
  // switched such texts on.
  static std::string ProcessDebugLabelString(std::string text);
};

}  // namespace Brannick::Ui
