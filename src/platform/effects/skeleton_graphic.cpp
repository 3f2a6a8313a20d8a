#include "platform/effects/skeleton_graphic.h"

#include <algorithm>

#include "platform/effects/material.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/picture/drawing.h"

namespace Platform {
namespace {

const Registered<SkeletonGraphic> registered;

}  // namespace

void SkeletonGraphic::Describe(Fields& fields) {
  Graphic::Describe(fields);
  DescribeSkeleton(fields);
  fields(FIELDS(_fillsRectangle, _secondsPerPose));
}

void SkeletonGraphic::Draw(Drawing& drawing) const {
  Drawing inner = drawing;
  const Rect bounds = Data() ? Data()->Bounds : Rect();
  if (_fillsRectangle && bounds.Width > 0 && bounds.Height > 0) {
    const Rect room = Rectangle().Rect();
    const float scale = std::min(room.Width / bounds.Width, room.Height / bounds.Height);
    inner.Enter({{scale, 0},
                 {0, scale},
                 {room.X + room.Width / 2 - scale * (bounds.X + bounds.Width / 2),
                  room.Y - scale * bounds.Y}});
  }
  DrawFigure(inner, DrawnColor(), ColorChange().With(Material().get()));
}

void SkeletonGraphic::OnUpdate() {
  _sinceLastPose += static_cast<float>(Runtime::Current().Time().DeltaTime);
  if (_sinceLastPose < _secondsPerPose) return;
  Advance(std::exchange(_sinceLastPose, 0.0F));
}

// The figure hangs on the pivot.
void SkeletonGraphic::FitToBounds() {
  const Rect bounds = Data() ? Data()->Bounds : Rect();
  if (_fillsRectangle || !(bounds.Width > 0 && bounds.Height > 0)) return;
  Rectangle().SetPivot({-bounds.X / bounds.Width, -bounds.Y / bounds.Height});
  Rectangle().SetSize(bounds.Size());
}

}  // namespace Platform
