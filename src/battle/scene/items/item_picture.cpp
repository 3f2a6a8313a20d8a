#include "battle/scene/items/item_picture.h"

#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/grid/items.h"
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

void DrawTile(const Pen& pen, Color light, Color dark, Color rim) {
  pen.Box({-0.93F, -0.93F, 1.86F, 1.86F}, dark, rim, 0.3F, 0.05F);
  pen.Box({-0.88F, -0.76F, 1.76F, 1.64F}, light, dark, 0.26F);
  Color gloss = kWhite;
  gloss.A = 0.28F;
  pen.Box({-0.76F, 0.44F, 1.52F, 0.34F}, gloss, gloss, 0.17F);
}

void DrawHits(const Pen& pen, int32_t state) {
  for (int32_t i = 0; i < state && state > 1; ++i) {
    const float x = (static_cast<float>(i) - static_cast<float>(state - 1) / 2) * 0.36F;
    pen.Disc({x, -0.62F}, 0.13F, kGold, 0.05F);
  }
}

// A bomb lies on the bare ground; its arrows say where it strikes.
void DrawBomb(const Pen& pen, const ItemLook& look) {
  const Color body = look.Color ? PaintOf(*look.Color).Light : Hex(0x4a4f7a);
  const Color dark = look.Color ? PaintOf(*look.Color).Dark : Hex(0x2a2d52);
  pen.Box({-0.9F, -0.9F, 1.8F, 1.8F}, Hex(0x39447c), Hex(0x2b3564), 0.28F);
  const auto arrows = [&](std::initializer_list<float> turns, Color fill) {
    for (const float turn : turns)
      pen.Arrow(turn, fill);
  };
  const auto ball = [&](float radius) {
    pen.Disc({}, radius, dark, 0.07F);
    pen.Disc({-0.06F, 0.06F}, radius * 0.8F, body);
    Color gloss = kWhite;
    gloss.A = 0.7F;
    pen.Disc({-radius * 0.38F, radius * 0.42F}, radius * 0.17F, gloss);
  };
  if (look.Kind == "HorizontalBomb") {
    arrows({0.25F, 0.75F}, kGold);
    ball(0.52F);
    pen.Box({-0.08F, -0.46F, 0.16F, 0.92F}, kWhite, kWhite, 0.06F);
  } else if (look.Kind == "VerticalBomb") {
    arrows({0, 0.5F}, kGold);
    ball(0.52F);
    pen.Box({-0.46F, -0.08F, 0.92F, 0.16F}, kWhite, kWhite, 0.06F);
  } else if (look.Kind.ends_with("ColorBomb") || look.Kind.starts_with("Color")) {
    int petal = 0;
    for (const ElementColor color : Battle::ElementColorExtensions::AllColors) {
      for (const float half : {0.0F, 0.5F}) {
        const float angle = (static_cast<float>(petal) / 10 + half) * kTurn;
        pen.Disc(Vector2{std::sin(angle), std::cos(angle)} * 0.66F, 0.23F, PaintOf(color).Light,
                 0.05F);
      }
      ++petal;
    }
    ball(0.56F);
    if (look.Color) {
      pen.Fill(Pen::Star({}, 0.34F, 0.18F, 5), kWhite, 0.04F);
    } else {
      pen.Fill(Pen::Star({}, 0.44F, 0.2F, 8), kGold, 0.05F);
    }
    if (look.Kind == "ColorCrossBomb") arrows({0, 0.25F, 0.5F, 0.75F}, kGold);
  } else if (look.Kind.find("Cross") != std::string_view::npos) {
    const bool isSmall = look.Kind == "SmallCrossBomb";
    arrows({0, 0.25F, 0.5F, 0.75F}, isSmall ? kWhite : kGold);
    ball(look.Kind == "BigCrossBomb" ? 0.62F : 0.5F);
    pen.Box({-0.3F, -0.07F, 0.6F, 0.14F}, kWhite, kWhite, 0.05F);
    pen.Box({-0.07F, -0.3F, 0.14F, 0.6F}, kWhite, kWhite, 0.05F);
  } else {
    const float radius = look.Kind == "GiantBomb" ? 0.78F : 0.62F;
    pen.Box({0.22F, 0.4F, 0.28F, 0.3F}, Hex(0x6b70a0), dark, 0.06F, 0.05F);
    pen.Fill(Pen::Star({0.6F, 0.74F}, 0.28F, 0.12F, 6), kGold, 0.04F);
    ball(radius);
  }
}

