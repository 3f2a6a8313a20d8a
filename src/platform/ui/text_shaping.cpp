#include "platform/ui/text_shaping.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <memory>
#include <string>

#include "platform/ui/font.h"
#include "platform/ui/rich_text.h"

namespace Platform {
namespace {

// Returns whether the shape and width of a letter can depend on its neighbours. Those of digits and
// of Chinese, Japanese and Korean letters don't.
bool DependsOnNeighbours(char32_t letter) {
  if (letter < 0x80) return (letter | 0x20) >= 'a' && (letter | 0x20) <= 'z';
  constexpr char32_t kFirstWide = 0x2E80;
  constexpr char32_t kLastWide = 0xFAFF;
  return (letter < kFirstWide || letter > kLastWide) &&
         (U_GET_GC_MASK(letter) & (U_GC_L_MASK | U_GC_M_MASK)) != 0;
}

bool RunsFromRight(const TextItem& item) {
  constexpr char32_t kFirst = 0x590;  // the beginning of Hebrew, the first right-to-left script
  if (item.Letter < kFirst) return false;
  const UCharDirection direction = u_charDirection(item.Letter);
  return direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
}

// Sets the direction of each item. A text such as a player's name begins on the right if it has
// right-to-left letters, but neither left-to-right letters nor sprites. The game's own texts begin
// on the left.
void FindDirections(RichText& text) {
  std::vector<TextItem>& items = text.Items;
  if (std::ranges::none_of(items, RunsFromRight)) return;
  std::u16string letters;
  for (const TextItem& item : items) {
    const bool isPlain = !item.IsSprite() && item.Letter <= 0xFFFF;
    letters += isPlain ? static_cast<char16_t>(item.Letter) : u'A';
  }
  text.RunsFromRight = std::ranges::none_of(
      letters, [](char16_t letter) { return u_charDirection(letter) == U_LEFT_TO_RIGHT; });
  const std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), &ubidi_close);
  UErrorCode error = U_ZERO_ERROR;
  ubidi_setPara(order.get(), letters.data(), static_cast<int32_t>(letters.size()),
                text.RunsFromRight ? 1 : 0, nullptr, &error);
  const UBiDiLevel* const levels = ubidi_getLevels(order.get(), &error);
  if (U_FAILURE(error)) return;
  for (size_t i = 0; i < items.size(); ++i)
    items[i].Level = levels[i];
}

// Returns the letter, mirrored if it is a bracket or a similar sign in right-to-left text.
char32_t ShownLetter(const TextItem& item) {
  return item.RunsFromRight() ? static_cast<char32_t>(u_charMirror(item.Letter)) : item.Letter;
}

}  // namespace

void Shape(RichText& text) {
  FindDirections(text);
  const Font& font = Font::Standard();
  std::vector<TextItem>& items = text.Items;
  std::u32string word;
  for (size_t first = 0; first < items.size(); first += std::max<size_t>(word.size(), 1)) {
    TextItem& item = items[first];
    word.clear();
    for (size_t i = first; i < items.size() && items[i].IsBold == item.IsBold &&
                           items[i].Level == item.Level && DependsOnNeighbours(items[i].Letter);
         ++i)
      word += items[i].Letter;
    if (word.size() < 2) {
      if (!item.IsSprite() && item.Letter != U'\n')
        item.Glyphs = {&font.GlyphOf(ShownLetter(item), item.IsBold), 1};
      continue;
    }
    const std::span<const Glyph> glyphs = font.GlyphsOf(word, item.IsBold);
    for (auto glyph = glyphs.begin(); glyph != glyphs.end();) {
      const auto next = std::find_if(
          glyph, glyphs.end(), [&](const Glyph& other) { return other.Letter != glyph->Letter; });
      items[first + glyph->Letter].Glyphs = {glyph, next};
      glyph = next;
    }
  }
}

}  // namespace Platform
