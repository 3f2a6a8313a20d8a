#pragma once

#include "platform/animation/curve.h"
#include "platform/animation/tween.h"
#include "platform/scene/handle.h"

namespace Platform {
class CanvasGroup;
class LayoutElement;
class RectTransform;
}  // namespace Platform

// Parts of a screen that stand elsewhere while the player edits something. Layouts mark both places
// with rectangles; what they leave out stays where it is.
namespace Brannick::Ui {

struct Movement {
  float Seconds = 0;  // 0 jumps
  Platform::Curve Curve = Platform::Curve::Linear();
};

using Rectangle = Platform::Handle<Platform::RectTransform>;

// Up or down to the height of the mark. Null when nothing moves.
Platform::Tween MoveTo(const Rectangle& part, const Rectangle& mark, const Movement& movement);
void ResizeTo(const Rectangle& part, const Rectangle& mark, const Movement& movement);
// Where a layout group gives the size.
void ResizeTo(const Platform::Handle<Platform::LayoutElement>& part, const Rectangle& mark,
              const Movement& movement);
// What isn't shown can't be touched, from the beginning on.
void FadeTo(const Platform::Handle<Platform::CanvasGroup>& part, bool isShown,
            const Movement& movement);

}  // namespace Brannick::Ui
