// Draws objects whose look isn't defined in a layout file (see AutoPart), in the style of the
// theme.
#include <algorithm>
#include <optional>

#include "base/number_text.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/picture/drawing.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/auto_rows.h"
#include "platform/theme/caption.h"
#include "platform/theme/missing_picture.h"
#include "platform/theme/theme.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/readable.h"
#include "platform/ui/scroll_bar.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"

namespace Platform {
namespace {

constexpr Color kFaintGround{0, 0, 0, 0.28F};
constexpr float kDimAlpha = 0.75F;
// How far backgrounds reach beyond their areas, in units. This covers the edges that screens leave
// free for notches.
constexpr float kBeyond = 400;
constexpr float kWindowShadow = 18;
constexpr float kWindowRadius = 1.5F;  // relative to the theme's radius
constexpr float kDrop = 4;
constexpr float kLight = 3;
constexpr float kLip = 8;  // height of the dark strip at the lower edge of a normal button
constexpr float kLine = 2;
constexpr float kBarRim = 2.5F;
constexpr float kDull = 0.7F;  // brightness of disabled buttons
// What Reading() returns for a switch that was never set.
constexpr std::string_view kNoState = "-1";
constexpr float kQuietBelow = 0.78F;  // buttons are grey below this fraction of the normal height
constexpr float kSwitchRatio = 1.75F;
constexpr float kBadgeSize = 30;
constexpr float kSelectedRim = 1.4F;  // rim width of selected objects, relative to the usual one

Rect Shrink(const Rect& area, float across, float along) {
  return {area.X + across, area.Y + along, std::max(area.Width - 2 * across, 0.0F),
          std::max(area.Height - 2 * along, 0.0F)};
}

Rect PartOf(const Rect& area, float from, float to) {
  return {area.X + area.Width * from, area.Y, area.Width * (to - from), area.Height};
}

bool HasPicture(const Graphic& graphic) {
  if (const auto* const image = dynamic_cast<const Image*>(&graphic)) {
    return image->Sprite() && image->Sprite()->Texture();
  }
  if (const auto* const image = dynamic_cast<const RawImage*>(&graphic)) {
    return image->Texture() != nullptr;
  }
  if (const auto* const figure = dynamic_cast<const SkeletonGraphic*>(&graphic)) {
    return figure->Data() != nullptr;
  }
  return typeid(graphic) != typeid(Graphic);
}

// Chooses the look of a button by the first word of its name.
ButtonLook LookFor(std::string_view name) {
  constexpr auto kOn = std::to_array<std::string_view>(
      {"Accept", "Agree", "Battle", "Claim", "Collect", "Confirm", "Continue", "Done", "Fight",
       "Next", "Ok", "Play", "Resume", "Right", "Save", "Start", "Upgrade", "Use", "Yes"});
  constexpr auto kCosts =
      std::to_array<std::string_view>({"Buy", "Pay", "Purchase", "Refill", "Revive", "Summon"});
  constexpr auto kAway = std::to_array<std::string_view>({"Decline", "Delete", "Refuse", "Remove"});
  const std::string_view word = name.substr(0, name.find(' '));
  const auto isIn = [&](const auto& words) {
    return std::ranges::find(words, word) != words.end();
  };
  if (isIn(kOn)) return ButtonLook::Green;
  if (isIn(kCosts)) return ButtonLook::Gold;
  return isIn(kAway) ? ButtonLook::Red : ButtonLook::Auto;
}

Color MiddleOf(const Shade& shade) {
  return Lerp(shade.Top, shade.Bottom, 0.5F);
}

class Look {
 public:
  Look(const AutoPart& part, Drawing& drawing)
      : _part(part),
        _object(part.Object()),
        _drawing(drawing),
        _theme(Theme::Current()),
        _area(part.Rectangle().Rect()) {
    for (const auto& component : _object.Components()) {
      const auto* const graphic = dynamic_cast<const Graphic*>(component.get());
      if (!graphic || component->IsDestroyed()) continue;
      _hasBackdrop = true;
      if (!graphic->IsVisible()) continue;
      if (component->IsEnabled()) {
        if (!_graphic) _graphic = graphic;
      } else {
        _isHidden = true;
      }
    }
    if (_graphic) {
      _tint = _graphic->DrawnColor();
      _isHidden = false;
    }
  }

