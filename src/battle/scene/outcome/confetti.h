#pragma once

#include "platform/ui/graphic.h"

namespace Brannick::BattleScene {

// Coloured paper that falls over its rectangle without end.
class Confetti : public Platform::Graphic {
 public:
  Confetti() { SetRayCastTarget(false); }
  void Draw(Platform::Drawing& drawing) const override;
  bool StaysInside() const override { return true; }
  void Describe(Platform::Fields& fields) override;

 private:
  int _count = 46;
  float _size = 11;
  float _speed = 90;  // of the slowest, in a second
};

}  // namespace Brannick::BattleScene
