#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/math/affine.h"

namespace Platform {

// How much of each pixel a letter covers, from 0 to 255. Left and Top lead from the letter's own
// pixel to the mask's first one, to the right and downwards.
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

// A typeface from a font file. Measures are for a font size of 1.
class Typeface {
 public:
  // Throws std::runtime_error if the file isn't a scalable font. Some files contain several
  // typefaces, of which `index` selects one.
  explicit Typeface(const std::filesystem::path& file, int index = 0);
  ~Typeface();

  // Unique among all typefaces that were ever created.
  uint32_t Number() const { return _number; }

  // Returns 0 if the typeface lacks the letter.
  uint32_t GlyphOf(char32_t letter) const;
  float AdvanceOf(uint32_t glyph) const;
  // Returns the glyphs of a word from left to right, with kerning and joined letters.
  std::vector<Glyph> Shape(std::u32string_view word) const;
  float Ascent() const;   // above the baseline
  float Descent() const;  // below it
  float LineHeight() const;

  // `stroke` makes all lines of the glyph thicker, and `outline` adds a border around them. Both
  // are relative to the font size. `place` converts from the glyph's own space, in which the font
  // size is 1, to pixels, which are counted downwards.
  LetterMask Draw(uint32_t glyph, float stroke, float outline, const Affine& place) const;

 private:
  struct Face;

  std::unique_ptr<Face> _face;
  uint32_t _number;
};

}  // namespace Platform
