#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/picture/typeface.h"

namespace Platform {

// The font of all labels, with a typeface for normal and one for bold letters. Letters that they
// lack come from the game's fallback typefaces, or else from one of the system's. Measures are for
// a font size of 1.
class Font final {
 public:
  static const Font& Standard();

  // Returns the glyph of a letter without neighbours.
  const Glyph& GlyphOf(char32_t letter, bool isBold = false) const;
  // Returns the glyphs of a word. A letter's glyph can depend on the neighbouring letters. If a
  // letter has several glyphs, they follow each other in the result.
  std::span<const Glyph> GlyphsOf(const std::u32string& word, bool isBold = false) const;
  float AdvanceOf(char32_t letter, bool isBold = false) const {
    return GlyphOf(letter, isBold).Advance;
  }

  float Ascent() const;   // above the baseline
  float Descent() const;  // below the baseline
  float LineHeight() const;

 private:
  Font();
  Glyph Find(char32_t letter, bool isBold) const;
  std::vector<Glyph> Shape(std::u32string_view word, bool isBold) const;

  std::shared_ptr<const Typeface> _regular;
  std::shared_ptr<const Typeface> _bold;
  struct Known {
    std::array<Glyph, 128> Latin;
    std::unordered_map<char32_t, Glyph> Others;
    std::unordered_map<std::u32string, std::vector<Glyph>> Words;
  };
  mutable std::array<Known, 2> _known;  // caches for normal and for bold letters
};

}  // namespace Platform
