#pragma once

#include <string>

namespace Ostrel::Vantic::Ports {

struct SharedText {
  std::string Type;  // MIME type: "text/plain"
  std::string Subject;
  std::string Title;
  std::string Text;
};

// Lets the player choose an application that sends the text to others.
class IShareSheet {
 public:
  virtual ~IShareSheet() = default;
  virtual void Open(const SharedText& text) = 0;
};

}  // namespace Ostrel::Vantic::Ports
