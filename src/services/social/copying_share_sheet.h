#pragma once

#include <string>

#include "framework/services/ports/share_sheet.h"

namespace Brannick {

// For devices without a sheet of their own: the text is copied, and the player told to paste it.
class CopyingShareSheet final : public Ostrel::Vantic::Ports::IShareSheet {
 public:
  using Copy = bool (*)(const std::string& text);  // false when it can't

  explicit CopyingShareSheet(Copy copy) : _copy(copy) {}
  void Open(const Ostrel::Vantic::Ports::SharedText& text) override;

 private:
  const Copy _copy;
};

}  // namespace Brannick
