#include <array>
#include <cmath>

#include "battle/scene/items/item_picture.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {
namespace {

// Draws confetti that falls through its rectangle without end.
class Confetti : public Platform::Graphic {
 public:
  Confetti() { SetRayCastTarget(false); }
  void Draw(Platform::Drawing& drawing) const override;
  bool StaysInside() const override { return true; }
  void Describe(Platform::Fields& fields) override;

 private:
  int _count = 46;
  float _size = 11;
  float _speed = 90;  // of the slowest piece, in units per second
};

using Platform::Vector2;

const Platform::Registered<Confetti> registered;

// Returns a number from 0 to 1 that is always the same for a piece and purpose.
float Chance(int piece, uint32_t purpose) {
  const uint32_t drawn = (static_cast<uint32_t>(piece) * 2654435761U + purpose * 40503U) >> 12;
  return static_cast<float>(drawn % 1000) / 1000;
}

}  // namespace

void Confetti::Draw(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  if (area.Height <= 0) return;
  const double time = Platform::Runtime::Current().Time().Time;
  for (int i = 0; i < _count; ++i) {
    const double fallen =
        std::fmod(Chance(i, 1) + time * _speed * (1 + Chance(i, 2)) / area.Height, 1.0);
    const auto turn =
        static_cast<float>(std::fmod(time * (2 + 3 * Chance(i, 3)), 2 * M_PI)) + 6 * Chance(i, 4);
    const Vector2 middle{area.X + area.Width * Chance(i, 5) + 14 * std::sin(turn),
                         area.Top() - area.Height * static_cast<float>(fallen)};
    const Vector2 along{std::cos(turn) * _size, std::sin(turn) * _size};
    // The piece tumbles, so it looks narrow whenever its edge faces the player.
    const Vector2 across = Vector2{-along.Y, along.X} * (0.55F * std::cos(2.3F * turn));
    const std::array corners{middle + along + across, middle - along + across,
                             middle - along - across, middle + along - across};
    Platform::Color color = ColorOf(static_cast<Battle::ElementColor>(i % 5));
    color.A = Alpha() * drawing.Alpha();
    drawing.Add(Platform::Drawing::Shape{corners, color});
  }
}

void Confetti::Describe(Platform::Fields& fields) {
  Graphic::Describe(fields);
  fields(FIELDS(_count, _size, _speed));
}

}  // namespace Brannick::BattleScene
