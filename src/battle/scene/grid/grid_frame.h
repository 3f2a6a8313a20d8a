#pragma once

#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Draws the board under the tiles: a dark plate with a field for each slot. The plate is at the
// bottom of this component's rectangle.
class GridFrame : public Platform::Graphic {
 public:
  // `slotSize` is in this component's space.
  void Setup(Battle::Point2Int size, float slotSize);
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // Set at run time, not by layouts.
  Battle::Point2Int _size;
  float _slotSize = 0;
};

}  // namespace Brannick::BattleScene
