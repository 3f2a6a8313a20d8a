#pragma once

#include <string>

#include "base/enum_names.h"
#include "platform/ui/axis.h"
#include "platform/ui/ui_component.h"

namespace Platform {

class Drawing;

enum class AutoKind : uint8_t {
  Room,   // empty; code fills it later
  Drawn,  // has its own look and size, and only needs a position
  Screen,
  Shade,   // covers the screen behind a popup
  Window,  // the window of a popup
  Ribbon,  // the title bar of a popup
  Menu,    // at the bottom of a screen
  Card,
  Well,  // a darker area in a card
  Chip,  // a rounded well that shows an amount
  Badge,
  Group,  // without a frame
  List,
  Text,
  Picture,
  Button,  // a plain button; AutoRows moves it to the bottom
  Tab,     // a button with other components on its object; it isn't moved to the bottom
  Toggle,
  Slider,
  ScrollBar,
  Field,
  DropDown,
  State,  // shows a word or a number: see IReadable
  Inner,  // not drawn by the theme, for example a part inside a slider
};
constexpr auto EnumNames(AutoKind) {
  using enum AutoKind;
  return std::to_array<Base::EnumEntry>(
      {{Room, "Room"},     {Drawn, "Drawn"},       {Screen, "Screen"},   {Shade, "Shade"},
       {Window, "Window"}, {Ribbon, "Ribbon"},     {Menu, "Menu"},       {Card, "Card"},
       {Well, "Well"},     {Chip, "Chip"},         {Badge, "Badge"},     {Group, "Group"},
       {List, "List"},     {Text, "Text"},         {Picture, "Picture"}, {Button, "Button"},
       {Tab, "Tab"},       {Toggle, "Toggle"},     {Slider, "Slider"},   {ScrollBar, "ScrollBar"},
       {Field, "Field"},   {DropDown, "DropDown"}, {State, "State"},     {Inner, "Inner"}});
}

// What decides where an object is placed.
enum class AutoPlace : uint8_t {
  Given,   // its own transform
  Rows,    // the rows of its parent
  Shared,  // like Rows, but several objects share one position, and only one of them is visible
  // For templates. Other code usually places their copies. If it doesn't, AutoRows does.
  Copied,
};
constexpr auto EnumNames(AutoPlace) {
  using enum AutoPlace;
  return std::to_array<Base::EnumEntry>(
      {{Given, "Given"}, {Rows, "Rows"}, {Shared, "Shared"}, {Copied, "Copied"}});
}

// Marks an object whose look or position isn't defined in its layout file. The theme draws the
// object, and the AutoRows of its parent place it. Objects that a layout file draws and places
// don't have this component.
class AutoPart : public UiComponent {
 public:
  AutoKind Kind() const { return _kind; }
  // The name that is shown on the screen.
  const std::string& Name() const { return _name; }
  void Set(AutoKind kind, std::string name, AutoPlace place);
  AutoPlace PlacedBy() const { return _placedBy; }
  void SetPlacedBy(AutoPlace place) { _placedBy = place; }
  bool IsInRows() const { return _placedBy == AutoPlace::Rows || SharesPlace(); }
  bool SharesPlace() const { return _placedBy == AutoPlace::Shared; }
  // Whether this is a copy that nothing except AutoRows has moved.
  bool IsLeftAlone() const;
  bool KeepsSize() const { return _placedBy == AutoPlace::Copied || _kind == AutoKind::Drawn; }

  // Whether the name is drawn above the object.
  bool ShowsName() const { return _showsName; }
  void ShowName(bool shows) { _showsName = shows; }
  // Sets the position, counted from the parent's upper left corner, and the size. Does nothing if
  // both are the same as in the last call, so that moves by other code are kept.
  void Place(Axis axis, float start, float size);

  // Draws the whole object, including its graphic.
  void Draw(Drawing& drawing) const;

  void OnRectangleChanged() override;
  void Describe(Fields& fields) override;

 private:
  AutoKind _kind = AutoKind::Room;
  std::string _name;
  AutoPlace _placedBy = AutoPlace::Given;

  // At run time.
  bool _showsName = false;
  Vector2 _start{-1, -1};
  Vector2 _size{-1, -1};
};

}  // namespace Platform
