#include "base/phrases.h"

#include <unicode/ubrk.h>
#include <unicode/utf16.h>

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>

namespace Base {
namespace {

struct Closer {
  void operator()(UBreakIterator* breaks) const { ubrk_close(breaks); }
};

void Require(UErrorCode error) {
  if (U_FAILURE(error)) throw std::runtime_error(std::string("Phrases: ") + u_errorName(error));
}

bool IsHiragana(char32_t letter) {
  return letter >= U'ぁ' && letter <= U'ゖ';
}

bool IsKanji(char32_t letter) {
  return letter >= U'々' && !(letter >= 0x3040 && letter < 0x3400) && letter < 0xF900;
}

// ICU finds too many phrases, so this checks whether one is likely to begin with the letter
// `start`. A kanji behind another kanji usually belongs to the same word. Hiragana usually belong
// to the word before them, unless they follow a particle or a punctuation mark.
bool IsLikely(char32_t before, char32_t start) {
  static constexpr std::u32string_view particles = U"はがをにともへやの";
  if (IsKanji(start)) return !IsKanji(before);
  if (!IsHiragana(start)) return true;
  return IsHiragana(before) ? particles.find(before) != particles.npos
                            : before < U'ァ' || before == U'・' || before >= 0xFF00;
}

}  // namespace

std::vector<std::size_t> PhraseStarts(std::u32string_view japanese) {
  thread_local const std::unique_ptr<UBreakIterator, Closer> breaks = [] {
    UErrorCode error = U_ZERO_ERROR;
    std::unique_ptr<UBreakIterator, Closer> opened(
        ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &error));
    Require(error);
    return opened;
  }();
  std::u16string units;
  std::vector<std::size_t> letterOf;  // letter index in `japanese` for each item of `units`
  for (std::size_t i = 0; i < japanese.size(); ++i) {
    const char32_t letter = japanese[i];
    if (U16_LENGTH(letter) == 2) {
      units += static_cast<char16_t>(U16_LEAD(letter));
      letterOf.push_back(i);
    }
    units += static_cast<char16_t>(U16_LENGTH(letter) == 2 ? U16_TRAIL(letter) : letter);
    letterOf.push_back(i);
  }
  UErrorCode error = U_ZERO_ERROR;
  ubrk_setText(breaks.get(), units.data(), static_cast<std::int32_t>(units.size()), &error);
  Require(error);
  std::vector<std::size_t> starts;
  for (std::int32_t at = ubrk_first(breaks.get());
       at != UBRK_DONE && at < static_cast<std::int32_t>(units.size());
       at = ubrk_next(breaks.get())) {
    const std::size_t start = letterOf[at];
    if (start == 0 || IsLikely(japanese[start - 1], japanese[start])) starts.push_back(start);
  }
  return starts;
}

}  // namespace Base
