#pragma once

#include <string>

namespace Brannick::Ui {

struct DebugTools {
  // What only developers read on labels, such as ids: empty unless their option asks for it.
  static std::string ProcessDebugLabelString(std::string text);
};

}  // namespace Brannick::Ui
