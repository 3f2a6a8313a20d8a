#pragma once

#include <array>
#include <vector>

#include "platform/ui/alignment.h"
#include "platform/ui/rich_text.h"

namespace Platform {

class Drawing;

// How a text is arranged in its area.
struct TextStyle {
  float Size = 0;
  Platform::Alignment Alignment = Platform::Alignment::MiddleCenter;
  bool Wraps = true;  // whether lines break at the edge of the area
  // The text may shrink to this font size to fit into its area. If it still doesn't fit, it ends in
  // "…". If this is 0, the text is neither shrunk nor cut off.
  float SmallestSize = 0;
};

// A character and its position in the text's area.
struct TextCharacter {
  TextItem Item;
  int Line = 0;
  float Baseline = 0;
  std::array<Vector2, 4> Corners;  // lower left, upper left, upper right, lower right

  // Returns false for blanks, which only take up space, and for characters that were cut off, whose
  // size is 0.
  bool IsVisible() const { return (Item.IsSprite() || !Item.IsSpace()) && Item.Size > 0; }
};

struct TextLine {
  size_t First = 0;
  size_t Count = 0;
  Rect Extent;
};

// The lines of a text, and the position of each character.
class TextLayout {
 public:
  // Returns the size that the text needs if its lines break at this width.
  static Vector2 SizeWithin(const RichText& text, const TextStyle& style, float width);

  TextLayout() = default;
  TextLayout(const RichText& text, const TextStyle& style, const Rect& place);

  std::vector<TextCharacter> Characters;
  std::vector<TextLine> Lines;

  // Draws the first `count` characters, including inline sprites, and underlines links.
  void Draw(Drawing& drawing, const RichText& text, const Color& color,
            size_t count = SIZE_MAX) const;

 private:
  void DrawLinks(Drawing& drawing, const Color& color, size_t count) const;
};

}  // namespace Platform
