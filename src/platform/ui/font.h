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

// The letters of labels. Measures are for a size of 1. Letters that its own typeface lacks come
// from another one that has those of all the game's languages, or from the system's.
class Font final : public Asset {
 public:
  // The standard typeface, which has a bold face of its own.
  Font();
  ~Font() override;
  // Throws std::runtime_error when the file is no typeface.
  static std::shared_ptr<Font> FromFile(const std::filesystem::path& file);

  // Returns the glyph of a letter that stands alone. References to glyphs stay valid as long as the
  // font.
  const Glyph& GlyphOf(char32_t letter, bool isBold = false) const;
  // Returns the glyphs of a word, each letter's beside each other. They depend on the letter's
  // neighbours.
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
  std::shared_ptr<const Typeface> _bold;  // may be missing
  struct Known {
    std::array<Glyph, 128> Latin;
    std::unordered_map<char32_t, Glyph> Others;
    std::unordered_map<std::u32string, std::vector<Glyph>> Words;
  };
  mutable std::array<Known, 2> _known;  // normal and bold
};

}  // namespace Platform
