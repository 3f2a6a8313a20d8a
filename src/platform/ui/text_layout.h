#pragma once

#include <array>
#include <vector>

#include "platform/ui/alignment.h"
#include "platform/ui/rich_text.h"

namespace Platform {

class Drawing;
class Font;

// How a text fills its place.
struct TextStyle {
  const Platform::Font* Font = nullptr;
  float Size = 0;
  Platform::Alignment Alignment = Platform::Alignment::MiddleCenter;
  bool Wraps = true;       // at the edge of its place
  float SmallestSize = 0;  // that it may shrink to; what doesn't fit then ends in "…". 0: never
};

// One character as it stands in its line.
struct TextCharacter {
  TextItem Item;
  int Line = 0;
  float Baseline = 0;
  std::array<Vector2, 4> Corners;  // lower left, upper left, upper right, lower right

  // Blanks take room, but there is nothing to see. What no longer fits has no size.
  bool IsVisible() const { return (Item.IsSprite() || !Item.IsSpace()) && Item.Size > 0; }
};

struct TextLine {
  size_t First = 0;
  size_t Count = 0;
  Rect Extent;
};

// A text in its lines.
class TextLayout {
 public:
  // The size that it needs when lines are at most so long.
  static Vector2 SizeWithin(const RichText& text, const TextStyle& style, float width);

  TextLayout() = default;
  TextLayout(const RichText& text, const TextStyle& style, const Rect& place);

  std::vector<TextCharacter> Characters;
  std::vector<TextLine> Lines;

  // The first of them. Inline sprites and links are shown too.
  void Draw(Drawing& drawing, const RichText& text, const Platform::Font& font, const Color& color,
            size_t count = SIZE_MAX) const;

 private:
  void DrawLinks(Drawing& drawing, const Color& color, size_t count) const;
};

}  // namespace Platform
