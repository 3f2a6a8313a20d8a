#include "platform/ui/label.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "base/text.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/picture/drawing.h"
#include "platform/ui/camera.h"
#include "platform/ui/layout.h"

namespace Platform {
namespace {

const Registered<Label> registered;

constexpr float kNoLimit = std::numeric_limits<float>::infinity();
constexpr float kTolerance = 0.01F;  // so that a text fits into the size that it asked for
constexpr float kSlant = 0.2F;       // of italic letters

}  // namespace

void Label::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  Change();
}

void Label::SetRichText(bool isRichText) {
  if (std::exchange(_isRichText, isRichText) != isRichText) Change();
}

void Label::SetFont(std::shared_ptr<Platform::Font> font) {
  _font = std::move(font);
  Change();
}

void Label::SetFontSize(float size) {
  if (!(size >= 0) || !IsNumber(size)) {
    return Rectangle().Complain("Label._fontSize was given what is no size");
  }
  if (std::exchange(_fontSize, size) != size) Change();
}

void Label::SetAlignment(Platform::Alignment alignment) {
  _alignment = alignment;
  Forget();
}

void Label::SetWraps(bool wraps) {
  if (std::exchange(_wraps, wraps) != wraps) Change();
}

void Label::Forget() {
  _isPlaced = false;
  ++_version;
}

void Label::Change() {
  _isRead = false;
  Forget();
  if (IsActiveAndEnabled()) Layout::Current().MarkDirty(Rectangle(), "the text");
}

const RichText& Label::Content() const {
  if (!_isRead) {
    _content =
        _isRichText ? RichText::Read(_text, _fontSize) : RichText::ReadPlain(_text, _fontSize);
    _isRead = true;
  }
  return _content;
}

const Font& Label::UsedFont() const {
  static const Platform::Font standard;
  return _font ? *_font : standard;
}

float Label::WidthOf(const TextItem& item) const {
  if (item.Letter == '\n') return 0;
  const float width = item.IsSprite() ? 1 : UsedFont().AdvanceOf(item.Letter, item.IsBold);
  return width * item.Size + item.Space;
}

// A line ends where the text says so, or before the word that no longer fits. Blanks at its end
// take no room.
std::vector<Label::Line> Label::BreakLines(float width) const {
  const std::vector<TextItem>& items = Content().Items;
  std::vector<Line> lines(1);
  float wanted = Content().Indent;  // with blanks that may turn out to be the last
  float beforeWord = 0;             // the line's width if the word at hand moves on
  size_t word = 0;
  const auto begin = [&](size_t first) {
    lines.back().Count = first - lines.back().First;
    lines.push_back({first, 0, {}});
  };
  for (size_t i = 0; i < items.size(); ++i) {
    const TextItem& item = items[i];
    const float advance = WidthOf(item);
    if (!item.IsSpace() && wanted + advance > width + kTolerance && i > lines.back().First) {
      const bool isWholeWord = word > lines.back().First;
      const size_t first = isWholeWord ? word : i;
      if (isWholeWord) lines.back().Extent.Width = beforeWord;
      begin(first);
      wanted = 0;
      for (size_t moved = first; moved < i; ++moved)
        wanted += WidthOf(items[moved]);
    }
    wanted += advance;
    if (item.IsSpace()) {
      word = i + 1;
      beforeWord = lines.back().Extent.Width;
    } else {
      lines.back().Extent.Width = wanted;
    }
    if (item.Letter != '\n') continue;
    begin(i + 1);
    wanted = 0;
    beforeWord = 0;
  }
  lines.back().Count = items.size() - lines.back().First;
  for (Line& line : lines) {
    float size = line.Count == 0 ? _fontSize : 0;
    for (size_t i = line.First; i < line.First + line.Count; ++i)
      size = std::max(size, items[i].Size);
    line.Extent.Height = size * UsedFont().LineHeight();
  }
  return lines;
}

Vector2 Label::PreferredSizeWithin(float width) const {
  Vector2 size;
  if (Content().Items.empty()) return size;
  for (const Line& line : BreakLines(width)) {
    size.X = std::max(size.X, line.Extent.Width);
    size.Y += line.Extent.Height;
  }
  return size;
}

float Label::PreferredWidth() const {
  return PreferredSizeWithin(kNoLimit).X;
}

float Label::PreferredHeight() const {
  return PreferredSizeWithin(_wraps ? Rectangle().Width() : kNoLimit).Y;
}

