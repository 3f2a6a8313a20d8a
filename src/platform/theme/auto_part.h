#pragma once

#include <string_view>

#include "base/enum_names.h"
#include "platform/ui/ui_component.h"

namespace Platform {

class Drawing;

enum class AutoKind : uint8_t {
  None,  // not drawn by the theme
  Screen,
  Shade,   // covers the screen behind a popup
  Window,  // the window of a popup
  Ribbon,  // the title bar of a popup
  Menu,    // at the bottom of a screen
  Card,
  Well,  // a darker area in a card
  Chip,  // a rounded well that shows an amount
  Badge,
  Text,
  Picture,
  Button,
  Toggle,
  Slider,
  Field,
  DropDown,
  Bar,  // shows a percentage: see IReadable
};
constexpr auto EnumNames(AutoKind) {
  using enum AutoKind;
  return std::to_array<Base::EnumEntry>({{None, "None"},
                                         {Screen, "Screen"},
                                         {Shade, "Shade"},
                                         {Window, "Window"},
                                         {Ribbon, "Ribbon"},
                                         {Menu, "Menu"},
                                         {Card, "Card"},
                                         {Well, "Well"},
                                         {Chip, "Chip"},
                                         {Badge, "Badge"},
                                         {Text, "Text"},
                                         {Picture, "Picture"},
                                         {Button, "Button"},
                                         {Toggle, "Toggle"},
                                         {Slider, "Slider"},
                                         {Field, "Field"},
                                         {DropDown, "DropDown"},
                                         {Bar, "Bar"}});
}

// Whether a button with this name leads out of a screen.
bool IsWayOut(std::string_view name);

// Lets the theme draw an object. Objects whose look or position isn't defined in a layout file get
// this component automatically.
class AutoPart : public UiComponent {
 public:
  AutoKind Kind() const { return _kind; }
  void SetKind(AutoKind kind) { _kind = kind; }

  // Draws the whole object, including its graphic.
  void Draw(Drawing& drawing) const;

  void Describe(Fields& fields) override;

 private:
  AutoKind _kind = AutoKind::None;
};

}  // namespace Platform
