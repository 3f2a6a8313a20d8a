#pragma once

#include <filesystem>
#include <utility>

#include "platform/frame/runtime.h"
#include "platform/picture/painter.h"

namespace Platform {

// Draws the screen for a window, a file or a report, and only on request.
class ScreenPicture : public RuntimeSystem {
 public:
  static ScreenPicture& Current() { return Runtime::Current().System<ScreenPicture>(); }

  // Draws the screen in this size, unless nothing has changed since the last call.
  const Painter& Draw(int width, int height);
  // Returns the area that contains all changes since the last call.
  PixelArea TakeChange() { return std::exchange(_change, {}); }

  // Writes the screen to a PNG file, in its own size or with another width. Throws
  // std::runtime_error if the file can't be written.
  void Save(const std::filesystem::path& file, int width = 0);

 private:
  DisplayList _shown;
  Painter _painter;
  PixelArea _change;
};

}  // namespace Platform
