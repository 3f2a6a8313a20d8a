#include "platform/ui/font.h"

#include <algorithm>

#include "platform/device/game_folder.h"
#include "platform/picture/system_typefaces.h"

namespace Platform {
namespace {

// How much thicker the lines of letters become, relative to the font size.
constexpr float kBoldStroke = 0.04F;            // for bold letters without a bold face
constexpr float kBoldIdeographStroke = 0.015F;  // for dense ideographs, to keep their gaps open
constexpr float kFallbackStroke = 0.018F;       // for fallback typefaces, which have thinner lines

bool IsIdeograph(char32_t letter) {
  return letter >= 0x3400 && letter < 0xA000;
}

// Opens a typeface. If the game's folder contains a copy of the file, the copy is used.
std::shared_ptr<const Typeface> Installed(const std::filesystem::path& file) {
  const auto copy = GameFolder() / "fonts" / file.filename();
  return std::make_shared<Typeface>(std::filesystem::exists(copy) ? copy : file);
}
// Returns the typeface for letters that the bold face lacks, such as Cyrillic ones.
const Typeface& SecondBoldFace() {
  static const auto face = Installed(SECOND_TITLE_TYPEFACE);
  return *face;
}
const Typeface& FallbackFace() {
  static const auto face = Installed(FALLBACK_TYPEFACE);
  return *face;
}

}  // namespace

Font::Font() : _regular(Installed(STANDARD_TYPEFACE)), _bold(Installed(TITLE_TYPEFACE)) {}

const Font& Font::Standard() {
  static const Font font;
  return font;
}

const Glyph& Font::GlyphOf(char32_t letter, bool isBold) const {
  Known& known = _known[isBold ? 1 : 0];
  Glyph& glyph = letter < known.Latin.size() ? known.Latin[letter] : known.Others[letter];
  if (!glyph.Face) glyph = Find(letter, isBold);
  return glyph;
}

// Returns the empty box of the font's own typeface if no typeface has the letter.
Glyph Font::Find(char32_t letter, bool isBold) const {
  Glyph glyph{.Face = isBold ? _bold.get() : _regular.get()};
  // The bold face's zero has a dot, and looks like an 8 if it is small. An O replaces it.
  glyph.Index = glyph.Face->GlyphOf(isBold && letter == '0' ? 'O' : letter);
  const auto lookIn = [&](const Typeface& face) {
    const uint32_t index = glyph.Index == 0 ? face.GlyphOf(letter) : 0;
    if (index != 0) glyph = {.Face = &face, .Index = index};
    return index != 0;
  };
  const bool isSecondBold = isBold && lookIn(SecondBoldFace());
  if (lookIn(FallbackFace())) glyph.Stroke += kFallbackStroke;
  const Typeface* const system = glyph.Index == 0 ? SystemTypefaceWith(letter) : nullptr;
  if (system && lookIn(*system)) glyph.Stroke += kFallbackStroke;
  // The bold face's sign for missing letters looks like an x.
  if (glyph.Index == 0) glyph.Face = _regular.get();
  if (isBold && !isSecondBold && glyph.Face != _bold.get())
    glyph.Stroke += IsIdeograph(letter) ? kBoldIdeographStroke : kBoldStroke;
  glyph.Advance = glyph.Face->AdvanceOf(glyph.Index) + glyph.Stroke;
  return glyph;
}

std::span<const Glyph> Font::GlyphsOf(const std::u32string& word, bool isBold) const {
  const auto [known, isNew] = _known[isBold ? 1 : 0].Words.try_emplace(word);
  if (isNew) known->second = Shape(word, isBold);
  return known->second;
}

// Shapes consecutive letters of the same typeface together. Letters that no typeface has don't
// affect their neighbours.
std::vector<Glyph> Font::Shape(std::u32string_view word, bool isBold) const {
  std::vector<Glyph> shaped;
  for (size_t first = 0; first < word.size();) {
    const Glyph& alone = GlyphOf(word[first], isBold);
    if (alone.Index == 0) {
      shaped.push_back(alone);
      shaped.back().Letter = static_cast<uint32_t>(first++);
      continue;
    }
    const auto isFromSameFace = [&](char32_t letter) {
      const Glyph& other = GlyphOf(letter, isBold);
      return other.Face == alone.Face && other.Index != 0;
    };
    const size_t end = static_cast<size_t>(
        std::find_if_not(word.begin() + first + 1, word.end(), isFromSameFace) - word.begin());
    for (Glyph& glyph : alone.Face->Shape(word.substr(first, end - first))) {
      glyph.Letter += static_cast<uint32_t>(first);
      glyph.Stroke = GlyphOf(word[glyph.Letter], isBold).Stroke;
      if (glyph.Advance > 0) glyph.Advance += glyph.Stroke;
      shaped.push_back(glyph);
    }
    first = end;
  }
  return shaped;
}

float Font::Ascent() const {
  return _regular->Ascent();
}

float Font::Descent() const {
  return _regular->Descent();
}

float Font::LineHeight() const {
  return _regular->LineHeight();
}

}  // namespace Platform
