#include "platform/ui/label.h"

#include <algorithm>
#include <limits>

#include "base/text.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"
#include "platform/ui/layout.h"
#include "platform/ui/text_shaping.h"

namespace Platform {
namespace {

const Registered<Label> registered;

constexpr float kNoLimit = std::numeric_limits<float>::infinity();

}  // namespace

void Label::SetText(std::string text) {
  if (text == _text) return;
  _text = std::move(text);
  Change();
}

void Label::SetRichText(bool isRichText) {
  if (std::exchange(_isRichText, isRichText) != isRichText) Change();
}

void Label::SetFontSize(float size) {
  if (!(size >= 0) || !IsNumber(size)) {
    return Rectangle().Complain("Label._fontSize must be a finite number, 0 or more");
  }
  if (std::exchange(_fontSize, size) != size) Change();
}

void Label::SetSmallestFontSize(float size) {
  if (std::exchange(_smallestFontSize, size) != size) Forget();
}

void Label::SetBold(bool isBold) {
  if (std::exchange(_isBold, isBold) != isBold) Change();
}

void Label::SetAlignment(Platform::Alignment alignment) {
  if (std::exchange(_alignment, alignment) != alignment) Forget();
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
    for (TextItem& item : _content.Items)
      item.IsBold |= _isBold;
    Shape(_content);
    _isRead = true;
  }
  return _content;
}

TextStyle Label::Style() const {
  return {.Size = _fontSize,
          .Alignment = _alignment,
          .Wraps = _wraps,
          .SmallestSize = _smallestFontSize};
}

Vector2 Label::PreferredSizeWithin(float width) const {
  return TextLayout::SizeWithin(Content(), Style(), width);
}

float Label::PreferredWidth() const {
  return PreferredSizeWithin(kNoLimit).X;
}

float Label::PreferredHeight() const {
  return PreferredSizeWithin(_wraps ? Rectangle().Width() : kNoLimit).Y;
}

TextLayout& Label::Placed() const {
  if (!std::exchange(_isPlaced, true)) {
    _layout = TextLayout(Content(), Style(), Rectangle().Rect());
  }
  return _layout;
}

const std::vector<Label::Character>& Label::Characters() const {
  return Placed().Characters;
}

const std::vector<Label::Line>& Label::Lines() const {
  return Placed().Lines;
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
  Placed().Characters.at(index).Corners = corners;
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

void Label::Draw(Drawing& drawing) const {
  Placed().Draw(drawing, Content(), DrawnColor(),
                static_cast<size_t>(std::max(_visibleCharacters, 0)));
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
  fields(FIELDS(_text, _isRichText, _fontSize, _smallestFontSize, _isBold, _alignment, _wraps,
                _visibleCharacters));
  fields.Animated<&Label::FontSize, &Label::SetFontSize>("fontSize");
  fields.Animated("visibleCharacters", _visibleCharacters);
  fields.Call("SetText", &Label::SetText);
}

}  // namespace Platform
