#pragma once

#include "platform/ui/graphic.h"

namespace Platform {

// Shows the particle system of its object on the canvas, above what comes before it in the tree.
// The pointer passes through.
class ParticleGraphic : public Graphic {
 public:
  ParticleGraphic() { SetRayCastTarget(false); }

  void Draw(Drawing& drawing) const override;
};

}  // namespace Platform
