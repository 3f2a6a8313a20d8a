#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"
#include "platform/picture/typeface.h"

namespace Platform {

// A letter, a blank, a line's end or an inline sprite, as the tags around it want it.
struct TextItem {
  char32_t Letter = 0;  // 0 for a sprite
  int32_t Sprite = -1;  // among the text's sprites
  int32_t Link = -1;    // among its links
  float Size = 0;
  float Space = 0;        // more room after it
  Platform::Color Color;  // multiplied with the label's own
  // From left to right, set by Shape. Empty if the glyph of a neighbour shows this letter, too.
  std::span<const Glyph> Glyphs;
  bool IsBold = false;
  bool IsItalic = false;
  uint8_t Level = 0;  // of writing direction, set by Shape: odd if it runs from right to left

  bool RunsFromRight() const { return Level % 2 != 0; }
  bool IsSprite() const { return Sprite >= 0; }
  bool IsSpace() const;
};

// "<sprite name=\"Gold\">", or by its place: "<sprite=\"TextIcons\" index=29>".
struct TextSprite {
  std::string Atlas;
  std::string Name;
  int Index = -1;
};

// "<link=\"id\">what is touched</link>"
struct TextLink {
  std::string Id;
  std::string Text;
};

// What a text says once its tags are understood. Tags that nobody knows are shown as they are.
struct RichText {
  std::vector<TextItem> Items;
  std::vector<TextSprite> Sprites;
  std::vector<TextLink> Links;
  float Indent = 0;  // room before the first item
  // Whether it begins on the right. Single words may run from right to left in any text.
  bool RunsFromRight = false;

  static RichText Read(std::string_view text, float size);
  static RichText ReadPlain(std::string_view text, float size);
};

}  // namespace Platform