  void Draw() {
    if (_isHidden) return;
    if (_graphic && HasPicture(*_graphic)) return DrawOwnPicture();
    switch (_part.Kind()) {
      case AutoKind::Screen:
        return DrawScreen();
      case AutoKind::Shade:
        return _drawing.Add({_area.X - kBeyond, _area.Y - kBeyond, _area.Width + 2 * kBeyond,
                             _area.Height + 2 * kBeyond},
                            {_theme.Dim.R, _theme.Dim.G, _theme.Dim.B, kDimAlpha});
      case AutoKind::Window:
        return DrawWindow();
      case AutoKind::Ribbon:
        return DrawRibbon();
      case AutoKind::Menu:
        _drawing.SetGround({MiddleOf(_theme.Menu), 0});
        return Plate(_area, _theme.Menu, {.Light = kLight});
      case AutoKind::Card:
        return DrawCard();
      case AutoKind::Well:
        return DrawWell(_theme.SmallRadius * 1.4F);
      case AutoKind::Chip:
        return DrawWell(_area.Height / 2);
      case AutoKind::Badge:
        _drawing.SetGround({_theme.Badge.Bottom, _drawing.Ground().Depth});
        return Plate(_area, _theme.Badge,
                     {.Radius = _area.Height / 2, .Drop = 2, .Rim = _theme.Text});
      case AutoKind::Picture:
        if (_hasBackdrop && !_graphic) return;
        return DrawMissingPicture(_drawing, _area, PictureName(), _tint, Change());
      case AutoKind::Button:
      case AutoKind::Tab:
        return DrawButton();
      case AutoKind::Toggle:
        return DrawToggle();
      case AutoKind::Slider:
        return DrawSlider();
      case AutoKind::ScrollBar:
        return DrawScrollBar();
      case AutoKind::Field:
      case AutoKind::DropDown:
        return DrawField();
      case AutoKind::State:
        return DrawState();
      default:
        return;
    }
  }

 private:
  // Draws the object's own graphic, which may also be a label.
  void DrawOwnPicture() {
    DrawName();
    if (const auto* const figure = dynamic_cast<const SkeletonGraphic*>(_graphic)) Fit(*figure);
    const auto* const image = dynamic_cast<const Image*>(_graphic);
    if (image && _part.Kind() == AutoKind::Picture) Fit(image->Sprite()->Part().Size());
    _drawing.KeepTextReadable(true);
    _graphic->Draw(_drawing);
    _drawing.KeepTextReadable(false);
    if (_part.Kind() == AutoKind::Screen) DrawTitle();
  }

  // Scales and moves a figure so that it fits into the area.
  void Fit(const SkeletonGraphic& figure) {
    const Rect bounds = figure.Data() ? figure.Data()->Bounds : Rect();
    if (!(bounds.Width > 0 && bounds.Height > 0)) return;
    const float scale = std::min(_area.Width / bounds.Width, _area.Height / bounds.Height);
    _drawing.Enter({{scale, 0}, {0, scale}, _area.Center() - bounds.Center() * scale});
  }

  // Fits a picture into the area. It keeps its shape instead of being stretched.
  void Fit(Vector2 picture) {
    if (!(picture.X > 0 && picture.Y > 0)) return;
    const float fit = std::min(_area.Width / picture.X, _area.Height / picture.Y);
    const Vector2 scale{picture.X * fit / _area.Width, picture.Y * fit / _area.Height};
    _drawing.Enter({{scale.X, 0}, {0, scale.Y}, _area.Center() - Multiply(_area.Center(), scale)});
  }

