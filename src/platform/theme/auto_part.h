#pragma once

#include <string>

#include "base/enum_names.h"
#include "platform/ui/axis.h"
#include "platform/ui/ui_component.h"

namespace Platform {

class Drawing;

enum class AutoKind : uint8_t {
  Room,   // for what code will put there
  Drawn,  // has a look and a size of its own, and only needs a place
  Screen,
  Shade,   // over what lies below a popup
  Window,  // of a popup
  Ribbon,  // with its title
  Menu,    // at the foot of a screen
  Card,
  Well,  // a darker place in a card
  Chip,  // with an amount
  Badge,
  Group,  // without a frame
  List,
  Text,
  Picture,
  Button,  // for something that the player does here
  Tab,     // a button with a life of its own, among the other parts
  Toggle,
  Slider,
  ScrollBar,
  Field,
  DropDown,
  State,
  Inner,  // a part of a control, which shows it itself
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

// Who says where it is.
enum class AutoPlace : uint8_t {
  Given,   // its own transform
  Rows,    // the rows of its parent
  Shared,  // the same, with neighbours of which one is seen at a time
  Copied,  // where it is copied to; nobody may care, and then it is lined up with the others
};
constexpr auto EnumNames(AutoPlace) {
  using enum AutoPlace;
  return std::to_array<Base::EnumEntry>(
      {{Given, "Given"}, {Rows, "Rows"}, {Shared, "Shared"}, {Copied, "Copied"}});
}

// Marks what nobody has drawn and placed yet: the theme gives it its look, and the rows of its
// parent a place. Whoever draws the thing leaves this out.
class AutoPart : public UiComponent {
 public:
  AutoKind Kind() const { return _kind; }
  // What it is called on the screen.
  const std::string& Name() const { return _name; }
  void Set(AutoKind kind, std::string name, AutoPlace place);
  AutoPlace PlacedBy() const { return _placedBy; }
  void SetPlacedBy(AutoPlace place) { _placedBy = place; }
  bool IsInRows() const { return _placedBy == AutoPlace::Rows || SharesPlace(); }
  bool SharesPlace() const { return _placedBy == AutoPlace::Shared; }
  // A copy that nobody has moved, or only the rows have.
  bool IsLeftAlone() const;
  bool KeepsSize() const { return _placedBy == AutoPlace::Copied || _kind == AutoKind::Drawn; }

  // Whether there is room for its name above it.
  bool ShowsName() const { return _showsName; }
  void ShowName(bool shows) { _showsName = shows; }
  // From the parent's upper left corner. If that is what it was told before, it stays where
  // somebody may have moved it since.
  void Place(Axis axis, float start, float size);

  // With all that is on its object.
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
