#pragma once

#include <array>

#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "battle/scene/grid/grid_effect.h"

namespace Brannick::BattleScene {

// A jagged star where something blows up, with a ring that runs away from it.
class BombBlast : public GridEffect {
 public:
  static constexpr std::string_view kName = "Blast";

  struct Look {
    float Size = 100;      // of the star, from the middle to its points
    float RingRadius = 0;  // how far the ring runs; 0 for none
    Platform::Color Tint = {1, 0.6F, 0.12F, 1};
    float StartRadius = 0;  // of the ring
    bool IsRainbow = false;
  };
  void SetLook(const Look& look) { _look = look; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  Look _look;
};

// A beam that runs both ways along a row or a column, as far as the board reaches.
class BombBeam : public GridEffect {
 public:
  static constexpr std::string_view kName = "Beam";

  struct Look {
    bool IsRow = true;
    float Back = 0;   // the way to the left or lower edge
    float Front = 0;  // and to the other one
    float Width = 50;
    float RunTime = 0.5F;  // the part of its time after which it reaches the farther edge
  };
  void SetLook(const Look& look) { _look = look; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  Look _look;
};

// The bolt of a colour bomb: it grows from the bomb to a tile, and flickers there until the end.
class LightningEffect : public GridEffect {
 public:
  static constexpr std::string_view kName = "Lightning";

  // From its own place.
  void SetEndPosition(Platform::Vector2 way) { _way = way; }
  // The part of its time in which it grows.
  void SetAnimation(float growTime) { _growTime = growTime; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // At run time.
  Platform::Vector2 _way;
  float _growTime = 0.4F;
};

}  // namespace Brannick::BattleScene