  void DrawScreen() {
    if (_hasBackdrop) {  // a screen without a backdrop shows the screen below it
      _drawing.SetGround({MiddleOf(_theme.Surface(0)), 0});
      Plate({_area.X, _area.Y - kBeyond, _area.Width, _area.Height + 2 * kBeyond},
            _theme.Surface(0), {.RimWidth = 0});
    }
    DrawTitle();
  }

  void DrawTitle() {
    const float height = _theme.ToggleHeight;
    Text(_part.Name(), {.Place = {_area.X + _theme.Edge, _area.Top() - _theme.Edge - height,
                                  _area.Width * 0.72F - _theme.Edge, height},
                        .Size = _theme.TitleSize,
                        .IsBold = true,
                        .Alignment = Alignment::MiddleLeft});
  }

  void DrawWindow() {
    _drawing.SetGround({MiddleOf(_theme.Window), 0});
    Plate(_area, _theme.Window,
          {.Radius = _theme.Radius * kWindowRadius, .Line = kLine, .Shadow = kWindowShadow});
  }

  void DrawRibbon() {
    _drawing.SetGround({_theme.Ribbon.Bottom, 0});
    Plate(_area, _theme.Ribbon,
          {.Radius = _theme.Radius * 1.2F, .Light = kLight, .Lip = kLip, .Drop = kDrop});
    if (HasTextBelow(_object)) return;
    Text(_part.Name(), {.Place = {_area.X + _theme.Edge, _area.Y + kLip / 2,
                                  _area.Width - 2 * _theme.Edge, _area.Height - kLip / 2},
                        .Size = _theme.TitleSize,
                        .IsBold = true});
  }

  // A card on another card (depth 2) is drawn as a well: a flat, darker area.
  void DrawCard() {
    const AutoRows* const rows = _object.Get<AutoRows>();
    if (rows && !rows->IsFramed()) return;
    const int depth = _drawing.Ground().Depth + 1;
    const Shade& surface = _theme.Surface(depth);
    _drawing.SetGround({MiddleOf(surface), depth});
    const bool isWell = depth == 2;
    Plate(_area, surface,
          {.Radius = _theme.Radius,
           .Line = isWell ? 0 : kLine,
           .Drop = isWell ? 0 : kDrop * 0.75F,
           .RimWidth = isWell && !IsSelected() ? 0 : _theme.RimWidth,
           .Rim = EdgeColor()});
  }

  void DrawWell(float radius) {
    const Shade ground{_theme.BarGround, _theme.BarGround};
    _drawing.SetGround({_theme.BarGround, _drawing.Ground().Depth});
    Plate(_area, ground, {.Radius = radius, .RimWidth = _theme.RimWidth * 0.7F, .Alpha = 0.82F});
  }

  bool IsSelected() const {
    const auto readings = _object.GetAll<IReadable>();
    return std::ranges::any_of(
        readings, [](const IReadable* each) { return each->Reading() == IReadable::kSelected; });
  }

  // Selected objects stand out by their edge.
  Color EdgeColor() const { return IsSelected() ? _theme.Chosen : _theme.Ink; }

  ColorChange Change() const {
    return _graphic ? ColorChange().With(_graphic->Material().get()) : ColorChange();
  }

  std::string_view PictureName() const {
    const auto* const image = dynamic_cast<const Image*>(_graphic);
    const bool isNamed = image && image->Sprite() && !image->Sprite()->Name().empty();
    return isNamed ? std::string_view(image->Sprite()->Name()) : std::string_view(_part.Name());
  }