void Label::Place() const {
  if (_isPlaced) return;
  _isPlaced = true;
  const Rect rect = Rectangle().Rect();
  _lines = BreakLines(_wraps ? rect.Width : kNoLimit);
  _characters.clear();
  float height = 0;
  for (const Line& line : _lines)
    height += line.Extent.Height;
  float top = rect.Top() - (rect.Height - height) * FractionOn(Axis::Vertical, _alignment);
  const std::vector<TextItem>& items = Content().Items;
  for (Line& line : _lines) {
    const float free = rect.Width - line.Extent.Width;
    line.Extent.X = rect.X + free * FractionOn(Axis::Horizontal, _alignment);
    line.Extent.Y = top - line.Extent.Height;
    const float size = line.Extent.Height / UsedFont().LineHeight();
    const float baseline = top - UsedFont().Ascent() * size;
    float x = line.Extent.X + (line.First == 0 ? Content().Indent : 0);
    for (size_t i = line.First; i < line.First + line.Count; ++i) {
      const TextItem& item = items[i];
      const float right = x + WidthOf(item) - (item.Letter == '\n' ? 0 : item.Space);
      const float bottom = baseline - UsedFont().Descent() * item.Size;
      const float upper = baseline + UsedFont().Ascent() * item.Size;
      _characters.push_back(
          {.Item = item,
           .Line = static_cast<int>(&line - _lines.data()),
           .Baseline = baseline,
           .Corners = {{{x, bottom}, {x, upper}, {right, upper}, {right, bottom}}}});
      x += WidthOf(item);
    }
    top -= line.Extent.Height;
  }
}

const std::vector<Label::Character>& Label::Characters() const {
  Place();
  return _characters;
}

const std::vector<Label::Line>& Label::Lines() const {
  Place();
  return _lines;
}

Rect Label::TextBounds() const {
  if (CharacterCount() == 0) return {};
  const std::vector<Line>& lines = Lines();
  float left = kNoLimit;
  float right = -kNoLimit;
  for (const Line& line : lines) {
    left = std::min(left, line.Extent.X);
    right = std::max(right, line.Extent.Right());
  }
  const float bottom = lines.back().Extent.Y;
  return {left, bottom, right - left, lines.front().Extent.Top() - bottom};
}

void Label::MoveCharacter(size_t index, const std::array<Vector2, 4>& corners) {
  Place();
  _characters.at(index).Corners = corners;
}

size_t Label::LetterCount() const {
  return static_cast<size_t>(std::ranges::count_if(
      Content().Items, [](const TextItem& item) { return !item.IsSprite() && !item.IsSpace(); }));
}

std::string Label::ShownText() const {
  std::string shown;
  const std::vector<TextItem>& items = Content().Items;
  const size_t count = std::min(items.size(), static_cast<size_t>(std::max(_visibleCharacters, 0)));
  for (size_t i = 0; i < count; ++i) {
    if (!items[i].IsSprite()) {
      Base::AppendCodePoint(shown, items[i].Letter);
      continue;
    }
    const TextSprite& sprite = Sprites()[static_cast<size_t>(items[i].Sprite)];
    shown += '[' + (sprite.Name.empty() ? std::to_string(sprite.Index) : sprite.Name) + ']';
  }
  return shown;
}

const TextLink* Label::LinkAt(Vector2 screen) const {
  const Vector2 point = Camera::Main().ScreenPointToLocal(Rectangle(), screen);
  const std::vector<Character>& characters = Characters();
  const size_t count =
      std::min(characters.size(), static_cast<size_t>(std::max(_visibleCharacters, 0)));
  for (size_t i = 0; i < count; ++i) {
    const Character& character = characters[i];
    if (character.Item.Link < 0) continue;
    const Vector2 low = character.Corners[0];
    const Vector2 size = character.Corners[2] - low;
    if (Rect{low.X, low.Y, size.X, size.Y}.Contains(point)) {
      return &Links()[static_cast<size_t>(character.Item.Link)];
    }
  }
  return nullptr;
}

// Their corners say where they are, also once they were moved.
void Label::Draw(Drawing& drawing) const {
  const Platform::Color color = DrawnColor();
  const Platform::Font& font = UsedFont();
  const std::vector<Character>& characters = Characters();
  const size_t count =
      std::min(characters.size(), static_cast<size_t>(std::max(_visibleCharacters, 0)));
  const float below = font.Descent() / (font.Ascent() + font.Descent());
  for (size_t i = 0; i < count; ++i) {
    const auto& [item, line, baseline, corners] = characters[i];
    if (!characters[i].IsVisible() || item.IsSprite()) continue;
    const Font::Glyph& glyph = font.GlyphOf(item.Letter, item.IsBold);
    const Vector2 up = corners[1] - corners[0];
    Affine place{.X = {item.Size, 0},
                 .Y = up / (font.Ascent() + font.Descent()),
                 .Origin = corners[0] + up * below};
    if (glyph.Advance > 0) place.X = (corners[3] - corners[0]) / glyph.Advance;
    if (item.IsItalic) place.Y += place.X * kSlant;
    drawing.Add(Drawing::Letter{.Face = glyph.Face,
                                .Glyph = glyph.Index,
                                .IsEmboldened = glyph.IsEmboldened,
                                .Place = place,
                                .Color = color * item.Color});
  }
}

void Label::OnEnabled() {
  Graphic::OnEnabled();
  Change();
}

void Label::OnDisabled() {
  Graphic::OnDisabled();
  Layout::Current().MarkDirty(Rectangle(), "the text");
}

void Label::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_text, _isRichText, _font, _fontSize, _alignment, _wraps, _visibleCharacters));
  fields.Animated<&Label::FontSize, &Label::SetFontSize>("fontSize");
  fields.Animated("visibleCharacters", _visibleCharacters);
  fields.Call("SetText", &Label::SetText);
}

}  // namespace Platform
