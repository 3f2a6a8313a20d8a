#pragma once

#include <string>

namespace Ostrel::Vantic::SharingUtils {

struct Message {
  std::string Title;
  std::string Text;
};

// Lets the player send the message to others, with an application of his choice.
void ShareText(const Message& message);

}  // namespace Ostrel::Vantic::SharingUtils
