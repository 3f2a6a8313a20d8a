#include "platform/theme/theme.h"

#include <algorithm>
#include <cmath>

#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/math/hex_color.h"
#include "platform/scene/game_object.h"
#include "platform/theme/theme_text.h"

namespace Platform {
namespace {

const Registered<Theme> registered;

constexpr std::string_view kFile = "templates/Theme.tree";

constexpr float kMinContrast = 3;

// Returns the luminance of a colour. Squaring the channels approximates the screen's gamma curve.
float LuminanceOf(const Color& color) {
  return 0.2126F * color.R * color.R + 0.7152F * color.G * color.G + 0.0722F * color.B * color.B;
}

class ThemeSystem : public RuntimeSystem {
 public:
  ThemeSystem() {
    const PackedFiles& files = Host::Current().Packed();
    const std::string text = files.Has(kFile) ? files.ReadText(kFile) : std::string(kThemeText);
    _template = Template::Read(text, std::string(kFile));
    _theme = _template->Object().Get<Theme>();
    if (!_theme || _theme->Surfaces.empty()) {
      throw std::runtime_error(std::string(kFile) + " has no theme");
    }
  }
  const Theme& Get() const { return *_theme; }

 private:
  std::shared_ptr<Template> _template;
  const Theme* _theme;
};

}  // namespace

bool ParseField(std::string_view text, HexColor& to) {
  const std::optional<Color> color = ParseHexColor(text);
  if (!color || color->A != 1) return false;
  to = {*color};
  return true;
}

const Theme& Theme::Current() {
  return Runtime::Current().System<ThemeSystem>().Get();
}

void Shade::Describe(Fields& fields) {
  fields(FIELDS(Top, Bottom));
}

const Shade& Theme::ButtonShade(ButtonLook look) const {
  switch (look) {
    case ButtonLook::Green:
      return Green;
    case ButtonLook::Gold:
      return Gold;
    case ButtonLook::Red:
      return Red;
    case ButtonLook::Tab:
      return Tab;
    case ButtonLook::OpenTab:
      return OpenTab;
    case ButtonLook::Grey:
      return Grey;
    default:
      return Blue;
  }
}

const Shade& Theme::Surface(int depth) const {
  return Surfaces[std::min(static_cast<size_t>(std::max(depth, 0)), Surfaces.size() - 1)];
}

Color Theme::ReadableOn(const Color& background, const Color& text) const {
  const float backgroundLuminance = LuminanceOf(background);
  const auto contrast = [&](const Color& color) {
    const float textLuminance = LuminanceOf(color);
    return (std::max(textLuminance, backgroundLuminance) + 0.05F) /
           (std::min(textLuminance, backgroundLuminance) + 0.05F);
  };
  if (contrast(text) >= kMinContrast) return text;
  Color readable = contrast(Text) >= contrast(DarkText) ? Text : DarkText;
  readable.A = text.A;
  return readable;
}

void Theme::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(Background, Ink, Dim, Surfaces, Window, Ribbon, Badge, Tab, OpenTab, Menu, Text,
                DarkText));
  fields(FIELDS(Green, Gold, Blue, Grey, Red, Bar, Knob, Chosen, BarGround));
  fields(FIELDS(LeftOfGame, RightOfGame));
  fields(FIELDS(ButtonSound, BackSound, TabSound, SwitchSound, SwitchOffSound, PopupOpenSound,
                PopupCloseSound));
  fields(FIELDS(Radius, SmallRadius, RimWidth, Edge, Padding, Gap));
  fields(FIELDS(TitleSize, TextSize, SmallestTextSize));
  fields(FIELDS(ButtonHeight, ToggleHeight, StateHeight, BarHeight, PictureSize));
}

}  // namespace Platform
