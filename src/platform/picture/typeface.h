#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/math/affine.h"

namespace Platform {

// How much of each pixel a letter covers. The place counts from the letter's own pixel, to the
// right and downwards.
struct LetterMask {
  int Left = 0;
  int Top = 0;
  int Width = 0;
  int Height = 0;
  std::vector<uint8_t> Coverage;
};

class Typeface;

// A picture in a typeface: a letter, a part of one, or several joined letters. Measures are for a
// size of 1.
struct Glyph {
  const Typeface* Face = nullptr;
  uint32_t Index = 0;   // in the typeface; 0 is the box that stands for a missing letter
  uint32_t Letter = 0;  // the first letter that it shows, as an index into its word
  float Advance = 0;    // to the next glyph on the line
  float Stroke = 0;     // added to its lines, to make it as bold as other typefaces
  Vector2 Offset;       // from its place on the baseline
};

// The letters of one file. Measures are for a size of 1.
class Typeface {
 public:
  // Throws std::runtime_error when the file is no typeface. Some files have several.
  explicit Typeface(const std::filesystem::path& file, int index = 0);
  ~Typeface();

  // No other one ever had the same.
  uint32_t Number() const { return _number; }

  // 0 when it lacks the letter.
  uint32_t GlyphOf(char32_t letter) const;
  float AdvanceOf(uint32_t glyph) const;
  // Returns the glyphs of a word from left to right, with kerning and joined letters.
  std::vector<Glyph> Shape(std::u32string_view word) const;
  float Ascent() const;   // above the baseline
  float Descent() const;  // below it
  float LineHeight() const;

  // The stroke is added to all lines of the letter, in parts of its size, and the outline reaches
  // beyond them on all sides. The place leads from the letter's own space, in which its size is 1,
  // to pixels, which are counted downwards.
  LetterMask Draw(uint32_t glyph, float stroke, float outline, const Affine& place) const;

 private:
  struct Face;

  std::unique_ptr<Face> _face;
  uint32_t _number;
};

}  // namespace Platform
