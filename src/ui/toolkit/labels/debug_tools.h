#pragma once

#include <string>

namespace Brannick::Ui {

struct DebugTools {
  // For texts that only developers need, such as ids. Returns `text` if a developer has switched
  // such texts on, otherwise an empty string.
  static std::string ProcessDebugLabelString(std::string text);
};

}  // namespace Brannick::Ui
