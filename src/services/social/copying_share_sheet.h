#pragma once

#include <string>

#include "framework/services/ports/share_sheet.h"

namespace Brannick {

// For devices without their own share sheet. Copies the text, and tells the player to paste it.
class CopyingShareSheet final : public Ostrel::Vantic::Ports::IShareSheet {
 public:
  using Copy = bool (*)(const std::string& text);  // returns false if it fails

  explicit CopyingShareSheet(Copy copy) : _copy(copy) {}
  void Open(const Ostrel::Vantic::Ports::SharedText& text) override;

 private:
  const Copy _copy;
};

}  // namespace Brannick
