#include "platform/ui/font.h"

#include <ft2build.h>

#include <stdexcept>
#include <string_view>
#include FT_FREETYPE_H

namespace Platform {
namespace {

constexpr char32_t kFirstWideLetter = 0x2E80;  // Chinese, Japanese and the like

float MadeUpAdvance(char32_t letter) {
  if (letter >= kFirstWideLetter) return 1;
  if (letter >= 0x80) return 0.55F;
  const char character = static_cast<char>(letter);
  const auto isAmong = [&](std::string_view letters) {
    return letters.find(character) != std::string_view::npos;
  };
  if (isAmong(" ijl.,:;'|!I`")) return 0.28F;
  if (isAmong("frt()[]{}/\\-\"")) return 0.35F;
  if (isAmong("mwMW@%")) return 0.85F;
  if (character >= 'A' && character <= 'Z') return 0.66F;
  return 0.55F;
}

class FreeTypeLibrary {
 public:
  FreeTypeLibrary() {
    if (FT_Init_FreeType(&_library)) throw std::runtime_error("FreeType doesn't start");
  }
  FreeTypeLibrary(const FreeTypeLibrary&) = delete;
  FreeTypeLibrary& operator=(const FreeTypeLibrary&) = delete;
  ~FreeTypeLibrary() { FT_Done_FreeType(_library); }

  FT_Library Get() const { return _library; }

 private:
  FT_Library _library = nullptr;
};

}  // namespace

class Font::Face {
 public:
  explicit Face(const std::filesystem::path& file) {
    if (FT_New_Face(_library.Get(), file.c_str(), 0, &_face)) {
      throw std::runtime_error("No typeface: " + file.string());
    }
    if (_face->units_per_EM == 0) {
      FT_Done_Face(_face);
      throw std::runtime_error("A typeface of pixels: " + file.string());
    }
  }
  Face(const Face&) = delete;
  Face& operator=(const Face&) = delete;
  ~Face() { FT_Done_Face(_face); }

  // In parts of the letters' size.
  float Scaled(FT_Long units) const {
    return static_cast<float>(units) / static_cast<float>(_face->units_per_EM);
  }
  float Ascent() const { return Scaled(_face->ascender); }
  float Descent() const { return Scaled(-_face->descender); }
  float LineHeight() const { return Scaled(_face->height); }
  float AdvanceOf(char32_t letter) const {
    const bool isLoaded = FT_Load_Char(_face, letter, FT_LOAD_NO_SCALE) == 0;
    return isLoaded ? Scaled(_face->glyph->metrics.horiAdvance) : MadeUpAdvance(letter);
  }

 private:
  FreeTypeLibrary _library;
  FT_Face _face = nullptr;
};

Font::Font() = default;
Font::~Font() = default;

std::shared_ptr<Font> Font::FromFile(const std::filesystem::path& file) {
  auto font = std::make_shared<Font>();
  font->_face = std::make_unique<Face>(file);
  font->_ascent = font->_face->Ascent();
  font->_descent = font->_face->Descent();
  font->_lineHeight = font->_face->LineHeight();
  return font;
}

float Font::AdvanceOf(char32_t letter) const {
  if (!_face) return MadeUpAdvance(letter);
  const auto [advance, isNew] = _advances.try_emplace(letter);
  if (isNew) advance->second = _face->AdvanceOf(letter);
  return advance->second;
}

}  // namespace Platform
