#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/math/vector.h"
#include "platform/picture/typeface.h"

namespace Platform {

// A letter, a space, a line break or an inline sprite, with the format from the tags around it.
struct TextItem {
  char32_t Letter = 0;  // 0 for a sprite
  int32_t Sprite = -1;  // index in the text's sprites, or -1
  int32_t Link = -1;    // index in the text's links, or -1
  float Size = 0;
  float Space = 0;        // extra space after the item
  Platform::Color Color;  // white stands for the label's own colour
  // From left to right, set by Shape. Empty if a neighbour's glyphs include this letter.
  std::span<const Glyph> Glyphs;
  bool IsBold = false;
  bool IsItalic = false;
  uint8_t Level = 0;  // of writing direction, set by Shape: odd if it runs from right to left

  bool RunsFromRight() const { return Level % 2 != 0; }
  bool IsSprite() const { return Sprite >= 0; }
  bool IsSpace() const;
};

// An inline sprite, such as <sprite name="Gold">, or <sprite="TextIcons" index=29> for a sprite of
// an atlas.
struct TextSprite {
  std::string Atlas;
  std::string Name;
  int Index = -1;
};

// A part of the text that can be touched, such as <link="id">text</link>.
struct TextLink {
  std::string Id;
  std::string Text;
};

// A text whose tags have been read. Unknown tags are shown like normal text.
struct RichText {
  std::vector<TextItem> Items;
  std::vector<TextSprite> Sprites;
  std::vector<TextLink> Links;
  float Indent = 0;  // room before the first item
  // Whether the text as a whole runs from right to left. Single words can do so in any text.
  bool RunsFromRight = false;

  static RichText Read(std::string_view text, float size);
  static RichText ReadPlain(std::string_view text, float size);
};

}  // namespace Platform