  void DrawButton() {
    const auto* const control = _object.Get<Selectable>();
    const bool isOff = control && control->State() == SelectionState::Disabled;
    if (isOff && _graphic) _tint = _graphic->Color();
    const bool isWayOut = (IsWayOut(_part.Name()) || IsCross()) &&
                          _area.Width < _area.Height * 1.3F && !HasTextBelow(_object);
    if (isWayOut) return DrawWayOut(isOff);
    const ButtonLook look = LookOfButton();
    const Shade shade = ShadeOf(look, isOff);
    if (look == ButtonLook::Tab || look == ButtonLook::OpenTab) return DrawTab(shade, look);
    const float lip = PlateOfButton(shade, std::min(_theme.Radius * 1.1F, _area.Height * 0.3F));
    if (HasTextBelow(_object)) return;
    const bool hasBadge = _object.ChildCount() > 0;
    const float side = hasBadge ? kBadgeSize + 6 : _theme.Gap;
    Text(_part.Name(),
         {.Place = {_area.X + side, _area.Y + 4 + lip / 2, std::max(_area.Width - 2 * side, 0.0F),
                    std::max(_area.Height - 8 - lip / 2, 0.0F)},
          .Size = std::min(_theme.ButtonTextSize, _area.Height * 0.45F),
          .IsBold = true});
  }

  // Layouts with their own window use this name for the button that closes it.
  bool IsCross() const { return _part.Name() == "Cross"; }

  // Draws a cross at the corner of a window, elsewhere an arrow back to the previous screen.
  void DrawWayOut(bool isOff) {
    const bool isCross = IsCross() || IsParentKind(AutoKind::Window);
    PlateOfButton(ShadeOf(isCross ? ButtonLook::Red : ButtonLook::Grey, isOff), _area.Height / 2);
    isCross ? DrawCross() : DrawArrow();
  }

  ButtonLook LookOfButton() const {
    const auto* const button = _object.Get<Button>();
    if (button && button->Look() != ButtonLook::Auto) return button->Look();
    const ButtonLook look = LookFor(_part.Name());
    const bool isSmall = _area.Height < _theme.ButtonHeight * kQuietBelow;
    return look == ButtonLook::Auto && isSmall ? ButtonLook::Grey : look;
  }

  Shade ShadeOf(ButtonLook look, bool isOff) const {
    if (_part.Kind() == AutoKind::Tab && IsSelected()) return _theme.OpenTab;
    if (!isOff) return _theme.ButtonShade(look);
    constexpr Color dull{kDull, kDull, kDull, 1};
    const Shade& grey = _theme.ButtonShade(ButtonLook::Grey);
    return {{grey.Top * dull}, {grey.Bottom * dull}};
  }

  // Draws the background of a button, and returns the height of the dark strip at its lower edge.
  float PlateOfButton(const Shade& shade, float radius) {
    const bool isLow = _area.Height < 30;
    const float lip = std::min(kLip, _area.Height * 0.11F);
    _drawing.SetGround({MiddleOf(shade), _drawing.Ground().Depth});
    Plate(_area, shade,
          {.Radius = radius,
           .Light = isLow ? 0 : kLight,
           .Lip = lip,
           .Drop = isLow ? 0 : kDrop,
           .Rim = EdgeColor()});
    return lip;
  }

  // In the menu at the bottom of a screen, only the open tab stands out.
  void DrawTab(const Shade& shade, ButtonLook look) {
    const bool isOpen = look == ButtonLook::OpenTab;
    const bool isInMenu = IsParentKind(AutoKind::Menu);
    if (isOpen || !isInMenu) {
      _drawing.SetGround({MiddleOf(shade), _drawing.Ground().Depth});
      Plate(_area, shade, {.Radius = isInMenu ? 0 : _theme.Radius, .Light = kLight});
    } else {
      _drawing.Add({_area.Right() - 1, _area.Y, 2, _area.Height}, {0, 0, 0, 0.25F});
    }
    if (HasTextBelow(_object)) return;
    Text(_part.Name(),
         {.Place = Shrink(_area, 4, 4), .Size = _theme.NameSize * 1.2F, .IsBold = true});
  }

  bool IsParentKind(AutoKind kind) const {
    const GameObject* const parent = _object.Parent();
    const AutoPart* const outer = parent ? parent->Get<AutoPart>() : nullptr;
    return outer && outer->Kind() == kind;
  }

