#pragma once

#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Sky, hills and meadow behind the enemies.
class BattleScenery : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
};

}  // namespace Brannick::BattleScene
