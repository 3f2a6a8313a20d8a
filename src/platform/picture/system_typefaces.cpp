/*
 * Finds a typeface for letters by asking Fontconfig once for the installed fonts, sorted by how
 * well they match a sans-serif. The list keeps only file names and letter sets, and With opens a
 * font file when a letter first calls for it. The list lives until the program ends, so the
 * returned typefaces stay valid between calls.
 */
#include "platform/picture/system_typefaces.h"

#include <fontconfig/fontconfig.h>

#include <stdexcept>

#include "platform/device/log.h"

namespace Platform {
namespace {

class SystemTypefaces {
 public:
  SystemTypefaces() {
    FcConfig* const config = FcInitLoadConfigAndFonts();
    // Without a configuration the list stays empty, and every search returns null.
    if (!config) return;
    FcPattern* const wanted = FcNameParse(reinterpret_cast<const FcChar8*>("sans-serif"));
    FcConfigSubstitute(config, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultNoMatch;
    // FcTrue drops fonts that add no letters to those before them.
    FcFontSet* const sorted = FcFontSort(config, wanted, FcTrue, nullptr, &result);
    for (int i = 0; sorted && i < sorted->nfont; ++i)
      Add(sorted->fonts[i]);
    if (sorted) FcFontSetDestroy(sorted);
    FcPatternDestroy(wanted);
    FcConfigDestroy(config);
  }
  SystemTypefaces(const SystemTypefaces&) = delete;
  SystemTypefaces& operator=(const SystemTypefaces&) = delete;
  ~SystemTypefaces() {
    for (const Font& font : _fonts)
      FcCharSetDestroy(font.Letters);
  }

  const Typeface* With(char32_t letter) {
    for (Font& font : _fonts) {
      if (!FcCharSetHasChar(font.Letters, letter)) continue;
      // Marked before opening, so a broken file is tried and logged only once.
      if (!std::exchange(font.IsTried, true)) Open(font);
      // The opened typeface has the last word: if it has no glyph despite the letter set, the
      // search goes on.
      if (font.Face && font.Face->GlyphOf(letter) != 0) return font.Face.get();
    }
    return nullptr;
  }

 private:
  struct Font {
    std::filesystem::path File;
    int Index = 0;  // index of the typeface in the file
    FcCharSet* Letters = nullptr;
    std::unique_ptr<Typeface> Face;  // opened when first needed; null if the file is broken
    bool IsTried = false;
  };

  void Add(const FcPattern* pattern) {
    FcChar8* file = nullptr;
    int index = 0;
    FcCharSet* letters = nullptr;
    FcBool hasOutlines = FcFalse;
    FcPatternGetBool(pattern, FC_OUTLINE, 0, &hasOutlines);
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    if (!hasOutlines || FcPatternGetString(pattern, FC_FILE, 0, &file) != FcResultMatch ||
        FcPatternGetCharSet(pattern, FC_CHARSET, 0, &letters) != FcResultMatch) {
      return;
    }
    // The pattern owns the file name and the letters, and dies with the sorted set. Hence the
    // copies; the destructor releases the letters.
    _fonts.push_back({.File = reinterpret_cast<const char*>(file),
                      .Index = index,
                      .Letters = FcCharSetCopy(letters)});
  }

  static void Open(Font& font) {
    try {
      font.Face = std::make_unique<Typeface>(font.File, font.Index);
    } catch (const std::runtime_error& error) {
      Log::Warning(error.what());
    }
  }

  std::vector<Font> _fonts;  // the best first
};

}  // namespace

const Typeface* SystemTypefaceWith(char32_t letter) {
  static SystemTypefaces typefaces;
  return typefaces.With(letter);
}

}  // namespace Platform
