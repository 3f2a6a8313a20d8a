#pragma once

#include <filesystem>
#include <utility>

#include "platform/frame/runtime.h"
#include "platform/picture/painter.h"

namespace Platform {

// What the screen shows, for whoever looks at it: a window, a file, a report. Nothing is drawn as
// long as nobody asks.
class ScreenPicture : public RuntimeSystem {
 public:
  static ScreenPicture& Current() { return Runtime::Current().System<ScreenPicture>(); }

  // Draws the present state in that many pixels, unless nothing has changed since the last time.
  const Painter& Draw(int width, int height);
  // Holds all that has changed since this was called last.
  PixelArea TakeChange() { return std::exchange(_change, {}); }

  // As a PNG file, in the screen's own size or in another width. Throws std::runtime_error when
  // it can't be written.
  void Save(const std::filesystem::path& file, int width = 0);

 private:
  DisplayList _shown;
  Painter _painter;
  PixelArea _change;
};

}  // namespace Platform
