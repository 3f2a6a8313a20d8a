#include "platform/theme/missing_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "base/text.h"
#include "platform/math/hue.h"
#include "platform/picture/drawing.h"
#include "platform/theme/caption.h"
#include "platform/theme/theme.h"

namespace Platform {
namespace {

constexpr float kCaptionPart = 0.2F;   // font size, relative to the picture's shorter side
constexpr float kInitialPart = 0.65F;  // font size if there is only room for one letter
constexpr float kCaptionMargin = 0.07F;
constexpr float kShapeMargin = 0.24F;
constexpr int kHueCount = 24;

// The colours of the battle and their shapes, which are regular polygons. 0 corners mean a circle.
struct ColoredShape {
  std::string_view Name;
  float Hue;
  float Value;
  int Corners;
  float Turn;    // in full turns
  float Radius;  // relative to the picture's shorter side
};
constexpr auto kColoredShapes =
    std::to_array<ColoredShape>({{"red", 0, 0.85F, 0, 0, 0.45F},
                                 {"green", 0.37F, 0.65F, 4, 0.125F, 0.57F},
                                 {"yellow", 0.12F, 0.88F, 4, 0, 0.5F},
                                 {"blue", 0.6F, 0.85F, 6, 0, 0.49F},
                                 {"purple", 0.78F, 0.8F, 3, 0.25F, 0.54F}});
constexpr std::string_view kTile = "tile";  // left out of the caption of a coloured shape

// Returns a hue for the name, the same on every machine.
float HueOf(std::string_view name) {
  uint32_t hash = 2166136261U;
  for (const char letter : name)
    hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619U;
  return static_cast<float>((hash ^ hash >> 15) % kHueCount) / kHueCount;
}

// Removes a colour from the name, and returns the shape of this colour, or null if there is none.
// Nothing remains of "Red Tile", so it has no caption.
const ColoredShape* TakeShape(std::string& name) {
  const ColoredShape* found = nullptr;
  std::string rest;
  for (size_t end = 0, start = 0; start < name.size(); start = end + 1) {
    end = std::min(name.find(' ', start), name.size());
    const std::string word = name.substr(start, end - start);
    const std::string lower = Base::ToLower(word);
    const auto shape = std::ranges::find(kColoredShapes, lower, &ColoredShape::Name);
    if (shape != kColoredShapes.end() && !found) {
      found = &*shape;
    } else if (lower != kTile) {
      rest += (rest.empty() ? "" : " ") + word;
    }
  }
  if (found) name = rest;
  return found;
}

void DrawShape(Drawing& drawing, const Rect& area, const ColoredShape& shape, const Color& tint,
               const ColorChange& change) {
  const float side = std::min(area.Width, area.Height);
  const float radius = side * shape.Radius;
  const Vector2 center = area.Center() - Vector2{0, shape.Corners == 3 ? radius / 5 : 0};
  const int count = shape.Corners > 0 ? shape.Corners : 24;
  std::array<Vector2, 24> corners;
  for (int i = 0; i < count; ++i) {
    const float angle = (shape.Turn + static_cast<float>(i) / static_cast<float>(count)) * 2 *
                        std::numbers::pi_v<float>;
    corners[static_cast<size_t>(i)] = center + Vector2{std::cos(angle), std::sin(angle)} * radius;
  }
  drawing.Add(
      Drawing::Shape{.Corners = std::span(corners).first(static_cast<size_t>(count)),
                     .Fill = change.Apply(HueColor(shape.Hue, 0.75F, shape.Value).ToColor()) * tint,
                     .RimWidth = radius * 0.08F,
                     .Rim = change.Apply(HueColor(shape.Hue, 0.38F, 0.9F).ToColor()) * tint});
}

}  // namespace

void DrawMissingPicture(Drawing& drawing, const Rect& area, std::string_view name,
                        const Color& tint, const ColorChange& change) {
  const float side = std::min(area.Width, area.Height);
  if (!(side > 0)) return;
  const Theme& theme = Theme::Current();
  std::string caption = ShownName(name);
  const ColoredShape* const shape = TakeShape(caption);
  if (shape) {
    DrawShape(drawing, area, *shape, tint, change);
  } else {
    const float scale = std::min(side / theme.PictureSize, 1.0F);
    const float hue = HueOf(name);
    Color rim = change.Apply(HueColor(hue, 0.35F, 0.75F).ToColor()) * tint;
    rim.A *= 0.8F;
    const Color top = change.Apply(HueColor(hue, 0.5F, 0.58F).ToColor()) * tint;
    const Color bottom = change.Apply(HueColor(hue, 0.5F, 0.42F).ToColor()) * tint;
    drawing.Add(Drawing::Box{.Area = area,
                             .Top = {top.R, top.G, top.B, 1},
                             .Bottom = {bottom.R, bottom.G, bottom.B, 1},
                             .Radius = theme.SmallRadius * scale,
                             .RimWidth = theme.RimWidth * scale,
                             .Rim = rim,
                             .Alpha = tint.A});
  }
  const bool isTiny = side < theme.TextSize * 1.5F && side > 1;
  if (isTiny) caption = Base::Part(caption, 0, 1);
  const float margin = side * (shape ? kShapeMargin : kCaptionMargin);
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
