#include "ui/toolkit/looks/plate.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "platform/animation/animator.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"
#include "platform/ui/image.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {
namespace {

using Platform::Vector2;

// Rays and light for celebrations, which look the same on all screens.
class Shine : public Platform::UiComponent {};
class WarmLight : public Platform::UiComponent {};
// Starts at a random point of the animation, so that several objects don't twinkle in unison.
class Twinkles : public Platform::UiComponent {
 public:
  void OnEnabled() override {
    UiComponent::OnEnabled();
    if (auto* const stars = Object().Get<Platform::Animator>())
      stars->Play("Twinkle", Platform::Host::Current().Random().Value());
  }
};
// The sign that is shown wherever the player has to wait.
class WaitingSign : public Platform::UiComponent {};

const Platform::Registered<Plate, Rays, Shine, WarmLight, Twinkles, WaitingSign, ElementLook>
    registered;

constexpr Platform::HexColor Hex(uint32_t rgb) {
  const auto channel = [rgb](int shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
  return {{channel(16), channel(8), channel(0), 1}};
}

struct Element {
  Platform::HexColor Top;
  Platform::HexColor Bottom;
  Platform::HexColor Rim;
  const char* Sign;
};
const std::array kElements{
    Element{Hex(0xD8584E), Hex(0x8E1F2C), Hex(0xFF8A7A), "red"},
    Element{Hex(0x63B552), Hex(0x1F6429), Hex(0x9BE27C), "green"},
    Element{Hex(0x4E8ADF), Hex(0x1B4590), Hex(0x8CC4FF), "blue"},
    Element{Hex(0xE5AE3C), Hex(0x96600C), Hex(0xFFDF7E), "yellow"},
    Element{Hex(0x8F5BD6), Hex(0x4A247F), Hex(0xCBA2FF), "purple"},
    Element{Hex(0x5A5E70), Hex(0x34374A), Hex(0x8D92A8), ""},
};

}  // namespace

void Plate::Draw(Platform::Drawing& drawing) const {
  const Platform::Color tint = DrawnColor();
  const auto solid = [&](const Platform::Color& color) {
    const Platform::Color tinted = color * tint;
    return Platform::Color{tinted.R, tinted.G, tinted.B, 1};
  };
  const bool hasLook = _look != Platform::ButtonLook::Auto;
  const Platform::Shade& shade = hasLook ? Platform::Theme::Current().ButtonShade(_look) : _shade;
  Platform::Rect area = Rectangle().Rect();
  const float radius = std::min(_radius, area.Height / 2);
  if (_fillsBar) {
    if (area.Width <= 0) return;
    area.Width = std::max(area.Width, 2 * radius);
  }
  drawing.SetGround({solid(Lerp(shade.Top, shade.Bottom, 0.5F)), drawing.Ground().Depth + 1});
  drawing.Add(Platform::Drawing::Box{.Area = area,
                                     .Top = solid(shade.Top),
                                     .Bottom = solid(shade.Bottom),
                                     .Radius = radius,
                                     .RimWidth = _rimWidth,
                                     .Rim = solid(_rim),
                                     .Shadow = _shadow,
                                     .Drop = _drop,
                                     .Light = _light,
                                     .Lip = _lip,
                                     .Line = _line,
                                     .Alpha = tint.A});
}

void Plate::Describe(Platform::Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_look, _shade, _rim, _rimWidth, _radius, _line, _light, _lip, _drop, _shadow));
}

// Draws each ray as a polygon from the centre to the edge of the rectangle. If a corner of the
// rectangle is between the two sides of a ray, the corner belongs to the polygon.
void Rays::Draw(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  if (_count < 1 || area.Width <= 0 || area.Height <= 0) return;
  if (_fades) return DrawFading(drawing);
  const Vector2 center{area.X + area.Width * _center.X, area.Y + area.Height * _center.Y};
  const Vector2 low{area.X - center.X, area.Y - center.Y};
  const Vector2 high{low.X + area.Width, low.Y + area.Height};
  const auto edge = [&](double angle) {
    const auto x = static_cast<float>(std::cos(angle));
    const auto y = static_cast<float>(std::sin(angle));
    const auto way = [](float direction, float from, float to) {
      return std::abs(direction) < 1e-5F ? 1e9F : (direction > 0 ? to : from) / direction;
    };
    const float length = std::min(way(x, low.X, high.X), way(y, low.Y, high.Y));
    return Vector2{center.X + x * length, center.Y + y * length};
  };
  constexpr double kCircle = 2 * std::numbers::pi;
  const double start = Turn();
  const double step = 1.0 / _count;
  for (int32_t i = 0; i < _count; ++i) {
    const double from = (start + i * step) * kCircle;
    const double to = from + step * kCircle / 2;
    std::vector<Vector2> corners{center, edge(from)};
    for (const Vector2 corner : {low, Vector2{high.X, low.Y}, high, Vector2{low.X, high.Y}}) {
      const double turn = std::fmod(std::atan2(corner.Y, corner.X) - from + 2 * kCircle, kCircle);
      if (turn > 0 && turn < to - from)
        corners.push_back({center.X + corner.X, center.Y + corner.Y});
    }
    corners.push_back(edge(to));
    drawing.Add(Platform::Drawing::Shape{.Corners = corners, .Fill = DrawnColor()});
  }
}

// Returns the angle of the first ray, as a fraction of a circle.
double Rays::Turn() const {
  return std::fmod(Platform::Runtime::Current().Time().Time * _degreesPerSecond / 360, 1);
}

void Rays::DrawFading(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  const Vector2 reach{area.Width * std::max(_center.X, 1 - _center.X),
                      area.Height * std::max(_center.Y, 1 - _center.Y)};
  const Vector2 center{area.X + area.Width * _center.X, area.Y + area.Height * _center.Y};
  const auto end = [&](double turn) {
    const double angle = turn * 2 * std::numbers::pi;
    return center + Vector2{static_cast<float>(std::cos(angle)) * reach.X,
                            static_cast<float>(std::sin(angle)) * reach.Y};
  };
  // The rays turn in small steps. Each step moves their outer ends by one pixel.
  const double steps = std::ceil(2 * std::numbers::pi * std::max(reach.X, reach.Y));
  const double start = std::floor(Turn() * steps) / steps;
  std::vector<Vector2> star;
  for (int32_t ray = 0; ray < _count; ++ray) {
    const double from = start + static_cast<double>(ray) / _count;
    star.insert(star.end(), {center, end(from), end(from + 0.5 / _count)});
  }
  drawing.Add(
      Platform::Drawing::Shape{.Corners = star, .Fill = DrawnColor(), .FadesWithin = reach});
}

void Rays::Describe(Platform::Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_count, _center, _degreesPerSecond, _fades));
}

void ElementLook::SetStateInternal(int, int newValue, Mode) {
  if (newValue < 0 || static_cast<size_t>(newValue) >= kElements.size()) return;
  const Element& element = kElements[static_cast<size_t>(newValue)];
  if (_plate) {
    _plate->SetShade({element.Top, element.Bottom});
    _plate->SetRim(element.Rim);
  }
  if (!_sign) return;
  const std::string_view sign = element.Sign;
  _sign->Object().SetActive(!sign.empty());
  if (!sign.empty()) _sign->SetSprite(Platform::NamedAssets::Get<Platform::Sprite>(sign));
}

void ElementLook::Describe(Platform::Fields& fields) {
  BasicMultiSwitch::Describe(fields);
  fields.Optional(FIELDS(_plate, _sign));
}

}  // namespace Brannick::Ui
