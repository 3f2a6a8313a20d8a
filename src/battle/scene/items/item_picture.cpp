#include "battle/scene/items/item_picture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "base/text.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/items.h"
#include "platform/effects/material.h"
#include "platform/effects/texture.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {

namespace {

using Battle::BombIconType;
using Battle::ElementColor;
using Platform::Color;
using Platform::Drawing;
using Platform::Rect;
using Platform::Vector2;

const Platform::Registered<VanticItemPicture> registered;

constexpr Color Hex(uint32_t rgb) {
  return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
          static_cast<float>(rgb & 255) / 255, 1};
}
constexpr Color kInk = Hex(0x1b1630);
constexpr Color kWhite = Hex(0xffffff);
constexpr Color kGold = Hex(0xffc94d);
constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// Draws in a space in which the picture reaches from -1 to 1 on both axes.
class Pen {
 public:
  Pen(Drawing& drawing, const Rect& area, float grayscale, float alpha)
      : _drawing(drawing),
        _center(area.Center()),
        _unit(std::min(area.Width, area.Height) / 2),
        _grayscale(grayscale),
        _alpha(alpha) {}

  Color Shade(Color color) const {
    const float grey = 0.3F * color.R + 0.59F * color.G + 0.11F * color.B;
    Color shaded = Platform::Lerp(color, {grey, grey, grey, color.A}, _grayscale);
    shaded.A *= _alpha;
    return shaded;
  }
  void Fill(std::vector<Vector2> corners, Color fill, float rimWidth = 0, Color rim = kInk) const {
    for (Vector2& corner : corners)
      corner = _center + corner * _unit;
    _drawing.Add(Drawing::Shape{corners, Shade(fill), rimWidth * _unit, Shade(rim)});
  }
  void Box(Rect area, Color top, Color bottom, float radius, float rimWidth = 0,
           Color rim = kInk) const {
    _drawing.Add(Drawing::Box{.Area = {_center.X + area.X * _unit, _center.Y + area.Y * _unit,
                                       area.Width * _unit, area.Height * _unit},
                              .Top = Opaque(top),
                              .Bottom = Opaque(bottom),
                              .Radius = radius * _unit,
                              .RimWidth = rimWidth * _unit,
                              .Rim = Opaque(rim),
                              .Alpha = top.A * _alpha});
  }
  void Disc(Vector2 center, float radius, Color fill, float rimWidth = 0, Color rim = kInk) const {
    Fill(Star(center, radius, radius, 14), fill, rimWidth, rim);
  }
  // With the points of both radii by turns.
  static std::vector<Vector2> Star(Vector2 center, float outer, float inner, int points,
                                   float turn = 0) {
    std::vector<Vector2> corners;
    for (int i = 0; i < 2 * points; ++i) {
      const float angle = (static_cast<float>(i) / static_cast<float>(2 * points) + turn) * kTurn;
      const float radius = i % 2 == 0 ? outer : inner;
      corners.push_back(center + Vector2{std::sin(angle), std::cos(angle)} * radius);
    }
    return corners;
  }
  // An arrow head whose tip lies on the circle around the middle.
  void Arrow(float turn, Color fill) const {
    const auto at = [&](float x, float y) {
      const float angle = turn * kTurn;
      return Vector2{x * std::cos(angle) + y * std::sin(angle),
                     y * std::cos(angle) - x * std::sin(angle)};
    };
    Fill({at(0, 0.96F), at(0.36F, 0.56F), at(-0.36F, 0.56F)}, fill, 0.06F);
  }

 private:
  Color Opaque(Color color) const {
    Color shaded = Shade(color);
    shaded.A = 1;
    return shaded;
  }

  Drawing& _drawing;
  Vector2 _center;
  float _unit;
  float _grayscale;
  float _alpha;
};

std::vector<Vector2> Drop(float width, float bend) {
  std::vector<Vector2> corners;
  constexpr int count = 28;
  for (int i = 0; i < count; ++i) {
    const float angle = static_cast<float>(i) / count * kTurn;
    const float narrow = std::pow(std::sin(angle / 2), 1.5F);
    const float y = std::cos(angle);
    corners.push_back({std::sin(angle) * narrow * width + bend * std::max(y, 0.0F) * y, y});
  }
  return corners;
}

