#include "platform/theme/caption.h"

#include <array>
#include <unordered_map>

#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"
#include "platform/ui/font.h"
#include "platform/ui/text_layout.h"
#include "platform/ui/text_shaping.h"

namespace Platform {
namespace {

struct LaidOut {
  RichText Text;
  TextLayout Lines;
};

// Caches the layouts of captions, since the same ones are drawn in every frame.
class LaidOutCaptions : public RuntimeSystem {
 public:
  const LaidOut& Get(const Caption& caption) {
    _key.assign(caption.Text);
    const std::array<float, 6> numbers{caption.Place.X,      caption.Place.Y, caption.Place.Width,
                                       caption.Place.Height, caption.Size,    caption.SmallestSize};
    _key.append(reinterpret_cast<const char*>(&numbers), sizeof(numbers));
    _key += static_cast<char>(static_cast<int>(caption.Alignment) * 2 + (caption.IsBold ? 1 : 0));
    if (_known.size() > kMaxKnown) _known.clear();
    const auto [known, isNew] = _known.try_emplace(_key);
    if (isNew) LayOut(caption, known->second);
    return known->second;
  }

  RichText Read(std::string_view text, float size, bool isBold) const {
    RichText read = RichText::ReadPlain(text, size);
    for (TextItem& item : read.Items)
      item.IsBold = isBold;
    Shape(read, Standard);
    return read;
  }

  const Font Standard;

 private:
  static constexpr size_t kMaxKnown = 5000;

  void LayOut(const Caption& caption, LaidOut& to) const {
    to.Text = Read(caption.Text, caption.Size, caption.IsBold);
    const TextStyle style{.Font = &Standard,
                          .Size = caption.Size,
                          .Alignment = caption.Alignment,
                          .SmallestSize = caption.SmallestSize};
    to.Lines = TextLayout(to.Text, style, caption.Place);
  }

  std::unordered_map<std::string, LaidOut> _known;
  std::string _key;
};

LaidOutCaptions& Captions() {
  return Runtime::Current().System<LaidOutCaptions>();
}

bool IsCapital(char letter) {
  return letter >= 'A' && letter <= 'Z';
}
bool IsDigit(char letter) {
  return letter >= '0' && letter <= '9';
}

// ShownName removes these words, which say how an object is made, not what it is.
constexpr auto kBeginnings = std::to_array<std::string_view>({"OnClick", "On"});
constexpr auto kEndings = std::to_array<std::string_view>(
    {"Button", "Label", "Text", "Image", "Graphic", "Switch", "Bar", "Tab", "Toggle", "Panel",
     "Popup", "Screen", "Behaviour", "Container", "Object", "Clicked", "Click", "Pressed"});

}  // namespace

void Caption::Draw(Drawing& drawing) const {
  if (Text.empty() || !(Place.Width > 0) || !(Place.Height > 0)) return;
  LaidOutCaptions& captions = Captions();
  const LaidOut& shown = captions.Get(*this);
  shown.Lines.Draw(drawing, shown.Text, captions.Standard, Color);
}

float Caption::WidthOf(std::string_view text, float size, bool isBold) {
  const LaidOutCaptions& captions = Captions();
  return TextLayout::SizeWithin(captions.Read(text, size, isBold),
                                {.Font = &captions.Standard, .Size = size}, INFINITY)
      .X;
}

std::string ShownName(std::string_view name) {
  name.remove_prefix(std::min(name.find_first_not_of('_'), name.size()));
  for (const std::string_view beginning : kBeginnings) {
    const bool isWord = name.starts_with(beginning) && name.size() > beginning.size() &&
                        IsCapital(name[beginning.size()]);
    if (isWord) name.remove_prefix(beginning.size());
  }
  const auto hasPlainEnding = [&](std::string_view ending) {
    return name.ends_with(ending) && name.size() > ending.size();
  };
  for (auto ending = std::ranges::find_if(kEndings, hasPlainEnding); ending != kEndings.end();
       ending = std::ranges::find_if(kEndings, hasPlainEnding)) {
    name.remove_suffix(ending->size());
  }
  std::string shown;
  for (size_t i = 0; i < name.size(); ++i) {
    const char letter = name[i] == '_' ? ' ' : name[i];
    const char before = i > 0 ? name[i - 1] : ' ';
    const bool isAfterCapitals =
        IsCapital(before) && i + 1 < name.size() && name[i + 1] >= 'a' && name[i + 1] <= 'z';
    const bool beginsWord = (IsCapital(letter) && (!IsCapital(before) || isAfterCapitals)) ||
                            (IsDigit(letter) && !IsDigit(before));
    if (beginsWord && !shown.empty() && shown.back() != ' ') shown += ' ';
    shown += letter;
  }
  if (!shown.empty() && shown[0] >= 'a' && shown[0] <= 'z') shown[0] += 'A' - 'a';
  return shown;
}

}  // namespace Platform
