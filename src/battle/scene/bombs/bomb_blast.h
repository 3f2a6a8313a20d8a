#pragma once

#include <array>

#include "battle/engine/core/point2int.h"
#include "battle/scene/forward.h"
#include "battle/scene/grid/grid_effect.h"

namespace Brannick::BattleScene {

// A jagged star at the centre of an explosion, with a ring that spreads from it.
class BombBlast : public GridEffect {
 public:
  static constexpr std::string_view kName = "Blast";

  struct Look {
    float Size = 100;      // distance from the star's centre to its points
    float RingRadius = 0;  // the final radius of the ring; 0 for no ring
    Platform::Color Tint = {1, 0.6F, 0.12F, 1};
    float StartRadius = 0;  // the ring's radius at the beginning
    bool IsRainbow = false;
  };
  void SetLook(const Look& look) { _look = look; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // Set at run time, not by layouts.
  Look _look;
};

// A beam that spreads in both directions along a row or column, up to the edges of the board.
class BombBeam : public GridEffect {
 public:
  static constexpr std::string_view kName = "Beam";

  struct Look {
    bool IsRow = true;
    float Back = 0;   // distance to the board's left or lower edge
    float Front = 0;  // distance to the opposite edge
    float Width = 50;
    float RunTime = 0.5F;  // after this fraction of the duration, the beam reaches the farther edge
  };
  void SetLook(const Look& look) { _look = look; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // Set at run time, not by layouts.
  Look _look;
};

// A bolt of lightning that grows from a bomb to a tile and flickers there until it ends.
class LightningEffect : public GridEffect {
 public:
  static constexpr std::string_view kName = "Lightning";

  // `way` leads from the bolt's own position to its end.
  void SetEndPosition(Platform::Vector2 way) { _way = way; }
  // `growTime` is the fraction of the effect's duration in which the bolt grows.
  void SetAnimation(float growTime) { _growTime = growTime; }
  void Draw(Platform::Drawing& drawing) const override;

 private:
  // Set at run time, not by layouts.
  Platform::Vector2 _way;
  float _growTime = 0.4F;
};

}  // namespace Brannick::BattleScene
