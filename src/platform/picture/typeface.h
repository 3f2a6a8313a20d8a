#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/math/affine.h"

namespace Platform {

// How much of each pixel a letter covers, from 0 to 255. `Left` and `Top` are measured from the
// pixel in which the letter's origin is, to the right and downwards.
struct LetterMask {
  int Left = 0;
  int Top = 0;
  int Width = 0;
  int Height = 0;
  std::vector<uint8_t> Coverage;
};

class Typeface;

// A picture in a typeface. Usually it shows one letter, but in some scripts a letter needs several
// glyphs, or several letters share one. Measures are for a font size of 1.
struct Glyph {
  const Typeface* Face = nullptr;
  uint32_t Index = 0;   // in the typeface; 0 is the box that stands for a missing letter
  uint32_t Letter = 0;  // the first letter that it shows, as an index into its word
  float Advance = 0;    // to the next glyph on the line
  float Stroke = 0;     // added to its lines, to make it as bold as other typefaces
  Vector2 Offset;       // from its normal position on the baseline
};

// One typeface of a font file. Measures are for a font size of 1.
class Typeface {
 public:
  // Throws std::runtime_error if the file isn't a scalable font. `index` selects one of several
  // typefaces in a file.
  explicit Typeface(const std::filesystem::path& file, int index = 0);
  ~Typeface();

  // An id that no other typeface has or had.
  uint32_t Number() const { return _number; }

  // Returns 0 if the typeface lacks the letter.
  uint32_t GlyphOf(char32_t letter) const;
  float AdvanceOf(uint32_t glyph) const;
  // Returns the glyphs of a word from left to right, with kerning and joined letters.
  std::vector<Glyph> Shape(std::u32string_view word) const;
  float Ascent() const;   // above the baseline
  float Descent() const;  // below the baseline
  float LineHeight() const;

  // Draws a glyph. `stroke` makes its lines thicker, and `outline` extends it on all sides. Both
  // are relative to its size. `place` maps the letter's own space, in which its size is 1, to
  // pixels, which are counted downwards.
  LetterMask Draw(uint32_t glyph, float stroke, float outline, const Affine& place) const;

 private:
  struct Face;

  std::unique_ptr<Face> _face;
  uint32_t _number;
};

}  // namespace Platform
