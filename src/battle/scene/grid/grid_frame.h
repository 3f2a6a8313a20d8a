#pragma once

#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// The board under the tiles: a dark plate with a place for each slot. It stands on the lower edge.
class GridFrame : public Platform::Graphic {
 public:
  // How large a slot is in this one's space.
  void Setup(Battle::Point2Int size, float slotSize);
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  Battle::Point2Int _size;
  float _slotSize = 0;
};

}  // namespace Brannick::BattleScene
