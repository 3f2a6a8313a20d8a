#include "ui/cards/teams/poses.h"

#include "platform/animation/tweens.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace Brannick::Ui {

using Platform::CanvasGroup;
using Platform::RectTransform;
using Platform::Tween;

Tween MoveTo(const Rectangle& part, const Rectangle& mark, const Movement& movement) {
  if (!part || !mark) return {};
  const Platform::Vector2 place{part->AnchoredPosition().X, mark->AnchoredPosition().Y};
  if (movement.Seconds <= 0) {
    part->SetAnchoredPosition(place);
    return {};
  }
  return Tween::Property(*part, &RectTransform::AnchoredPosition,
                         &RectTransform::SetAnchoredPosition, place, movement.Seconds)
      .SetEase(movement.Curve);
}

void ResizeTo(const Rectangle& part, const Rectangle& mark, const Movement& movement) {
  if (!part || !mark) return;
  if (movement.Seconds <= 0) return part->SetSizeDelta(mark->SizeDelta());
  Tween::Property(*part, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, mark->SizeDelta(),
                  movement.Seconds)
      .SetEase(movement.Curve);
}

void FadeTo(const Platform::Handle<CanvasGroup>& part, bool isShown, const Movement& movement) {
  if (!part) return;
  part->SetInteractable(isShown);
  part->SetBlocksRayCasts(isShown);
  const float alpha = isShown ? 1 : 0;
  if (movement.Seconds <= 0) return part->SetAlpha(alpha);
  Tween::Property(*part, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, alpha, movement.Seconds)
      .SetEase(movement.Curve);
}

}  // namespace Brannick::Ui