void DrawObstacle(const Pen& pen, const ItemLook& look) {
  const std::string_view kind = look.Kind;
  if (kind == "Ice") {
    DrawTile(pen, Hex(0xe4f8ff), Hex(0x9cdcf2), Hex(0x5fa9c9));
    for (const float turn : {0.0F, 1 / 6.0F, 2 / 6.0F}) {
      const Vector2 along{std::sin(turn * kTurn) * 0.6F, std::cos(turn * kTurn) * 0.6F};
      const Vector2 across{along.Y * 0.12F, -along.X * 0.12F};
      const Vector2 back = along * -1;
      pen.Fill({along + across, along - across, back - across, back + across}, kWhite);
    }
  } else if (kind == "Chains") {
    for (const float side : {-1.0F, 1.0F}) {
      for (int i = -2; i <= 2; ++i) {
        const auto along = static_cast<float>(i) * 0.38F;
        pen.Disc({along, along * side}, 0.2F, Hex(0xb9c0d6), 0.07F);
        pen.Disc({along, along * side}, 0.08F, kInk);
      }
    }
  } else if (kind == "Cloud") {
    for (const Vector2 at :
         {Vector2{-0.45F, -0.2F}, Vector2{0.45F, -0.2F}, Vector2{0, 0.25F}, Vector2{0, -0.25F}}) {
      pen.Disc(at, 0.5F, Hex(0xeef2ff), 0.05F, Hex(0x8e9ac4));
    }
    pen.Disc({0, -0.1F}, 0.5F, Hex(0xeef2ff));
  } else if (kind == "Shield" || kind == "IronShield") {
    DrawTile(pen, Hex(0x8d97bd), Hex(0x5d678f), Hex(0x3b4369));
    const Color body = kind == "Shield" ? Hex(0xd99a54) : Hex(0xd5dbee);
    pen.Fill({{-0.56F, 0.6F}, {0.56F, 0.6F}, {0.56F, 0}, {0, -0.66F}, {-0.56F, 0}}, body, 0.08F);
    if (look.Color) {
      pen.Fill(Pen::Star({0, 0.12F}, 0.32F, 0.26F, 4), PaintOf(*look.Color).Light, 0.06F);
    }
  } else if (kind == "Wall" || kind == "NonDestroyableWall") {
    const bool isHard = kind == "NonDestroyableWall";
    DrawTile(pen, isHard ? Hex(0x7c819c) : Hex(0xc98b5e), isHard ? Hex(0x565b78) : Hex(0x9c5f3c),
             Hex(0x3f3350));
    for (int row = -1; row <= 1; ++row) {
      const float y = static_cast<float>(row) * 0.48F;
      const float shift = row == 0 ? 0.3F : -0.1F;
      pen.Box({-0.88F, y - 0.28F, 1.76F, 0.06F}, kInk, kInk, 0);
      pen.Box({shift, y - 0.28F, 0.06F, 0.48F}, kInk, kInk, 0);
    }
  } else if (kind == "Poison") {
    DrawTile(pen, Hex(0xa6e05a), Hex(0x5a9c2b), Hex(0x2f5c1d));
    for (const Vector2 at : {Vector2{-0.25F, 0.1F}, Vector2{0.3F, 0.3F}, Vector2{0.1F, -0.35F}})
      pen.Disc(at, 0.24F, Hex(0xd8ff8e), 0.07F);
  } else if (kind == "Garbage") {
    pen.Fill(
        {{-0.7F, -0.7F}, {0.7F, -0.7F}, {0.82F, 0}, {0.3F, 0.62F}, {-0.45F, 0.5F}, {-0.85F, 0}},
        Hex(0x8a7a68), 0.08F);
    pen.Disc({-0.1F, -0.1F}, 0.26F, Hex(0xb6a48e), 0.06F);
  } else if (kind == "Key" || kind == "EventKey") {
    const Color metal = kind == "Key" ? kGold : Hex(0xff8ad0);
    pen.Fill({{-0.1F, 0.2F},
              {0.1F, 0.2F},
              {0.1F, -0.4F},
              {0.42F, -0.4F},
              {0.42F, -0.56F},
              {0.1F, -0.56F},
              {0.1F, -0.66F},
              {0.34F, -0.66F},
              {0.34F, -0.84F},
              {-0.1F, -0.84F}},
             metal, 0.07F);
    pen.Disc({0, 0.45F}, 0.42F, metal, 0.08F);
    pen.Disc({0, 0.45F}, 0.17F, kInk);
  } else {  // mobs and casters
    pen.Disc({0, -0.05F}, 0.8F, Hex(0xa05bd6), 0.08F);
    for (const float side : {-1.0F, 1.0F}) {
      pen.Disc({side * 0.3F, 0.12F}, 0.22F, kWhite, 0.05F);
      pen.Disc({side * 0.26F, 0.08F}, 0.09F, kInk);
    }
    pen.Fill({{-0.35F, -0.28F}, {0.35F, -0.28F}, {0, -0.52F}}, kInk);
  }
  DrawHits(pen, look.State);
}

