#pragma once

#include <array>
#include <vector>

#include "platform/ui/alignment.h"
#include "platform/ui/rich_text.h"

namespace Platform {

class Drawing;
class Font;

// How a text is arranged in its rectangle.
struct TextStyle {
  const Platform::Font* Font = nullptr;
  float Size = 0;
  Platform::Alignment Alignment = Platform::Alignment::MiddleCenter;
  bool Wraps = true;  // whether lines break at the edge of the rectangle
  // If the text doesn't fit, its letters shrink down to this size. If it still doesn't fit, it is
  // cut off and ends with "…". 0 means that neither happens.
  float SmallestSize = 0;
};

// A character with its position, in the same space as the rectangle of the text.
struct TextCharacter {
  TextItem Item;
  int Line = 0;
  float Baseline = 0;
  std::array<Vector2, 4> Corners;  // lower left, upper left, upper right, lower right

  // False for spaces, and for characters that were cut off because the text doesn't fit.
  bool IsVisible() const { return (Item.IsSprite() || !Item.IsSpace()) && Item.Size > 0; }
};

struct TextLine {
  size_t First = 0;
  size_t Count = 0;
  Rect Extent;
};

// The characters of a text, arranged in lines.
class TextLayout {
 public:
  // Returns the size that the text needs if its lines have at most this width.
  static Vector2 SizeWithin(const RichText& text, const TextStyle& style, float width);

  TextLayout() = default;
  TextLayout(const RichText& text, const TextStyle& style, const Rect& place);

  std::vector<TextCharacter> Characters;
  std::vector<TextLine> Lines;

  // Draws the first `count` characters, including inline sprites, and underlines links.
  void Draw(Drawing& drawing, const RichText& text, const Platform::Font& font, const Color& color,
            size_t count = SIZE_MAX) const;

 private:
  void DrawLinks(Drawing& drawing, const Color& color, size_t count) const;
};

}  // namespace Platform
