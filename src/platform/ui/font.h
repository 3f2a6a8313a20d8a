#pragma once

#include <array>
#include <filesystem>
#include <memory>
#include <unordered_map>

#include "platform/effects/asset.h"

namespace Platform {

class Typeface;

// The letters of labels. Measures are for a size of 1. Letters that its own typeface lacks come
// from another one that has those of all languages.
class Font final : public Asset {
 public:
  // The standard typeface, which has a bold face of its own.
  Font();
  ~Font() override;
  // Throws std::runtime_error when the file is no typeface.
  static std::shared_ptr<Font> FromFile(const std::filesystem::path& file);

  struct Glyph {
    const Typeface* Face = nullptr;
    uint32_t Index = 0;
    float Advance = 0;
    float Stroke = 0;  // that makes it as bold as the others
  };
  const Glyph& GlyphOf(char32_t letter, bool isBold = false) const;
  float AdvanceOf(char32_t letter, bool isBold = false) const {
    return GlyphOf(letter, isBold).Advance;
  }

  float Ascent() const;   // above the baseline
  float Descent() const;  // below it
  float LineHeight() const;

 private:
  Glyph Find(char32_t letter, bool isBold) const;

  std::shared_ptr<const Typeface> _regular;
  std::shared_ptr<const Typeface> _bold;  // may be missing
  struct Known {
    std::array<Glyph, 128> Latin;
    std::unordered_map<char32_t, Glyph> Others;
  };
  mutable std::array<Known, 2> _known;  // normal and bold
};

}  // namespace Platform
