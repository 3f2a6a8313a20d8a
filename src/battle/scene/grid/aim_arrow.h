#pragma once

#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Points straight up from a tile to the enemy that its shot will hit.
class AimArrow : public Platform::Graphic {
 public:
  AimArrow() { SetRayCastTarget(false); }
  void SetLength(float length) { _length = length; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  float _length = 0;
};

}  // namespace Brannick::BattleScene
