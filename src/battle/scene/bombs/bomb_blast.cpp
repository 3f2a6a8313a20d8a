#include "battle/scene/bombs/bomb_blast.h"

#include <array>
#include <cmath>
#include <numbers>

#include "battle/scene/grid/vantic_grid.h"
#include "platform/animation/tween.h"
#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {

namespace {

using Paint = Platform::Color;  // graphics have a colour of their own
using Platform::Drawing;
using Platform::Vector2;

const Platform::Registered<BombBlast> registered;

constexpr float kReach = 700;  // beyond the edge of any grid

Paint WithAlpha(Paint color, float alpha) {
  color.A = alpha;
  return color;
}

}  // namespace

void BombBlast::Show(const ItemLook& bomb, float seconds) {
  _bomb = bomb;
  Platform::Tween::Property(*this, &BombBlast::Progress, &BombBlast::SetProgress, 1, seconds)
      .OnComplete({this, &BombBlast::Leave});
}

void BombBlast::Leave() {
  Destroy(&Object());
}

void BombBlast::Draw(Drawing& drawing) const {
  const Paint tint = _bomb.Color ? PaintOf(*_bomb.Color).Light : Paint{1, 0.82F, 0.35F, 1};
  const float fade = (1 - _progress) * drawing.Alpha();
  const float cell = VanticGrid::kSlotSize;
  const std::string_view kind = _bomb.Kind;
  const auto beam = [&](bool isRow, float width) {
    const float length = kReach * std::min(_progress * 3, 1.0F);
    const auto box = [&](float thickness, const Paint& color) {
      drawing.Add(isRow ? Platform::Rect{-length, -thickness / 2, 2 * length, thickness}
                        : Platform::Rect{-thickness / 2, -length, thickness, 2 * length},
                  color);
    };
    box(width * (1 - _progress * 0.5F), WithAlpha(tint, fade * 0.85F));
    box(width * 0.45F * (1 - _progress), WithAlpha({}, fade));
  };
  const auto ring = [&](float radius) {
    constexpr size_t count = 28;
    std::array<Vector2, count> corners;
    for (size_t i = 0; i < count; ++i) {
      const float angle = static_cast<float>(i) / count * 2 * std::numbers::pi_v<float>;
      corners.at(i) =
          Vector2{std::cos(angle), std::sin(angle)} * (radius * (0.3F + 0.7F * _progress));
    }
    drawing.Add(Drawing::Shape{corners, WithAlpha(tint, fade * 0.45F),
                               cell * 0.16F * (1 - _progress), WithAlpha({}, fade)});
  };
  if (kind == "HorizontalBomb") {
    beam(true, cell * 0.6F);
  } else if (kind == "VerticalBomb") {
    beam(false, cell * 0.6F);
  } else if (kind == "SmallCrossBomb") {
    ring(cell * 1.5F);
  } else if (kind.find("Cross") != std::string_view::npos && !kind.starts_with("Color")) {
    const float width = kind == "BigCrossBomb" ? cell * 2.6F : cell * 0.6F;
    beam(true, width);
    beam(false, width);
  } else if (kind == "GiantBomb") {
    ring(cell * 4.5F);
  } else if (kind == "RadialBomb") {
    ring(cell * 2.5F);
  } else {
    for (int i = 0; i < 12; ++i) {
      const float angle =
          (static_cast<float>(i) / 12 + _progress * 0.08F) * 2 * std::numbers::pi_v<float>;
      const Vector2 along{std::cos(angle), std::sin(angle)};
      const Vector2 across{-along.Y, along.X};
      const std::array<Vector2, 3> ray{Vector2{}, along * (kReach * _progress) + across * 26,
                                       along * (kReach * _progress) + across * -26};
      drawing.Add(Drawing::Shape{ray, WithAlpha(tint, fade * 0.6F)});
    }
    ring(cell * 1.6F);
  }
}

void ShowBombBlast(VanticGrid& grid, const ItemLook& bomb, Battle::Point2Int position) {
  Platform::GameObject& object = Platform::GameObject::Create("Blast", &grid.EffectsContainer());
  const Vector2 at = grid.PlaceOf(position);
  object.Transform().SetLocalPosition({at.X, at.Y, 0});
  object.Add<BombBlast>().Show(bomb, 0.35F);
}

}  // namespace Brannick::BattleScene
