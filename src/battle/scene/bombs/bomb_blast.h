#pragma once

#include "battle/engine/core/point2int.h"
#include "battle/scene/items/item_picture.h"

namespace Brannick::BattleScene {

// What a bomb's blast looks like: beams along rows and columns, rings, or rays to everywhere.
class BombBlast : public Platform::Graphic {
 public:
  BombBlast() { SetRayCastTarget(false); }

  void Show(const ItemLook& bomb, float seconds);
  void Draw(Platform::Drawing& drawing) const override;

 private:
  float Progress() const { return _progress; }
  void SetProgress(float progress) { _progress = progress; }
  void Leave();

  ItemLook _bomb;
  float _progress = 0;
};

void ShowBombBlast(VanticGrid& grid, const ItemLook& bomb, Battle::Point2Int position);

}  // namespace Brannick::BattleScene