  void DrawArrow() {
    const Vector2 middle = _area.Center() + Vector2{0, kLip / 3};
    const float size = _area.Height * 0.24F;
    const Vector2 corners[] = {middle + Vector2{-size, 0},
                               middle + Vector2{0.05F * size, size},
                               middle + Vector2{0.05F * size, size * 0.42F},
                               middle + Vector2{size, size * 0.42F},
                               middle + Vector2{size, -size * 0.42F},
                               middle + Vector2{0.05F * size, -size * 0.42F},
                               middle + Vector2{0.05F * size, -size}};
    _drawing.Add(Drawing::Shape{
        .Corners = corners, .Fill = _theme.Chosen * _tint, .RimWidth = 3.5F, .Rim = _theme.Ink});
  }

  void DrawCross() {
    const Vector2 middle = _area.Center() + Vector2{0, kLip / 3};
    const float size = _area.Height * 0.22F;
    const float half = size * 0.3F;
    const Vector2 corners[] = {middle + Vector2{0, half},
                               middle + Vector2{size - half, size},
                               middle + Vector2{size, size - half},
                               middle + Vector2{half, 0},
                               middle + Vector2{size, half - size},
                               middle + Vector2{size - half, -size},
                               middle + Vector2{0, -half},
                               middle + Vector2{half - size, -size},
                               middle + Vector2{-size, half - size},
                               middle + Vector2{-half, 0},
                               middle + Vector2{-size, size - half},
                               middle + Vector2{half - size, size}};
    _drawing.Add(Drawing::Shape{
        .Corners = corners, .Fill = _theme.Text * _tint, .RimWidth = 3, .Rim = _theme.Ink});
  }

  static bool HasTextBelow(const GameObject& object) {
    for (const auto& child : object.Children()) {
      if (!child->IsActive() || child->IsDestroyed()) continue;
      const Label* const label = child->Get<Label>();
      if ((label && label->IsEnabled() && !label->Text().empty()) || HasTextBelow(*child)) {
        return true;
      }
    }
    return false;
  }

  void DrawToggle() {
    const Toggle* const toggle = _object.Get<Toggle>();
    const bool isOn = toggle && toggle->IsOn();
    const float height = std::min(_area.Height * 0.7F, _theme.ToggleHeight * 0.7F);
    const float width = std::min(height * kSwitchRatio, _area.Width);
    const Rect place{_area.X, _area.Y + (_area.Height - height) / 2, width, height};
    const Shade off{_theme.BarGround, _theme.BarGround};
    Plate(place, isOn ? _theme.Green : off, {.Radius = height / 2, .Light = isOn ? kLight : 0});
    const float start = isOn ? place.Right() - height : place.X;
    DrawKnob({start, place.Y, height, height});
    if (HasTextBelow(_object)) return;
    const float text = width + _theme.Gap;
    Text(_part.Name(), {.Place = {_area.X + text, _area.Y, _area.Width - text, _area.Height},
                        .Size = std::min(_theme.TextSize, _area.Height * 0.45F),
                        .Alignment = Alignment::MiddleLeft});
  }

  void DrawSlider() {
    const Slider* const slider = _object.Get<Slider>();
    const float value = slider ? slider->NormalizedValue() : 0;
    const float knob = std::min(_area.Height, _theme.StateHeight) * 0.8F;
    const Rect way = Shrink(_area, 0, (_area.Height - knob / 2) / 2);
    DrawBar(way, value);
    const float knobX = _area.X + (_area.Width - knob) * value;
    DrawKnob({knobX, _area.Center().Y - knob / 2, knob, knob});
    DrawName();
  }

  void DrawKnob(const Rect& area) {
    Plate(area, {_theme.Text, _theme.Names}, {.Radius = area.Height / 2, .Drop = 2});
  }

  void DrawBar(const Rect& area, float value) {
    const float radius = area.Height / 2;
    Plate(area, {_theme.BarGround, _theme.BarGround}, {.Radius = radius, .RimWidth = kBarRim});
    const float filled = std::clamp(value, 0.0F, 1.0F);
    if (filled <= 0) return;
    const Rect full{area.X, area.Y, std::max(area.Width * filled, area.Height), area.Height};
    Plate(full, _theme.Bar, {.Radius = radius, .Light = kLight, .RimWidth = kBarRim});
  }

