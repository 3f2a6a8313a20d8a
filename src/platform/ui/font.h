#pragma once

#include <array>
#include <filesystem>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "platform/effects/asset.h"
#include "platform/picture/typeface.h"

namespace Platform {

// A font for labels. Letters that its typeface lacks come from the game's fallback typefaces, or
// else from one of the system's. Measures are for a font size of 1.
class Font final : public Asset {
 public:
  // Uses the standard typeface, which has its own bold face.
  Font();
  ~Font() override;
  // Throws std::runtime_error if the file isn't a scalable font.
  static std::shared_ptr<Font> FromFile(const std::filesystem::path& file);

  // Returns the glyph of a letter without neighbours. The reference stays valid as long as the font
  // exists.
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
  Glyph Find(char32_t letter, bool isBold) const;
  std::vector<Glyph> Shape(std::u32string_view word, bool isBold) const;

  std::shared_ptr<const Typeface> _regular;
  std::shared_ptr<const Typeface> _bold;  // null if the font has no bold face
  struct Known {
    std::array<Glyph, 128> Latin;
    std::unordered_map<char32_t, Glyph> Others;
    std::unordered_map<std::u32string, std::vector<Glyph>> Words;
  };
  mutable std::array<Known, 2> _known;  // caches for normal and for bold letters
};

}  // namespace Platform
