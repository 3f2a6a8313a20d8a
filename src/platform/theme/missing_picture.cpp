#include "platform/theme/missing_picture.h"

#include <algorithm>

#include "platform/picture/drawing.h"
#include "platform/theme/theme.h"

namespace Platform {

void DrawMissingPicture(Drawing& drawing, const Rect& area, const Color& tint) {
  const float side = std::min(area.Width, area.Height);
  if (!(side > 0)) return;
  const Theme& theme = Theme::Current();
  const float scale = std::min(side / theme.PictureSize, 1.0F);
  const Color opaque{tint.R, tint.G, tint.B, 1};
  drawing.Add(Drawing::Box{.Area = area,
                           .Top = theme.Grey.Top * opaque,
                           .Bottom = theme.Grey.Bottom * opaque,
                           .Radius = theme.SmallRadius * scale,
                           .RimWidth = theme.RimWidth * scale,
                           .Rim = theme.Ink,
                           .Alpha = tint.A});
}

}  // namespace Platform
