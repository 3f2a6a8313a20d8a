#include "platform/ui/text_layout.h"

#include <unicode/ubidi.h>

#include <algorithm>
#include <limits>
#include <optional>
#include <string_view>
#include <utility>

#include "base/phrases.h"
#include "platform/effects/texture.h"
#include "platform/picture/drawing.h"
#include "platform/theme/theme.h"
#include "platform/ui/font.h"

namespace Platform {
namespace {

constexpr float kNoLimit = std::numeric_limits<float>::infinity();
constexpr float kTolerance = 0.01F;      // so that a text fits into its own preferred size
constexpr float kSlant = 0.2F;           // of italic letters
constexpr float kShrinkStep = 0.94F;     // factor between the font sizes that are tried
constexpr char32_t kFirstWide = 0x2E80;  // the first wide letter (Chinese, Japanese or Korean)
constexpr float kLinkLine = 0.05F;       // thickness of underlines, relative to the font size
constexpr float kSpriteWidth = 1.25F;
constexpr float kOutline = 0.085F;      // around light bold letters, relative to the font size
constexpr float kOutlineShade = 0.36F;  // brightness of the outline, relative to the background
constexpr char32_t kDots = 0x2026;
constexpr char32_t kNoBreakSpace = 0xA0;  // lines don't break beside it

float AdvanceOf(const TextItem& item) {
  float advance = item.IsSprite() ? kSpriteWidth : 0;
  for (const Glyph& glyph : item.Glyphs)
    advance += glyph.Advance;
  return advance;
}

float WidthOf(const TextItem& item) {
  return item.Letter == '\n' ? 0 : AdvanceOf(item) * item.Size + item.Space;
}

bool EndsWord(const TextItem& item) {
  return item.IsSpace() && item.Letter != kNoBreakSpace;
}

// Foreign words in Japanese are written in katakana, and stay whole. The dot U+30FB separates two
// of them.
bool IsKatakana(char32_t letter) {
  return letter >= U'ァ' && letter <= U'ー' && letter != U'・';
}

// Returns whether a line may break before an item because that item or the one before it is a wide
// letter. No line begins with a sign such as a closing bracket, or ends with an opening bracket, a
// polite prefix (お, ご) or a number, which belongs to the next letters.
bool BreaksBefore(const std::vector<TextItem>& items, size_t i) {
  static constexpr std::u32string_view neverFirst =
      U"、。，．：；！？・ー～％）」』】ぁぃぅぇぉっゃゅょァィゥェォッャュョ々,.:;!?%)…\u00A0";
  static constexpr std::u32string_view neverLast = U"（「『【(おご0123456789\u00A0";
  return i > 0 && (items[i].Letter >= kFirstWide || items[i - 1].Letter >= kFirstWide) &&
         neverFirst.find(items[i].Letter) == neverFirst.npos &&
         neverLast.find(items[i - 1].Letter) == neverLast.npos &&
         !(IsKatakana(items[i - 1].Letter) && IsKatakana(items[i].Letter));
}

float HeightOf(const TextLine& line, const std::vector<TextItem>& items, const TextStyle& style) {
  float size = line.Count == 0 ? style.Size : 0;
  for (size_t i = line.First; i < line.First + line.Count; ++i)
    size = std::max(size, items[i].Size);
  return size * Font::Standard().LineHeight();
}

// Returns for each item whether a Japanese phrase begins there, or an empty list if the text has no
// Japanese letters (kana).
std::vector<bool> FindPhrases(const std::vector<TextItem>& items) {
  if (!std::any_of(items.begin(), items.end(), [](const TextItem& item) {
        return item.Letter >= U'ぁ' && item.Letter <= U'ー';
      })) {
    return {};
  }
  constexpr char32_t kObject = 0xFFFC;  // stands for an inline sprite
  std::u32string letters;
  for (const TextItem& item : items)
    letters += item.IsSprite() ? kObject : item.Letter;
  std::vector<bool> begins(items.size());
  for (const size_t start : Base::PhraseStarts(letters))
    begins[start] = true;
  return begins;
}

struct Broken {
  std::vector<TextLine> Lines{1};
  bool HasCutWord = false;
  bool HasCutPhrase = false;
};

// A word, phrase or letter that can move to the next line as a whole: its first item, and the width
// of the line without it.
struct Movable {
  size_t First = 0;
  float Before = 0;
};

// Breaks lines at the text's line breaks, and before words or phrases that no longer fit. Blanks at
// the end of a line take up no space.
Broken BreakLines(const RichText& text, const std::vector<bool>& phrases, const TextStyle& style,
                  float width) {
  const std::vector<TextItem>& items = text.Items;
  Broken broken;
  std::vector<TextLine>& lines = broken.Lines;
  float wanted = text.Indent;  // width of the line, including blanks at its end
  Movable word;                // the current word or phrase
  Movable letter;              // where a phrase that is longer than a line can break
  const auto begin = [&](size_t first) {
    lines.back().Count = first - lines.back().First;
    lines.push_back({first, 0, {}});
  };
  for (size_t i = 0; i < items.size(); ++i) {
    const TextItem& item = items[i];
    const float advance = WidthOf(item);
    if (!EndsWord(item) && BreaksBefore(items, i)) {
      letter = {i, lines.back().Extent.Width};
      if (phrases.empty() || phrases[i]) word = letter;
    }
    const size_t start = lines.back().First;
    if (!EndsWord(item) && wanted + advance > width + kTolerance && i > start) {
      const Movable& moved = word.First > start ? word : letter;
      const bool isWhole = moved.First > start;
      const size_t first = isWhole ? moved.First : i;
      if (isWhole) lines.back().Extent.Width = moved.Before;
      broken.HasCutWord |= !isWhole;
      broken.HasCutPhrase |= isWhole && word.First <= start;
      begin(first);
      wanted = 0;
      for (size_t next = first; next < i; ++next)
        wanted += WidthOf(items[next]);
    }
    wanted += advance;
    if (EndsWord(item)) {
      word = letter = {i + 1, lines.back().Extent.Width};
    } else {
      lines.back().Extent.Width = wanted;
    }
    if (item.Letter != '\n') continue;
    begin(i + 1);
    wanted = 0;
    word.Before = letter.Before = 0;
  }
  lines.back().Count = items.size() - lines.back().First;
  for (TextLine& line : lines)
    line.Extent.Height = HeightOf(line, items, style);
  return broken;
}

Vector2 SizeOf(const std::vector<TextLine>& lines) {
  Vector2 size;
  for (const TextLine& line : lines) {
    size.X = std::max(size.X, line.Extent.Width);
    size.Y += line.Extent.Height;
  }
  return size;
}

// Makes centred lines about equally long, so that no single word is left on the last line.
void Balance(const RichText& text, const std::vector<bool>& phrases, const TextStyle& style,
             Broken& broken) {
  constexpr size_t kMaxLines = 8;
  constexpr int kTries = 6;  // each try halves the range of possible widths
  const size_t count = broken.Lines.size();
  const bool isCentred = FractionOn(Axis::Horizontal, style.Alignment) == 0.5F;
  if (!isCentred || count < 2 || count > kMaxLines || broken.HasCutWord) return;
  float narrow = 0;
  float wide = SizeOf(broken.Lines).X;
  for (int i = 0; i < kTries; ++i) {
    const float middle = (narrow + wide) / 2;
    Broken other = BreakLines(text, phrases, style, middle);
    if (other.Lines.size() > count || other.HasCutWord ||
        (other.HasCutPhrase && !broken.HasCutPhrase)) {
      narrow = middle;
    } else {
      broken = std::move(other);
      wide = middle;
    }
  }
}

RichText Shrunk(const RichText& text, float scale) {
  RichText shrunk = text;
  shrunk.Indent *= scale;
  for (TextItem& item : shrunk.Items) {
    item.Size *= scale;
    item.Space *= scale;
  }
  return shrunk;
}

// Hides the end of a text that doesn't fit, and ends the visible part in "…". Hidden items get the
// size 0.
void Shorten(RichText& text, std::vector<TextLine>& lines, const Rect& place) {
  size_t shown = 1;
  for (float height = lines.front().Extent.Height; shown < lines.size(); ++shown) {
    height += lines[shown].Extent.Height;
    if (height > place.Height + kTolerance) break;
  }
  const bool hasMore = shown < lines.size();
  lines.resize(shown);
  TextLine& last = lines.back();
  size_t end = last.First + last.Count;
  while (end > last.First && text.Items[end - 1].IsSpace())
    --end;
  if (!hasMore && last.Extent.Width <= place.Width + kTolerance) return;
  float width = last.Extent.Width;
  const auto dots = [&](const TextItem& item) {
    return Font::Standard().AdvanceOf(kDots, item.IsBold) * item.Size;
  };
  while (end > last.First + 1 && width - WidthOf(text.Items[end - 1]) + dots(text.Items[end - 1]) >
                                     place.Width + kTolerance) {
    width -= WidthOf(text.Items[--end]);
  }
  if (end == last.First) return;
  TextItem& cut = text.Items[end - 1];
  width += dots(cut) - WidthOf(cut);
  cut.Letter = kDots;
  cut.Glyphs = {&Font::Standard().GlyphOf(kDots, cut.IsBold), 1};
  cut.Sprite = -1;
  cut.Space = 0;
  last.Extent.Width = std::min(width, place.Width);
  for (size_t i = end; i < text.Items.size(); ++i)
    text.Items[i].Size = text.Items[i].Space = 0;
  last.Count = text.Items.size() - last.First;
}

struct Fitted {
  std::vector<TextLine> Lines;
  std::optional<RichText> Changed;  // set if the text was shrunk or cut off
};

// Breaks the text into lines. If the style has a smallest size, a text that doesn't fit shrinks,
// and is cut off if that size is still too large.
Fitted Fit(const RichText& text, const TextStyle& style, const Rect& place) {
  const float width = style.Wraps ? place.Width : kNoLimit;
  const std::vector<bool> phrases = FindPhrases(text.Items);
  Broken broken = BreakLines(text, phrases, style, width);
  std::optional<RichText> changed;
  const auto fits = [&] {
    const Vector2 size = SizeOf(broken.Lines);
    return !broken.HasCutWord && size.X <= place.Width + kTolerance &&
           size.Y <= place.Height + kTolerance;
  };
  if (style.SmallestSize > 0 && style.Size > 0) {
    const float smallest = std::min(style.SmallestSize / style.Size, 1.0F);
    for (float scale = 1; !fits() && scale > smallest;) {
      scale = std::max(scale * kShrinkStep, smallest);
      changed = Shrunk(text, scale);
      broken = BreakLines(*changed, phrases, style, width);
    }
    if (!fits()) {
      if (!changed) changed = text;
      Shorten(*changed, broken.Lines, place);
      return {std::move(broken.Lines), std::move(changed)};
    }
  }
  Balance(changed ? *changed : text, phrases, style, broken);
  return {std::move(broken.Lines), std::move(changed)};
}

// Moves the characters of a line that contains right-to-left letters to where they are shown.
// Before this, all characters are placed from left to right, in the order of the text.
void Reorder(std::span<TextCharacter> characters, const TextLine& line, bool runsFromRight) {
  const auto lastSeen = std::find_if(characters.rbegin(), characters.rend(), [](const auto& each) {
                          return !each.Item.IsSpace();
                        }).base();
  std::vector<UBiDiLevel> levels;
  float width = 0;
  for (auto each = characters.begin(); each != characters.end(); ++each) {
    levels.push_back(each < lastSeen ? each->Item.Level : runsFromRight ? 1 : 0);
    width += WidthOf(each->Item);
  }
  std::vector<int32_t> order(characters.size());
  ubidi_reorderVisual(levels.data(), static_cast<int32_t>(levels.size()), order.data());
  float left = runsFromRight ? line.Extent.Right() - width : characters.front().Corners[0].X;
  for (const int32_t i : order) {
    TextCharacter& character = characters[static_cast<size_t>(i)];
    const float space = character.Item.RunsFromRight() ? character.Item.Space : 0;
    const float offset = left + space - character.Corners[0].X;
    for (Vector2& corner : character.Corners)
      corner.X += offset;
    left += WidthOf(character.Item);
  }
}

void DrawSprite(Drawing& drawing, const TextSprite& sprite, const std::array<Vector2, 4>& corners,
                float alpha) {
  const Vector2 size = corners[2] - corners[0];
  const float side = std::min(size.X, size.Y) * 0.96F;
  const Vector2 corner = (corners[0] + corners[2]) / 2 - Vector2{side, side} / 2;
  const std::string name =
      sprite.Name.empty() ? sprite.Atlas + ' ' + std::to_string(sprite.Index) : sprite.Name;
  drawing.Add(*NamedAssets::Get<Sprite>(name), {corner.X, corner.Y, side, side}, {1, 1, 1, alpha},
              {});
}

bool IsLight(const Color& color) {
  return 0.3F * color.R + 0.59F * color.G + 0.11F * color.B > 0.45F;
}

// Returns the item's own colour, or the colour of the text if the item is white.
Color ColorOf(const TextItem& item, const Color& ofText) {
  const Color& own = item.Color;
  if (own.R == 1 && own.G == 1 && own.B == 1) return ofText * own;
  return {own.R, own.G, own.B, own.A * ofText.A};
}

void DrawLetter(Drawing& drawing, const TextCharacter& letter, const Color& color, bool isOutline) {
  const TextItem& item = letter.Item;
  const std::array<Vector2, 4>& corners = letter.Corners;
  const Font& font = Font::Standard();
  const Vector2 up = (corners[1] - corners[0]) / (font.Ascent() + font.Descent());
  Affine place{.X = {item.Size, 0}, .Y = up, .Origin = corners[0] + up * font.Descent()};
  const float advance = AdvanceOf(item);
  if (advance > 0) place.X = (corners[3] - corners[0]) / advance;
  if (item.IsItalic) place.Y += place.X * kSlant;
  Color shown = ColorOf(item, color);
  const Color& ground = drawing.Ground().Color;
  if (isOutline) {
    shown = {ground.R * kOutlineShade, ground.G * kOutlineShade, ground.B * kOutlineShade, shown.A};
  } else if (drawing.KeepsTextReadable() && !(item.IsBold && IsLight(shown))) {
    shown = Theme::Current().ReadableOn(ground, shown);
  }
  for (const Glyph& glyph : item.Glyphs) {
    Affine own = place;
    own.Origin = place(glyph.Offset);
    drawing.Add(Drawing::Letter{.Face = glyph.Face,
                                .Glyph = glyph.Index,
                                .Stroke = glyph.Stroke,
                                .Outline = isOutline ? kOutline : 0,
                                .Place = own,
                                .Color = shown});
    place.Origin += place.X * glyph.Advance;
  }
}

}  // namespace

Vector2 TextLayout::SizeWithin(const RichText& text, const TextStyle& style, float width) {
  if (text.Items.empty()) return {};
  return SizeOf(BreakLines(text, FindPhrases(text.Items), style, width).Lines);
}

TextLayout::TextLayout(const RichText& text, const TextStyle& style, const Rect& place) {
  Fitted fitted = Fit(text, style, place);
  Lines = std::move(fitted.Lines);
  const RichText& shown = fitted.Changed ? *fitted.Changed : text;
  const Font& font = Font::Standard();
  Characters.reserve(shown.Items.size());
  float top =
      place.Top() - (place.Height - SizeOf(Lines).Y) * FractionOn(Axis::Vertical, style.Alignment);
  for (TextLine& line : Lines) {
    const float free = place.Width - line.Extent.Width;
    line.Extent.X = place.X + free * FractionOn(Axis::Horizontal, style.Alignment);
    line.Extent.Y = top - line.Extent.Height;
    const float size = line.Extent.Height / font.LineHeight();
    const float baseline = top - font.Ascent() * size;
    float x = line.Extent.X + (line.First == 0 ? shown.Indent : 0);
    bool isMixed = false;
    for (size_t i = line.First; i < line.First + line.Count; ++i) {
      const TextItem& item = shown.Items[i];
      const float width = WidthOf(item);
      const float right = x + width - (item.Letter == '\n' ? 0 : item.Space);
      const float bottom = baseline - font.Descent() * item.Size;
      const float upper = baseline + font.Ascent() * item.Size;
      Characters.push_back(
          {.Item = item,
           .Line = static_cast<int>(&line - Lines.data()),
           .Baseline = baseline,
           .Corners = {{{x, bottom}, {x, upper}, {right, upper}, {right, bottom}}}});
      x += width;
      isMixed |= item.Level != 0;
    }
    if (isMixed) Reorder(std::span(Characters).last(line.Count), line, shown.RunsFromRight);
    top -= line.Extent.Height;
  }
}

// Draws each character between its corners, which may have been moved. The outlines of bold letters
// are drawn first, so that they don't cover other letters.
void TextLayout::Draw(Drawing& drawing, const RichText& text, const Color& color,
                      size_t count) const {
  const size_t end = std::min(Characters.size(), count);
  const auto isOutlined = [&](const TextCharacter& each) {
    return each.Item.IsBold && !each.Item.IsSprite() && each.IsVisible() && IsLight(color) &&
           IsLight(ColorOf(each.Item, color));
  };
  for (size_t i = 0; i < end; ++i) {
    if (isOutlined(Characters[i])) DrawLetter(drawing, Characters[i], color, true);
  }
  for (size_t i = 0; i < end; ++i) {
    const auto& [item, line, baseline, corners] = Characters[i];
    if (!Characters[i].IsVisible()) continue;
    if (item.IsSprite()) {
      DrawSprite(drawing, text.Sprites[static_cast<size_t>(item.Sprite)], corners, color.A);
      continue;
    }
    DrawLetter(drawing, Characters[i], color, false);
  }
  DrawLinks(drawing, color, count);
}

// Underlines links, separately on each line.
void TextLayout::DrawLinks(Drawing& drawing, const Color& color, size_t count) const {
  const size_t end = std::min(Characters.size(), count);
  for (size_t i = 0; i < end;) {
    const TextCharacter& first = Characters[i++];
    if (first.Item.Link < 0 || !(first.Item.Size > 0)) continue;
    float left = first.Corners[0].X;
    float right = first.Corners[3].X;
    for (;
         i < end && Characters[i].Item.Link == first.Item.Link && Characters[i].Line == first.Line;
         ++i) {
      left = std::min(left, Characters[i].Corners[0].X);
      right = std::max(right, Characters[i].Corners[3].X);
    }
    const float thickness = first.Item.Size * kLinkLine;
    drawing.Add({left, first.Baseline - 3 * thickness, right - left, thickness},
                ColorOf(first.Item, color));
  }
}

}  // namespace Platform