  void DrawScrollBar() {
    const ScrollBar* const bar = _object.Get<ScrollBar>();
    if (!bar) return;
    const bool isLying = _area.Width >= _area.Height;
    const float thickness = std::min({_area.Width, _area.Height, 10.0F});
    const Rect way = isLying ? Shrink(_area, 0, (_area.Height - thickness) / 2)
                             : Shrink(_area, (_area.Width - thickness) / 2, 0);
    Plate(way, {_theme.BarGround, _theme.BarGround}, {.Radius = thickness / 2, .RimWidth = 0});
    const float from = bar->Value() * (1 - bar->Size());
    const Rect handle =
        isLying ? PartOf(way, from, from + bar->Size())
                : Rect{way.X, way.Y + way.Height * from, way.Width, way.Height * bar->Size()};
    Plate(handle, _theme.Grey, {.Radius = thickness / 2, .RimWidth = 0});
  }

  void DrawField() {
    const TextField* const field = _object.Get<TextField>();
    const bool isFocused = field && field->IsFocused();
    const Shade ground = field ? Shade{_theme.BarGround, _theme.BarGround} : _theme.Grey;
    _drawing.SetGround({MiddleOf(ground), _drawing.Ground().Depth});
    Plate(_area, ground,
          {.Radius = _theme.Radius,
           .Light = field ? 0 : kLight,
           .Rim = isFocused ? _theme.Chosen : _theme.Ink});
    DrawName();
    if (field) return;
    const float size = _theme.Gap;
    const Vector2 center{_area.Right() - 2.2F * size, _area.Center().Y};
    const Vector2 corners[] = {center + Vector2{-size / 1.5F, size / 3},
                               center + Vector2{size / 1.5F, size / 3},
                               center - Vector2{0, size / 2}};
    _drawing.Add(Drawing::Shape{.Corners = corners, .Fill = _theme.Text * _tint});
  }

  // Draws a state, which is a word or a number: as a badge if it belongs to a button, as a bar if
  // it is a percentage, and otherwise as a line on a faint background.
  void DrawState() {
    const IReadable* const readable = _object.Get<IReadable>();
    std::string reading = readable ? readable->Reading() : std::string();
    if (reading == kNoState) reading.clear();
    if (IsParentKind(AutoKind::Button) || IsParentKind(AutoKind::Tab)) {
      if (reading.empty()) return;
      Plate(_area, _theme.Badge, {.Radius = _area.Height / 2, .Drop = 2, .Rim = _theme.Text});
      return Text(reading, {.Place = Shrink(_area, 3, 3), .Size = _theme.NameSize, .IsBold = true});
    }
    if (const std::optional<float> part = ReadPart(reading)) return DrawBarLine(reading, *part);
    const Rect line = Shrink(_area, 0, std::max((_area.Height - _theme.StateHeight) / 2, 0.0F));
    Plate(line, {{kFaintGround}, {kFaintGround}},
          {.Radius = line.Height / 2, .RimWidth = 0, .Alpha = kFaintGround.A});
    if (reading == "0" || reading == "1") return DrawFlag(line, reading == "1");
    Text(
        _part.Name() + ": " + (reading.empty() ? "\u2013" : reading),
        {.Place = Shrink(line, _theme.Padding, 2), .Size = _theme.NameSize, .Color = _theme.Names});
  }

  // Draws the name with a light that shows whether the state is on.
  void DrawFlag(const Rect& line, bool isOn) {
    const float size = line.Height / 3;
    Plate({line.X + _theme.Padding, line.Center().Y - size / 2, size, size},
          isOn ? _theme.Green : _theme.Grey, {.Radius = size / 2, .RimWidth = 0});
    const float start = _theme.Padding + size + 6;
    Text(_part.Name(), {.Place = {line.X + start, line.Y, line.Width - start - 6, line.Height},
                        .Size = _theme.NameSize,
                        .Alignment = Alignment::MiddleLeft,
                        .Color = isOn ? _theme.Text : _theme.Names});
  }

