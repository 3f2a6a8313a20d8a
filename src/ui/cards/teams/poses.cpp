#include "ui/cards/teams/poses.h"

#include "platform/animation/tweens.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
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

void ResizeTo(const Platform::Handle<Platform::LayoutElement>& part, const Rectangle& mark,
              const Movement& movement) {
  if (!part || !mark) return;
  const auto resize = [](Platform::LayoutElement& element, Platform::Vector2 size) {
    element.SetPreferredWidth(size.X);
    element.SetPreferredHeight(size.Y);
  };
  if (movement.Seconds <= 0) return resize(*part, mark->Size());
  const auto size = [](const Platform::LayoutElement& element) {
    return Platform::Vector2{element.PreferredWidth(), element.PreferredHeight()};
  };
  Tween::Property(*part, size, resize, mark->Size(), movement.Seconds).SetEase(movement.Curve);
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
