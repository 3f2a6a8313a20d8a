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

// The font of a label. Measures are for a font size of 1. Letters that its own typeface lacks come
// from one that has the letters of all the game's languages, or else from the system's typefaces.
class Font final : public Asset {
 public:
  // Creates the standard font, which has separate typefaces for normal and bold letters.
  Font();
  ~Font() override;
  // Throws std::runtime_error if the file isn't a scalable font.
  static std::shared_ptr<Font> FromFile(const std::filesystem::path& file);

  // Returns the glyph of a single letter. The results of this function and of GlyphsOf stay valid
  // as long as the font exists.
  const Glyph& GlyphOf(char32_t letter, bool isBold = false) const;
  // Returns the glyphs of a word, in which neighbouring letters can change each other. The glyphs
  // of one letter are next to each other.
  std::span<const Glyph> GlyphsOf(const std::u32string& word, bool isBold = false) const;
  float AdvanceOf(char32_t letter, bool isBold = false) const {
    return GlyphOf(letter, isBold).Advance;
  }

  float Ascent() const;   // above the baseline
  float Descent() const;  // below it
  float LineHeight() const;

 private:
  Glyph Find(char32_t letter, bool isBold) const;
  std::vector<Glyph> Shape(std::u32string_view word, bool isBold) const;

  std::shared_ptr<const Typeface> _regular;
  std::shared_ptr<const Typeface> _bold;  // may be null
  struct Known {
    std::array<Glyph, 128> Latin;
    std::unordered_map<char32_t, Glyph> Others;
    std::unordered_map<std::u32string, std::vector<Glyph>> Words;
  };
  mutable std::array<Known, 2> _known;  // normal and bold
};

}  // namespace Platform
