#pragma once

#include "platform/effects/skeleton_player.h"
#include "platform/ui/graphic.h"

namespace Platform {

// A skeleton on a canvas.
class SkeletonGraphic : public Graphic, public SkeletonPlayer {
 public:
  // Makes the rectangle as large as the figure, which stays where it is.
  void FitToBounds();
  void SetNativeSize() override { FitToBounds(); }

  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;
  void OnUpdate() override;
};

}  // namespace Platform
