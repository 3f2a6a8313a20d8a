#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"
#include "platform/picture/typeface.h"

namespace Platform {

// A letter, a blank, a line break or an inline sprite, with the look that its tags define.
struct TextItem {
  char32_t Letter = 0;  // 0 for a sprite
  int32_t Sprite = -1;  // index in the text's sprites, or -1
  int32_t Link = -1;    // index in the text's links, or -1
  float Size = 0;
  float Space = 0;        // additional space after this item
  Platform::Color Color;  // white stands for the label's own colour
  // From left to right, set by Shape. Empty if the glyph of a neighbour shows this letter, too.
  std::span<const Glyph> Glyphs;
  bool IsBold = false;
  bool IsItalic = false;
  uint8_t Level = 0;  // Unicode's bidi level, set by Shape: odd if the item runs from right to left

  bool RunsFromRight() const { return Level % 2 != 0; }
  bool IsSprite() const { return Sprite >= 0; }
  bool IsSpace() const;
};

// An inline sprite: <sprite name="Gold">, or with its index: <sprite="TextIcons" index=29>.
struct TextSprite {
  std::string Atlas;
  std::string Name;
  int Index = -1;
};

// <link="id">the text that players can touch</link>
struct TextLink {
  std::string Id;
  std::string Text;
};

// A text whose tags have been read. Unknown tags are part of the text.
struct RichText {
  std::vector<TextItem> Items;
  std::vector<TextSprite> Sprites;
  std::vector<TextLink> Links;
  float Indent = 0;  // space before the first item
  // Whether the text begins on the right. Single words can run from right to left in any text.
  bool RunsFromRight = false;

  static RichText Read(std::string_view text, float size);
  static RichText ReadPlain(std::string_view text, float size);
};

}  // namespace Platform