std::vector<Vector2> Leaf() {
  std::vector<Vector2> corners;
  constexpr int count = 12;
  for (const float side : {1.0F, -1.0F}) {
    for (int i = 0; i < count; ++i) {
      const float along = side * (1 - 2 * static_cast<float>(i) / count);
      const float across = side * 0.52F * (1 - along * along);
      corners.push_back({(along + across) * 0.72F, (along - across) * 0.72F});
    }
  }
  return corners;
}

std::vector<Vector2> Moon() {
  std::vector<Vector2> corners;
  constexpr int count = 18;
  constexpr float opening = 0.11F;  // half of it, in turns
  for (int i = 0; i <= count; ++i) {
    const float angle = (opening + (1 - 2 * opening) * static_cast<float>(i) / count) * kTurn;
    corners.push_back(
        {std::cos(angle - 0.1F * kTurn * 0) * 0.95F - 0.05F, std::sin(angle) * 0.95F});
  }
  const Vector2 from = corners.back();
  const Vector2 to = corners.front();
  for (int i = 1; i < count; ++i) {
    const float part = static_cast<float>(i) / count;
    const float bulge = std::sin(part * kTurn / 2);
    corners.push_back(Platform::Lerp(from, to, part) + Vector2{-1.02F * bulge, 0});
  }
  return corners;
}

void DrawSign(const Pen& pen, ElementColor color, Color tint, float rimWidth) {
  switch (color) {
    case ElementColor::Red:
      pen.Fill(Drop(1.0F, -0.22F), tint, rimWidth);
      break;
    case ElementColor::Green:
      pen.Fill(Leaf(), tint, rimWidth);
      pen.Fill({{-0.85F, -0.78F}, {-0.78F, -0.85F}, {0.42F, 0.35F}, {0.35F, 0.42F}},
               PaintOf(color).Dark);
      break;
    case ElementColor::Yellow:
      pen.Fill(Pen::Star({}, 1, 0.66F, 10), tint, rimWidth);
      pen.Disc({}, 0.4F, PaintOf(color).Light, rimWidth * 0.8F, PaintOf(color).Dark);
      break;
    case ElementColor::Blue:
      pen.Fill(Drop(0.86F, 0), tint, rimWidth);
      break;
    case ElementColor::Purple:
      pen.Fill(Moon(), tint, rimWidth);
      pen.Fill(Pen::Star({0.5F, 0.2F}, 0.3F, 0.12F, 4), tint);
      break;
  }
}

std::string Lower(ElementColor color) {
  return Base::ToLower(Base::EnumName(color));
}

// Things that take several hits have a picture for each that is left.
std::string WithState(std::string_view name, int32_t state, int32_t most) {
  return std::string(name) + std::to_string(std::clamp(state, 1, most));
}

std::string NameOfBomb(const ItemLook& look) {
  const std::string_view kind = look.Kind;
  if (kind.starts_with("Color") || kind == "GiantColorBomb") return "bomb_color";
  const std::string color = look.Color ? '_' + Lower(*look.Color) : "";
  if (kind == "HorizontalBomb") return "bomb_row" + color;
  if (kind == "VerticalBomb") return "bomb_column" + color;
  return kind.find("Cross") == kind.npos ? "bomb_round" : "bomb_cross" + color;
}

std::string NameOf(const ItemLook& look) {
  const std::string_view kind = look.Kind;
  if (kind == "ColorItem" && look.Color) return "tile_" + Lower(*look.Color);
  if (kind.ends_with("Bomb") || kind.starts_with("CrossBomb")) return NameOfBomb(look);
  if (kind == "Ice") return WithState("ice_", look.State, 3);
  if (kind == "Chains") return WithState("chains_", look.State, 2);
  if (kind == "Cloud") return WithState("cloud_", look.State, 2);
  if (kind == "Shield") return WithState("tile_shield_", look.State, 3);
  if (kind == "IronShield") return look.Color ? "tile_iron_" + Lower(*look.Color) : "tile_iron";
  if (kind == "Wall") return "tile_wall";
  if (kind == "NonDestroyableWall") return "tile_rock";
  if (kind == "Poison") return "tile_poison";
  if (kind == "Garbage") return "tile_rubble";
  if (kind == "Key") return "tile_key";
  if (kind == "EventKey") return "tile_event_key";
  return "tile_mob";
}

