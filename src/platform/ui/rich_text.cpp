#include "platform/ui/rich_text.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>
#include <utility>

#include "base/text.h"
#include "platform/math/hex_color.h"

namespace Platform {
namespace {

constexpr size_t kLongestTag = 256;

// Known tags that would only change the look. They are neither applied nor shown.
constexpr auto kLookTags = std::to_array<std::string_view>(
    {"u",      "s",      "font",   "material", "align",       "alpha",     "sup",
     "sub",    "cspace", "mspace", "voffset",  "line-height", "indent",    "line-indent",
     "margin", "mark",   "style",  "gradient", "nobr",        "smallcaps", "rotate"});

struct NamedColor {
  std::string_view Name;
  Color Value;
};
constexpr auto kColors = std::to_array<NamedColor>({{"black", {0, 0, 0, 1}},
                                                    {"blue", {0, 0, 1, 1}},
                                                    {"green", {0, 1, 0, 1}},
                                                    {"grey", {0.5F, 0.5F, 0.5F, 1}},
                                                    {"gray", {0.5F, 0.5F, 0.5F, 1}},
                                                    {"orange", {1, 0.5F, 0, 1}},
                                                    {"purple", {0.63F, 0.13F, 0.94F, 1}},
                                                    {"red", {1, 0, 0, 1}},
                                                    {"white", {1, 1, 1, 1}},
                                                    {"yellow", {1, 0.92F, 0.016F, 1}}});

template <class Number>
std::optional<Number> ReadNumber(std::string_view text) {
  Number number{};
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  const bool isWhole = error == std::errc() && end == text.data() + text.size();
  return isWhole && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

// Reads "#FF8000" or the name of a colour.
std::optional<Color> ReadColor(std::string_view text) {
  if (text.starts_with('#')) return ParseHexColor(text);
  const auto named = std::ranges::find(kColors, text, &NamedColor::Name);
  return named == kColors.end() ? std::nullopt : std::optional(named->Value);
}

// A tag such as <sprite="TextIcons" index=29>: a name, its value, and attributes.
struct Tag {
  std::string_view Name;
  std::string_view Value;
  struct Attribute {
    std::string_view Name;
    std::string_view Value;
  };
  std::vector<Attribute> Attributes;
  bool IsEnd = false;

  std::string_view Get(std::string_view name) const {
    const auto found = std::ranges::find(Attributes, name, &Attribute::Name);
    return found == Attributes.end() ? std::string_view() : found->Value;
  }
};

std::string_view TakeValue(std::string_view& text) {
  const bool isQuoted = text.starts_with('"');
  if (isQuoted) text.remove_prefix(1);
  const size_t end = std::min(text.find(isQuoted ? '"' : ' '), text.size());
  const std::string_view value = text.substr(0, end);
  text.remove_prefix(std::min(end + 1, text.size()));
  return value;
}

Tag ReadTag(std::string_view text) {
  Tag tag;
  if (text.starts_with('/')) {
    tag.IsEnd = true;
    text.remove_prefix(1);
  }
  bool isFirst = true;
  while (!(text = Base::Trim(text)).empty()) {
    const size_t end = std::min(text.find_first_of("= "), text.size());
    const std::string_view name = text.substr(0, end);
    const bool hasValue = end < text.size() && text[end] == '=';
    text.remove_prefix(std::min(end + 1, text.size()));
    const std::string_view value = hasValue ? TakeValue(text) : std::string_view();
    if (std::exchange(isFirst, false)) {
      tag.Name = name;
      tag.Value = value;
    } else {
      tag.Attributes.push_back({name, value});
    }
  }
  return tag;
}

class Reader {
 public:
  explicit Reader(float size) : _baseSize(size) { _look.Size = size; }

  RichText Read(std::string_view text, bool hasTags) {
    while (!text.empty()) {
      if (hasTags && text.front() == '<' && TakeTag(text)) continue;
      const char32_t letter = Base::TakeCodePoint(text);
      if (letter != '\r') AddLetter(letter);
    }
    // In rich text, a line break at the end doesn't begin another line.
    if (hasTags && !_text.Items.empty() && _text.Items.back().Letter == '\n')
      _text.Items.pop_back();
    return std::move(_text);
  }

 private:
  // Returns false if the text doesn't begin with a known tag.
  bool TakeTag(std::string_view& text) {
    const size_t end = text.substr(0, kLongestTag).find('>');
    if (end == std::string_view::npos) return false;
    const std::string_view inside = text.substr(1, end - 1);
    if (inside.find('<') != std::string_view::npos) return false;
    const Tag tag = ReadTag(inside);
    if (_isLiteral && !(tag.IsEnd && tag.Name == "noparse")) return false;
    if (!Follow(tag)) return false;
    text.remove_prefix(end + 1);
    return true;
  }

  bool Follow(const Tag& tag) {
    if (tag.Name == "b") return Count(_boldCount, tag);
    if (tag.Name == "i") return Count(_italicCount, tag);
    if (tag.Name == "noparse") {
      _isLiteral = !tag.IsEnd;
      return true;
    }
    if (tag.Name == "color") return FollowColor(tag, ReadColor(tag.Value));
    if (tag.Name.starts_with('#')) return FollowColor(tag, ParseHexColor(tag.Name));
    if (tag.Name == "size") return FollowSize(tag);
    if (tag.Name == "space") return FollowSpace(tag.Value);
    if (tag.Name == "sprite") return FollowSprite(tag);
    if (tag.Name == "link") return FollowLink(tag);
    if (tag.Name == "br") {
      AddLetter('\n');
      return true;
    }
    return std::ranges::find(kLookTags, tag.Name) != kLookTags.end();
  }

  static bool Count(int& count, const Tag& tag) {
    count = std::max(count + (tag.IsEnd ? -1 : 1), 0);
    return true;
  }

  bool FollowColor(const Tag& tag, const std::optional<Color>& color) {
    if (tag.IsEnd) return Leave(_colors, _look.Color);
    if (!color) return false;
    _colors.push_back(std::exchange(_look.Color, *color));
    return true;
  }

  // The value is a size ("20"), or relative to the label's font size ("+5" or "50%").
  bool FollowSize(const Tag& tag) {
    if (tag.IsEnd) return Leave(_sizes, _look.Size);
    std::string_view value = tag.Value;
    const bool isPart = value.ends_with('%');
    const bool isDifference = value.starts_with('+') || value.starts_with('-');
    if (isPart) value.remove_suffix(1);
    if (value.starts_with('+')) value.remove_prefix(1);
    const std::optional<float> number = ReadNumber<float>(value);
    if (!number) return false;
    const float size = isPart ? _baseSize * *number / 100 : *number;
    _sizes.push_back(_look.Size);
    _look.Size = std::max(isDifference && !isPart ? _baseSize + size : size, 0.0F);
    return true;
  }

  bool FollowSpace(std::string_view value) {
    const bool isInLetters = value.ends_with("em");
    if (isInLetters) value.remove_suffix(2);
    const std::optional<float> space = ReadNumber<float>(value);
    if (!space) return false;
    const float room = isInLetters ? *space * _look.Size : *space;
    if (_text.Items.empty()) {
      _text.Indent += room;
    } else {
      _text.Items.back().Space += room;
    }
    return true;
  }

  bool FollowSprite(const Tag& tag) {
    TextSprite sprite;
    sprite.Name = tag.Get("name");
    const std::optional<int> place = ReadNumber<int>(tag.Value);
    if (!place) sprite.Atlas = tag.Value;
    sprite.Index = place.value_or(ReadNumber<int>(tag.Get("index")).value_or(-1));
    if (sprite.Name.empty() && sprite.Index < 0) return false;
    TextItem item = Item();
    item.Sprite = static_cast<int32_t>(_text.Sprites.size());
    _text.Items.push_back(item);
    _text.Sprites.push_back(std::move(sprite));
    return true;
  }

  bool FollowLink(const Tag& tag) {
    _look.Link = tag.IsEnd ? -1 : static_cast<int32_t>(_text.Links.size());
    if (!tag.IsEnd) _text.Links.push_back({std::string(tag.Value), ""});
    return true;
  }

  template <class T>
  static bool Leave(std::vector<T>& outer, T& value) {
    if (outer.empty()) return true;
    value = outer.back();
    outer.pop_back();
    return true;
  }

  TextItem Item() const {
    TextItem item = _look;
    item.IsBold = _boldCount > 0;
    item.IsItalic = _italicCount > 0;
    return item;
  }

  void AddLetter(char32_t letter) {
    TextItem item = Item();
    item.Letter = letter;
    _text.Items.push_back(item);
    if (item.Link >= 0) {
      Base::AppendCodePoint(_text.Links[static_cast<size_t>(item.Link)].Text, letter);
    }
  }

  RichText _text;
  float _baseSize;
  TextItem _look;  // the look of the next items
  std::vector<Color> _colors;
  std::vector<float> _sizes;
  int _boldCount = 0;
  int _italicCount = 0;
  bool _isLiteral = false;
};

}  // namespace

bool TextItem::IsSpace() const {
  return !IsSprite() && (Letter == ' ' || Letter == '\n' || Letter == '\t' || Letter == 0xA0 ||
                         Letter == 0x200B || Letter == 0x3000);
}

RichText RichText::Read(std::string_view text, float size) {
  return Reader(size).Read(text, true);
}

RichText RichText::ReadPlain(std::string_view text, float size) {
  return Reader(size).Read(text, false);
}

}  // namespace Platform
