#include "platform/picture/screen_picture.h"

#include <cmath>
#include <fstream>

#include "platform/picture/screen_lister.h"
#include "platform/ui/screen_view.h"

namespace Platform {

const Painter& ScreenPicture::Draw(int width, int height) {
  DisplayList list = ScreenLister(width, height).List();
  const std::vector<PixelArea> changes = FindChanges(_shown, list);
  for (const PixelArea& each : changes)
    _change = _change.With(each);
  _change = _change.Within({0, 0, width, height});
  _shown = std::move(list);
  if (!changes.empty()) _painter.Paint(_shown, changes);
  return _painter;
}

void ScreenPicture::Save(const std::filesystem::path& file, int width) {
  const Vector2 screen = ScreenView::Current().ScreenSize();
  if (width <= 0) width = static_cast<int>(screen.X);
  const float height = std::round(static_cast<float>(width) * screen.Y / screen.X);
  const std::vector<uint8_t> bytes =
      EncodePng(Draw(width, std::max(static_cast<int>(height), 1)).Image());
  std::ofstream stream(file, std::ios::binary);
  stream.write(reinterpret_cast<const char*>(bytes.data()),
               static_cast<std::streamsize>(bytes.size()));
  stream.close();
  if (!stream) throw std::runtime_error("Can't write the picture " + file.string());
}

}  // namespace Platform
