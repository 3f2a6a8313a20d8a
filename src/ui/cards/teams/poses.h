#pragma once

#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class LayoutElement;
class RectTransform;
}  // namespace Platform

// Moves, resizes and fades parts of a screen when the player starts or stops editing something.
// Rectangles in the layout mark where each part belongs in both cases. Parts without a mark don't
// change.
namespace Brannick::Ui {

struct Movement {
  float Seconds = 0;  // 0 for no animation
  Platform::Curve Curve = Platform::Curve::Linear();
};

using Rectangle = Platform::Handle<Platform::RectTransform>;

// Moves the part up or down to the height of the mark. Returns null if nothing is animated.
Platform::Tween MoveTo(const Rectangle& part, const Rectangle& mark, const Movement& movement);
void ResizeTo(const Rectangle& part, const Rectangle& mark, const Movement& movement);
// Resizes a part whose size is set by a layout group.
void ResizeTo(const Platform::Handle<Platform::LayoutElement>& part, const Rectangle& mark,
              const Movement& movement);
// A part that fades out can't be touched any more from the start of the animation.
void FadeTo(const Platform::Handle<Platform::CanvasGroup>& part, bool isShown,
            const Movement& movement);

}  // namespace Brannick::Ui
