#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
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

// The letters of one file. Measures are for a size of 1.
class Typeface {
 public:
  // Throws std::runtime_error when the file is no typeface.
  explicit Typeface(const std::filesystem::path& file);
  ~Typeface();

  // No other one ever had the same.
  uint32_t Number() const { return _number; }

  // 0 when it lacks the letter.
  uint32_t GlyphOf(char32_t letter) const;
  float AdvanceOf(uint32_t glyph) const;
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
