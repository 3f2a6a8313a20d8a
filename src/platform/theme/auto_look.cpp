// Draws objects whose look isn't defined in a layout file (see AutoPart), in the style of the
// theme.
#include <algorithm>

#include "base/number_text.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/picture/drawing.h"
#include "platform/scene/game_object.h"
#include "platform/theme/auto_part.h"
#include "platform/theme/missing_picture.h"
#include "platform/theme/theme.h"
#include "platform/ui/button.h"
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/readable.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"

namespace Platform {
namespace {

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
constexpr float kDull = 0.7F;         // brightness of disabled buttons
constexpr float kQuietBelow = 0.78F;  // buttons are grey below this fraction of the normal height
constexpr float kSwitchRatio = 1.75F;
constexpr float kSelectedRim = 1.4F;  // rim width of selected objects, relative to the usual one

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
        return DrawMissingPicture(_drawing, _area, _tint);
      case AutoKind::Button:
        return DrawButton();
      case AutoKind::Toggle:
        return DrawToggle();
      case AutoKind::Slider:
        return DrawSlider();
      case AutoKind::Field:
      case AutoKind::DropDown:
        return DrawField();
      case AutoKind::Bar:
        return DrawBar();
      default:
        return;
    }
  }

 private:
  // Draws the object's own graphic, which may also be a label.
  void DrawOwnPicture() {
    if (const auto* const figure = dynamic_cast<const SkeletonGraphic*>(_graphic)) Fit(*figure);
    const auto* const image = dynamic_cast<const Image*>(_graphic);
    if (image && _part.Kind() == AutoKind::Picture) Fit(image->Sprite()->Part().Size());
    _drawing.KeepTextReadable(true);
    _graphic->Draw(_drawing);
    _drawing.KeepTextReadable(false);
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
  }

  // A card on another card (depth 2) is drawn as a well: a flat, darker area.
  void DrawCard() {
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

  void DrawButton() {
    const auto* const control = _object.Get<Selectable>();
    const bool isOff = control && control->State() == SelectionState::Disabled;
    if (isOff && _graphic) _tint = _graphic->Color();
    const bool isNarrow = _area.Width < _area.Height * 1.3F;
    if (isNarrow && IsWayOut(_object.Name()) && !HasTextBelow(_object)) return DrawWayOut(isOff);
    const ButtonLook look = LookOfButton();
    const Shade shade = ShadeOf(look, isOff);
    if (look == ButtonLook::Tab || look == ButtonLook::OpenTab) return DrawTab(shade, look);
    PlateOfButton(shade, std::min(_theme.Radius * 1.1F, _area.Height * 0.3F));
  }

  // Draws a cross at the corner of a window, elsewhere an arrow back to the previous screen.
  // Layouts with their own window call the button "Cross".
  void DrawWayOut(bool isOff) {
    const bool isCross = _object.Name() == "Cross" || IsParentKind(AutoKind::Window);
    PlateOfButton(ShadeOf(isCross ? ButtonLook::Red : ButtonLook::Grey, isOff), _area.Height / 2);
    isCross ? DrawCross() : DrawArrow();
  }

  ButtonLook LookOfButton() const {
    const auto* const button = _object.Get<Button>();
    if (button && button->Look() != ButtonLook::Auto) return button->Look();
    return _area.Height < _theme.ButtonHeight * kQuietBelow ? ButtonLook::Grey : ButtonLook::Auto;
  }

  Shade ShadeOf(ButtonLook look, bool isOff) const {
    if (IsSelected()) return _theme.OpenTab;
    if (!isOff) return _theme.ButtonShade(look);
    constexpr Color dull{kDull, kDull, kDull, 1};
    const Shade& grey = _theme.ButtonShade(ButtonLook::Grey);
    return {{grey.Top * dull}, {grey.Bottom * dull}};
  }

  void PlateOfButton(const Shade& shade, float radius) {
    const bool isLow = _area.Height < 30;
    const float lip = std::min(kLip, _area.Height * 0.11F);
    _drawing.SetGround({MiddleOf(shade), _drawing.Ground().Depth});
    Plate(_area, shade,
          {.Radius = radius,
           .Light = isLow ? 0 : kLight,
           .Lip = lip,
           .Drop = isLow ? 0 : kDrop,
           .Rim = EdgeColor()});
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
  }

  void DrawKnob(const Rect& area) {
    Plate(area, _theme.Knob, {.Radius = area.Height / 2, .Drop = 2});
  }

  void DrawSlider() {
    const Slider* const slider = _object.Get<Slider>();
    const float value = slider ? slider->NormalizedValue() : 0;
    const float knob = std::min(_area.Height, _theme.StateHeight) * 0.8F;
    DrawBar(value, knob / 2);
    const float knobX = _area.X + (_area.Width - knob) * value;
    DrawKnob({knobX, _area.Center().Y - knob / 2, knob, knob});
  }

  void DrawBar() {
    const IReadable* const readable = _object.Get<IReadable>();
    std::string reading = readable ? readable->Reading() : std::string();
    if (!reading.ends_with('%')) return;
    reading.pop_back();
    const auto percent = static_cast<float>(Base::ParseWhole<int>(reading).value_or(0));
    DrawBar(percent / 100, std::min(_theme.BarHeight, _area.Height));
  }

  void DrawBar(float value, float height) {
    Rect bar{_area.X, _area.Center().Y - height / 2, _area.Width, height};
    const float radius = height / 2;
    Plate(bar, {_theme.BarGround, _theme.BarGround}, {.Radius = radius, .RimWidth = kBarRim});
    const float filled = std::clamp(value, 0.0F, 1.0F);
    if (filled <= 0) return;
    bar.Width = std::max(bar.Width * filled, height);
    Plate(bar, _theme.Bar, {.Radius = radius, .Light = kLight, .RimWidth = kBarRim});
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
    if (field) return;
    const float size = _theme.Gap;
    const Vector2 center{_area.Right() - 2.2F * size, _area.Center().Y};
    const Vector2 corners[] = {center + Vector2{-size / 1.5F, size / 3},
                               center + Vector2{size / 1.5F, size / 3},
                               center - Vector2{0, size / 2}};
    _drawing.Add(Drawing::Shape{.Corners = corners, .Fill = _theme.Text * _tint});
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
