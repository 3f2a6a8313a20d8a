#pragma once

#include "platform/effects/skeleton_player.h"
#include "platform/ui/graphic.h"

namespace Platform {

// A skeleton on a canvas.
class SkeletonGraphic : public Graphic, public SkeletonPlayer {
 public:
  // Makes the rectangle as large as the figure, which stays where it is. One that fills its
  // rectangle needs no more.
  void FitToBounds();
  void SetNativeSize() override { FitToBounds(); }

  void Draw(Drawing& drawing) const override;
  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  // Whether it is as large as there is room for, standing on the lower edge.
  bool _fillsRectangle = false;
  // A figure that only breathes needs no new pose for each frame, and each one has to be drawn.
  float _secondsPerPose = 0;

  // At run time.
  float _sinceLastPose = 0;
};

}  // namespace Platform
