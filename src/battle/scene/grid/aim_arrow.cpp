/*
 * Draws an arrow as one polygon of seven corners, with its foot at the origin and its tip at
 * `_length`. A longer arrow gets a longer shaft, while the head keeps its size. The length is 0
 * until `SetLength` is called.
 */
#include "battle/scene/grid/aim_arrow.h"

#include <array>

#include "platform/fields/class_info.h"
#include "platform/picture/drawing.h"

namespace Brannick::BattleScene {
namespace {

const Platform::Registered<AimArrow> registered;

}  // namespace

void AimArrow::Draw(Platform::Drawing& drawing) const {
  constexpr float kShaft = 10;
  constexpr float kHead = 25;
  constexpr float kHeadHeight = 34;
  // A length of 200 puts the neck at 166, so the head takes up the last 34 units.
  const float neck = _length - kHeadHeight;
  const std::array<Platform::Vector2, 7> corners{{{-kShaft, 0},
                                                  {kShaft, 0},
                                                  {kShaft, neck},
                                                  {kHead, neck},
                                                  {0, _length},
                                                  {-kHead, neck},
                                                  {-kShaft, neck}}};
  const float alpha = drawing.Alpha();
  drawing.Add(Platform::Drawing::Shape{
      corners, {1, 0.79F, 0.3F, alpha}, 3, {0.106F, 0.086F, 0.188F, alpha}});
}

}  // namespace Brannick::BattleScene
