// How the theme draws what is marked as an AutoPart.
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
#include "platform/ui/image.h"
#include "platform/ui/label.h"
#include "platform/ui/readable.h"
#include "platform/ui/scroll_bar.h"
#include "platform/ui/slider.h"
#include "platform/ui/text_field.h"
#include "platform/ui/toggle.h"

namespace Platform {
namespace {

constexpr Color kFaintRim{1, 1, 1, 0.1F};
constexpr Color kButtonRim{1, 1, 1, 0.22F};
constexpr Color kFaintGround{0, 0, 0, 0.28F};
constexpr float kShadow = 5;
constexpr std::string_view kNoState = "-1";  // of a switch that nobody has set
constexpr float kQuietBelow = 0.78F;         // of a button's normal height
constexpr float kSwitchRatio = 1.75F;
constexpr float kBadgeSize = 30;
constexpr float kSelectedRim = 3;  // times the usual width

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

class Look {
 public:
  Look(const AutoPart& part, Drawing& drawing)
      : _part(part),
        _object(part.Object()),
        _drawing(drawing),
        _theme(Theme::Current()),
        _area(part.Rectangle().Rect()),
        _rimWidth(_theme.RimWidth) {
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
      case AutoKind::Card:
        return DrawCard();
      case AutoKind::Picture:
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
  // Labels too.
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

  // A figure is as large as its data says, and hangs on its pivot.
  void Fit(const SkeletonGraphic& figure) {
    const Rect bounds = figure.Data() ? figure.Data()->Bounds : Rect();
    if (!(bounds.Width > 0 && bounds.Height > 0)) return;
    const float scale = std::min(_area.Width / bounds.Width, _area.Height / bounds.Height);
    _drawing.Enter({{scale, 0}, {0, scale}, _area.Center() - bounds.Center() * scale});
  }

  // Others would be stretched over their area, and keep their shape instead.
  void Fit(Vector2 picture) {
    if (!(picture.X > 0 && picture.Y > 0)) return;
    const float fit = std::min(_area.Width / picture.X, _area.Height / picture.Y);
    const Vector2 scale{picture.X * fit / _area.Width, picture.Y * fit / _area.Height};
    _drawing.Enter({{scale.X, 0}, {0, scale.Y}, _area.Center() - Multiply(_area.Center(), scale)});
  }

  void DrawScreen() {
    if (_hasBackdrop) {  // the others let the screen below be seen
      _drawing.SetGround({_theme.Surface(0), 0});
      _drawing.Add(_area, _theme.Surface(0));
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

  void DrawCard() {
    const AutoRows* const rows = _object.Get<AutoRows>();
    if (rows && !rows->IsFramed()) return;
    const int depth = _drawing.Ground().Depth + 1;
    const Color& surface = _theme.Surface(depth);
    _drawing.SetGround({surface, depth});
    Box(_area, surface * _tint, surface * _tint, _theme.Radius, RimOr(kFaintRim), kShadow);
  }

  // What the player has chosen among others stands out by its edge.
  Color RimOr(const Color& usual) {
    const auto readings = _object.GetAll<IReadable>();
    const bool isSelected = std::ranges::any_of(
        readings, [](const IReadable* each) { return each->Reading() == IReadable::kSelected; });
    if (!isSelected) return usual;
    _rimWidth = _theme.RimWidth * kSelectedRim;
    return _theme.Bar;
  }

  ColorChange Change() const {
    return _graphic ? ColorChange().With(_graphic->Material().get()) : ColorChange();
  }

  std::string_view PictureName() const {
    const auto* const image = dynamic_cast<const Image*>(_graphic);
    const bool isNamed = image && image->Sprite() && !image->Sprite()->Name().empty();
    return isNamed ? std::string_view(image->Sprite()->Name()) : std::string_view(_part.Name());
  }

  void DrawButton() {
    const bool isQuiet = _area.Height < _theme.ButtonHeight * kQuietBelow;
    const Color top =
        isQuiet ? Lerp(_theme.QuietButton, {1, 1, 1, 1}, 0.08F) : Color(_theme.MainButtonTop);
    const Color bottom = isQuiet ? _theme.QuietButton : _theme.MainButtonBottom;
    _drawing.SetGround({bottom, _drawing.Ground().Depth});
    Box(_area, top * _tint, bottom * _tint, _theme.Radius, RimOr(kButtonRim), kShadow);
    if (HasTextBelow(_object)) return;
    const bool hasBadge = _object.ChildCount() > 0;
    Text(_part.Name(), {.Place = Shrink(_area, hasBadge ? kBadgeSize + 6 : _theme.Gap, 4),
                        .Size = std::min(_theme.ButtonTextSize, _area.Height * 0.5F),
                        .IsBold = true});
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
    const Color ground = (isOn ? Color(_theme.On) : Color(_theme.QuietButton)) * _tint;
    Box(place, ground, ground, height / 2, {}, 0);
    const float knob = height - 8;
    const float start = isOn ? place.Right() - knob - 4 : place.X + 4;
    const Color white = _theme.Text * _tint;
    Box({start, place.Y + 4, knob, knob}, white, white, knob / 2, {}, 0);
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
    const float place = _area.X + (_area.Width - knob) * value;
    const Color white = _theme.Text * _tint;
    Box({place, _area.Center().Y - knob / 2, knob, knob}, white, white, knob / 2, {}, 3);
    DrawName();
  }

  void DrawBar(const Rect& area, float value) {
    const float radius = area.Height / 2;
    const Color ground = _theme.BarGround;
    Box(area, ground, ground, radius, kFaintRim, 0);
    const float filled = std::clamp(value, 0.0F, 1.0F);
    if (filled <= 0) return;
    const Rect full{area.X, area.Y, std::max(area.Width * filled, area.Height), area.Height};
    Box(full, _theme.Bar * _tint, Lerp(_theme.Bar, ground, 0.25F) * _tint, radius, {}, 0);
  }

  void DrawScrollBar() {
    const ScrollBar* const bar = _object.Get<ScrollBar>();
    if (!bar) return;
    const bool isLying = _area.Width >= _area.Height;
    const float thickness = std::min({_area.Width, _area.Height, 10.0F});
    const Rect way = isLying ? Shrink(_area, 0, (_area.Height - thickness) / 2)
                             : Shrink(_area, (_area.Width - thickness) / 2, 0);
    Box(way, _theme.BarGround, _theme.BarGround, thickness / 2, {}, 0);
    const float from = bar->Value() * (1 - bar->Size());
    const Rect handle =
        isLying ? PartOf(way, from, from + bar->Size())
                : Rect{way.X, way.Y + way.Height * from, way.Width, way.Height * bar->Size()};
    Box(handle, _theme.QuietButton, _theme.QuietButton, thickness / 2, {}, 0);
  }

  void DrawField() {
    const TextField* const field = _object.Get<TextField>();
    const bool isFocused = field && field->IsFocused();
    const Color ground = field ? Color(_theme.BarGround) : Color(_theme.QuietButton);
    _drawing.SetGround({ground, _drawing.Ground().Depth});
    Box(_area, ground * _tint, ground * _tint, _theme.Radius,
        isFocused ? Color(_theme.MainButtonTop) : kButtonRim, 0);
    DrawName();
    if (field) return;
    const float size = _theme.Gap;
    const Vector2 center{_area.Right() - 2.2F * size, _area.Center().Y};
    const Vector2 corners[] = {center + Vector2{-size / 1.5F, size / 3},
                               center + Vector2{size / 1.5F, size / 3},
                               center - Vector2{0, size / 2}};
    _drawing.Add(Drawing::Shape{.Corners = corners, .Fill = _theme.Text * _tint});
  }

  // A faint line, a bar, or on a button a badge.
  void DrawState() {
    const IReadable* const readable = _object.Get<IReadable>();
    std::string reading = readable ? readable->Reading() : std::string();
    if (reading == kNoState) reading.clear();
    const GameObject* const parent = _object.Parent();
    const AutoPart* const outer = parent ? parent->Get<AutoPart>() : nullptr;
    if (outer && (outer->Kind() == AutoKind::Button || outer->Kind() == AutoKind::Tab)) {
      if (reading.empty()) return;
      const Color ground = _theme.BarGround;
      Box(_area, ground, ground, _area.Height / 2, _theme.Text, 0);
      return Text(reading, {.Place = Shrink(_area, 3, 3), .Size = _theme.NameSize, .IsBold = true});
    }
    if (const std::optional<float> part = ReadPart(reading)) return DrawBarLine(reading, *part);
    const Rect line = Shrink(_area, 0, std::max((_area.Height - _theme.StateHeight) / 2, 0.0F));
    Box(line, {0, 0, 0, 1}, {0, 0, 0, 1}, line.Height / 2, {}, 0, kFaintGround.A);
    if (reading == "0" || reading == "1") return DrawFlag(line, reading == "1");
    Text(
        _part.Name() + ": " + (reading.empty() ? "\u2013" : reading),
        {.Place = Shrink(line, _theme.Padding, 2), .Size = _theme.NameSize, .Color = _theme.Names});
  }

  // Lit while it is on.
  void DrawFlag(const Rect& line, bool isOn) {
    const float size = line.Height / 3;
    const Color& color = isOn ? _theme.On : _theme.QuietButton;
    Box({line.X + _theme.Padding, line.Center().Y - size / 2, size, size}, color, color, size / 2,
        {}, 0);
    const float start = _theme.Padding + size + 6;
    Text(_part.Name(), {.Place = {line.X + start, line.Y, line.Width - start - 6, line.Height},
                        .Size = _theme.NameSize,
                        .Alignment = Alignment::MiddleLeft,
                        .Color = isOn ? _theme.Text : _theme.Names});
  }

  // Its name before it, and behind it how far it has come. Where it is narrow or has no name there
  // is only the bar.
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

  void Box(const Rect& area, const Color& top, const Color& bottom, float radius, const Color& rim,
           float shadow, float alpha = 1) {
    const auto solid = [](const Color& color) { return Color{color.R, color.G, color.B, 1}; };
    const bool hasRim = rim != Color();
    _drawing.Add(Drawing::Box{.Area = area,
                              .Top = solid(top),
                              .Bottom = solid(bottom),
                              .Radius = std::min(radius, area.Height / 2),
                              .RimWidth = hasRim ? _rimWidth : 0,
                              .Rim = rim,
                              .Shadow = shadow,
                              .Alpha = alpha * _tint.A});
  }

  const AutoPart& _part;
  const GameObject& _object;
  Drawing& _drawing;
  const Theme& _theme;
  Rect _area;
  float _rimWidth;
  const Graphic* _graphic = nullptr;
  Color _tint;
  bool _isHidden = false;     // its graphic was switched off
  bool _hasBackdrop = false;  // any graphic, seen or not
};

}  // namespace

void AutoPart::Draw(Drawing& drawing) const {
  Look(*this, drawing).Draw();
}

}  // namespace Platform