// In the tile's corner: black, with the arrows of the bomb that would come.
void DrawIcon(const Pen& pen, BombIconType icon) {
  if (icon == BombIconType::NoBomb) return;
  pen.Disc({}, 1, kInk);
  const auto arrows = [&](std::initializer_list<float> turns) {
    for (const float turn : turns)
      pen.Arrow(turn, kGold);
  };
  switch (icon) {
    case BombIconType::HorizontalBomb:
      return arrows({0.25F, 0.75F});
    case BombIconType::VerticalBomb:
      return arrows({0, 0.5F});
    case BombIconType::RadialBomb:
      return pen.Fill(Pen::Star({}, 0.8F, 0.45F, 8), kGold);
    case BombIconType::ColorBomb:
      return pen.Fill(Pen::Star({}, 0.8F, 0.34F, 5), kWhite);
    default:
      return arrows({0, 0.25F, 0.5F, 0.75F});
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
  const float alpha = Alpha() * drawing.Alpha();
  const Pen pen(drawing, area, _grayscale, alpha);
  if (_isHighlighted) pen.Box({-1.04F, -1.04F, 2.08F, 2.08F}, kGold, kWhite, 0.34F);
  if (_look.Kind == "ColorItem" && _look.Color) {
    const ElementPaint& paint = PaintOf(*_look.Color);
    DrawTile(pen, paint.Light, paint.Dark, paint.Rim);
    const Rect sign{area.X + area.Width * 0.23F, area.Y + area.Height * 0.25F, area.Width * 0.54F,
                    area.Height * 0.54F};
    DrawSign(Pen(drawing, sign, _grayscale, alpha), *_look.Color, kWhite, 0.13F);
    const Rect corner{area.X + area.Width * 0.6F, area.Y + area.Height * 0.02F, area.Width * 0.38F,
                      area.Height * 0.38F};
    DrawIcon(Pen(drawing, corner, _grayscale, alpha), _icon);
  } else if (_look.Kind.ends_with("Bomb") || _look.Kind.starts_with("CrossBomb")) {
    DrawBomb(pen, _look);
  } else {
    DrawObstacle(pen, _look);
  }
}

}  // namespace Brannick::BattleScene
