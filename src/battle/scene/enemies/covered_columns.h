#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

class VanticEnemiesHeroes;

// A bar on the rim of the board below each enemy, as wide as the columns whose shots reach it.
// Where there is none, they fly past.
class CoveredColumns : public Platform::Graphic {
 public:
  void Draw(Platform::Drawing& drawing) const override;
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<VanticEnemiesHeroes> _enemies;
};

}  // namespace Brannick::BattleScene