  // Draws a bar between its name and its percentage. If there is little room or no name, draws only
  // the bar.
  void DrawBarLine(std::string_view reading, float part) {
    Rect bar = Shrink(_area, 0, std::max((_area.Height - _theme.BarHeight) / 2, 0.0F));
    if (_area.Width < _theme.NarrowCard || _part.Name().empty()) return DrawBar(bar, part);
    const float end = 3.2F * _theme.NameSize;
    const float name = std::min(Caption::WidthOf(_part.Name(), _theme.NameSize, false) + _theme.Gap,
                                bar.Width * 0.4F);
    Text(_part.Name(), {.Place = {_area.X, _area.Y, name - _theme.Gap / 2, _area.Height},
                        .Size = _theme.NameSize,
                        .Alignment = Alignment::MiddleLeft,
                        .Color = _theme.Names});
    Text(reading, {.Place = {_area.Right() - end, _area.Y, end, _area.Height},
                   .Size = _theme.NameSize,
                   .Alignment = Alignment::MiddleRight});
    bar.X += name;
    bar.Width -= name + end;
    DrawBar(bar, part);
  }

  static std::optional<float> ReadPart(std::string_view reading) {
    if (!reading.ends_with('%')) return {};
    reading.remove_suffix(1);
    const std::optional<int> percent = Base::ParseWhole<int>(reading);
    if (!percent) return {};
    return static_cast<float>(*percent) / 100;
  }

  void DrawName() {
    if (!_part.ShowsName()) return;
    const float height = _theme.NameSize * 1.4F;
    const float gap = _part.Kind() == AutoKind::Text ? 0 : 5;
    Text(_part.Name(), {.Place = {_area.X, _area.Top() + gap, _area.Width, height},
                        .Size = _theme.NameSize,
                        .Alignment = Alignment::MiddleLeft,
                        .Color = _theme.Names});
  }

  void Text(std::string_view text, Caption caption) {
    caption.Text = text;
    if (caption.SmallestSize <= 0) caption.SmallestSize = caption.Size * 0.6F;
    if (caption.Color == Color()) caption.Color = _theme.Text;
    caption.Color.A *= _tint.A;
    caption.Draw(_drawing);
  }

  struct Edges {
    float Radius = 0;
    float Light = 0;
    float Lip = 0;
    float Line = 0;
    float Shadow = 0;
    float Drop = 0;
    float RimWidth = -1;  // a negative value stands for the theme's width
    Color Rim = Theme::Current().Ink;
    float Alpha = 1;
  };
  void Plate(const Rect& area, const Shade& shade, const Edges& edges) {
    const auto solid = [&](const Color& color) {
      const Color tinted = color * _tint;
      return Color{tinted.R, tinted.G, tinted.B, 1};
    };
    const bool isSelected = edges.Rim == _theme.Chosen;
    const float rim = edges.RimWidth >= 0 ? edges.RimWidth : _theme.RimWidth;
    _drawing.Add(Drawing::Box{.Area = area,
                              .Top = solid(shade.Top),
                              .Bottom = solid(shade.Bottom),
                              .Radius = std::min(edges.Radius, area.Height / 2),
                              .RimWidth = isSelected ? _theme.RimWidth * kSelectedRim : rim,
                              .Rim = edges.Rim,
                              .Shadow = edges.Shadow,
                              .Drop = edges.Drop,
                              .Light = edges.Light,
                              .Lip = edges.Lip,
                              .Line = edges.Line,
                              .Alpha = edges.Alpha * _tint.A});
  }

  const AutoPart& _part;
  const GameObject& _object;
  Drawing& _drawing;
  const Theme& _theme;
  const Rect _area;
  const Graphic* _graphic = nullptr;
  Color _tint;
  bool _isHidden = false;     // the object has graphics, but all are disabled
  bool _hasBackdrop = false;  // the object has a graphic, visible or not
};

}  // namespace

void AutoPart::Draw(Drawing& drawing) const {
  Look(*this, drawing).Draw();
}

}  // namespace Platform