std::string_view NameOf(BombIconType icon) {
  switch (icon) {
    case BombIconType::HorizontalBomb:
      return "icon_row";
    case BombIconType::VerticalBomb:
      return "icon_column";
    case BombIconType::RadialBomb:
      return "icon_round";
    case BombIconType::ColorBomb:
      return "icon_color";
    default:
      return "icon_cross";
  }
}

}  // namespace

ItemLook LookOf(const Battle::IItem& item) {
  ItemLook look{.Kind = item.Class().name};
  if (const auto* const tile = item.As<Battle::ColorItem>()) look.Color = tile->Color();
  if (const auto* const bomb = item.As<Battle::DiodeBomb>()) look.Color = bomb->Color();
  if (const auto* const bomb = item.As<Battle::ColorBomb>()) look.Color = bomb->Color();
  if (const auto* const bomb = item.As<Battle::CrossBomb>()) look.Color = bomb->Color();
  if (const auto* const states = item.As<Battle::ItemBaseWithStatesBase>()) {
    look.State = states->CurrentState();
  }
  const auto* const shield = item.As<Battle::IronShield>();
  if (shield && shield->HasGem()) look.Color = shield->GemColor();
  return look;
}

const ElementPaint& PaintOf(ElementColor color) {
  static constexpr std::array<ElementPaint, 5> kPaints = {{
      {Hex(0xff7a5c), Hex(0xe03a35), Hex(0x9c1f2c)},
      {Hex(0x86dd5a), Hex(0x3fa93a), Hex(0x22702f)},
      {Hex(0xffd75e), Hex(0xf5a91f), Hex(0xb06a10)},
      {Hex(0x6cc3ff), Hex(0x2f86ea), Hex(0x1b53a6)},
      {Hex(0xc98bff), Hex(0x8b45dc), Hex(0x57249c)},
  }};
  return kPaints.at(static_cast<size_t>(color));
}

void DrawElementSign(Drawing& drawing, ElementColor color, const Rect& area, const Color& tint,
                     float rimWidth) {
  DrawSign(Pen(drawing, area, 0, drawing.Alpha()), color, tint, rimWidth);
}

void VanticItemPicture::Draw(Drawing& drawing) const {
  const Rect area = Rectangle().Rect();
  const auto draw = [&](std::string_view name, const Rect& place) {
    drawing.Add(*Platform::NamedAssets::Get<Platform::Sprite>(name), place,
                {1, 1, 1, Alpha() * drawing.Alpha()}, {.Grey = _grayscale});
  };
  if (_ownSprite) {
    drawing.Add(*_ownSprite, area, {1, 1, 1, Alpha() * drawing.Alpha()}, {.Grey = _grayscale});
  } else {
    draw(NameOf(_look), area);
  }
  // All colour bombs look alike but for the element that they strike.
  if (_look.Color && _look.Kind.starts_with("Color") && _look.Kind.ends_with("Bomb")) {
    const Pen pen(drawing, area, _grayscale, Alpha() * drawing.Alpha());
    pen.Disc({}, 0.46F, PaintOf(*_look.Color).Dark, 0.07F);
    DrawSign(Pen(drawing,
                 {area.Center().X - area.Width * 0.17F, area.Center().Y - area.Height * 0.17F,
                  area.Width * 0.34F, area.Height * 0.34F},
                 _grayscale, Alpha() * drawing.Alpha()),
             *_look.Color, kWhite, 0);
  }
  if (_isHighlighted) draw("chosen", area);
  if (_icon == BombIconType::NoBomb || _look.Kind != "ColorItem") return;
  draw(NameOf(_icon), {area.X + area.Width * 0.55F, area.Y + area.Height * 0.03F,
                       area.Width * 0.42F, area.Height * 0.42F});
}

}  // namespace Brannick::BattleScene
