#pragma once

#include "platform/ui/graphic.h"

namespace Platform {

// Draws the particle system of its object on the canvas, above everything that comes earlier in the
// tree. The pointer ignores it.
class ParticleGraphic : public Graphic {
 public:
  ParticleGraphic() { SetRayCastTarget(false); }

  void Draw(Drawing& drawing) const override;
};

}  // namespace Platform
