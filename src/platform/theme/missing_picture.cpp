#include "platform/theme/missing_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/text.h"
#include "platform/picture/drawing.h"
#include "platform/theme/caption.h"
#include "platform/theme/theme.h"

namespace Platform {
namespace {

constexpr float kSaturation = 0.34F;
constexpr float kTopLightness = 0.43F;
constexpr float kBottomLightness = 0.31F;
constexpr float kCaptionPart = 0.2F;   // of the picture's shorter side
constexpr float kInitialPart = 0.65F;  // of its first letter, when there is no room for more
constexpr float kCaptionMargin = 0.07F;
constexpr int kHues = 24;

// The colours of the battle, as corners on a circle. None is a round tile.
struct ColoredShape {
  std::string_view Name;
  float Hue;
  int Corners;
  float Turn;  // in parts of the whole
};
constexpr auto kColoredShapes = std::to_array<ColoredShape>({{"red", 0, 0, 0},
                                                             {"green", 0.36F, 4, 0.125F},
                                                             {"yellow", 0.13F, 4, 0},
                                                             {"blue", 0.6F, 6, 0},
                                                             {"purple", 0.78F, 3, 0.25F}});

Color FromHue(float hue, float saturation, float lightness) {
  const auto channel = [&](float shift) {
    const float place = std::fmod(shift + hue * 12, 12.0F);
    const float reach = saturation * std::min(lightness, 1 - lightness);
    return lightness - reach * std::max(-1.0F, std::min({place - 3, 9 - place, 1.0F}));
  };
  return {channel(0), channel(8), channel(4), 1};
}

// The same on every machine.
float HueOf(std::string_view name) {
  uint32_t hash = 2166136261U;
  for (const char letter : name)
    hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619U;
  return static_cast<float>((hash ^ hash >> 15) % kHues) / kHues;
}

const ColoredShape* FindShape(std::string_view name) {
  const std::string lower = Base::ToLower(name);
  for (const ColoredShape& shape : kColoredShapes) {
    if (lower.find(shape.Name) != std::string::npos) return &shape;
  }
  return nullptr;
}

void DrawShape(Drawing& drawing, const Rect& area, const ColoredShape& shape, const Color& tint,
               const ColorChange& change) {
  const float radius = std::min(area.Width, area.Height) * 0.46F;
  const int count = shape.Corners > 0 ? shape.Corners : 24;
  std::array<Vector2, 24> corners;
  for (int i = 0; i < count; ++i) {
    const float angle = (shape.Turn + static_cast<float>(i) / static_cast<float>(count)) * 2 *
                        std::numbers::pi_v<float>;
    corners[static_cast<size_t>(i)] =
        area.Center() + Vector2{std::cos(angle), std::sin(angle)} * radius;
  }
  drawing.Add(Drawing::Shape{.Corners = std::span(corners).first(static_cast<size_t>(count)),
                             .Fill = change.Of(FromHue(shape.Hue, 0.6F, 0.5F)) * tint,
                             .RimWidth = radius * 0.08F,
                             .Rim = change.Of(FromHue(shape.Hue, 0.6F, 0.72F)) * tint});
}

}  // namespace

void DrawMissingPicture(Drawing& drawing, const Rect& area, std::string_view name,
                        const Color& tint, const ColorChange& change) {
  const float side = std::min(area.Width, area.Height);
  if (!(side > 0)) return;
  const Theme& theme = Theme::Current();
  if (const ColoredShape* const shape = FindShape(name)) {
    DrawShape(drawing, area, *shape, tint, change);
  } else {
    const float scale = std::min(side / theme.PictureSize, 1.0F);
    const float hue = HueOf(name);
    Color rim = change.Of(FromHue(hue, kSaturation, 0.62F)) * tint;
    rim.A *= 0.8F;
    const Color top = change.Of(FromHue(hue, kSaturation, kTopLightness)) * tint;
    const Color bottom = change.Of(FromHue(hue, kSaturation, kBottomLightness)) * tint;
    drawing.Add(Drawing::Box{.Area = area,
                             .Top = {top.R, top.G, top.B, 1},
                             .Bottom = {bottom.R, bottom.G, bottom.B, 1},
                             .Radius = theme.SmallRadius * scale,
                             .RimWidth = theme.RimWidth * scale,
                             .Rim = rim,
                             .Alpha = tint.A});
  }
  const bool isTiny = side < theme.TextSize * 1.5F && side > 1;
  std::string caption = ShownName(name);
  if (isTiny) caption = Base::Part(caption, 0, 1);
  const float margin = side * kCaptionMargin;
  const float size = std::min(side * (isTiny ? kInitialPart : kCaptionPart), theme.TextSize);
  Color color = theme.Text;
  color.A = 0.9F * tint.A;
  Caption{.Text = caption,
          .Place = {area.X + margin, area.Y + margin, area.Width - 2 * margin,
                    area.Height - 2 * margin},
          .Size = size,
          .SmallestSize = size * 0.6F,
          .Color = color}
      .Draw(drawing);
}

}  // namespace Platform
