#include <array>

#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"
#include "platform/ui/graphic.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::BattleScene {
namespace {

// Sky, hills and meadow behind the enemies.
class BattleScenery : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
};

using Platform::Vector2;

const Platform::Registered<BattleScenery> registered;

}  // namespace

void BattleScenery::Draw(Platform::Drawing& drawing) const {
  const Platform::Rect area = Rectangle().Rect();
  const float alpha = drawing.Alpha();
  drawing.Add(Platform::Drawing::Box{.Area = area,
                                     .Top = {0.42F, 0.76F, 0.98F, 1},
                                     .Bottom = {0.86F, 0.95F, 0.98F, 1},
                                     .Alpha = alpha});
  const auto at = [&](float x, float y) {
    return Vector2{area.X + area.Width * x, area.Y + area.Height * y};
  };
  for (const float x : {0.12F, 0.45F, 0.82F}) {
    const std::array mountain{at(x - 0.24F, 0.3F), at(x, 0.72F), at(x + 0.24F, 0.3F)};
    drawing.Add(Platform::Drawing::Shape{mountain, {0.64F, 0.78F, 0.92F, alpha}});
    const std::array snow{at(x - 0.057F, 0.62F), at(x, 0.72F), at(x + 0.057F, 0.62F),
                          at(x + 0.01F, 0.65F)};
    drawing.Add(Platform::Drawing::Shape{snow, {1, 1, 1, alpha}});
  }
  const std::array hills{at(0, 0),        at(0, 0.4F),     at(0.15F, 0.44F), at(0.35F, 0.38F),
                         at(0.6F, 0.45F), at(0.8F, 0.39F), at(1, 0.43F),     at(1, 0)};
  drawing.Add(Platform::Drawing::Shape{hills, {0.48F, 0.78F, 0.4F, alpha}});
  const std::array meadow{at(0, 0),        at(0, 0.28F), at(0.3F, 0.33F),
                          at(0.7F, 0.26F), at(1, 0.31F), at(1, 0)};
  drawing.Add(Platform::Drawing::Shape{meadow, {0.35F, 0.66F, 0.31F, alpha}});
}

}  // namespace Brannick::BattleScene
