/*
 * Turns the distance between a list element and the anchor of the list's content into a focus
 * value and writes it to an animator. Each late update computes the value from `Distance` and
 * hands it to `OverrideFocusState`, which may limit the change and keeps the result in
 * `_focusState`. Other code can call `OverrideFocusState` too, but unless the detector is locked,
 * the next late update works towards the distance again.
 */
#include "ui/toolkit/scrolling/scroll_rect_viewport_proximity_detector.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ScrollRectViewportProximityDetector> registered;

}  // namespace

// If the list scrolls along one axis only, returns the distance along that axis.
float ScrollRectViewportProximityDetector::Distance() const {
  const Platform::RectTransform& content = *_scroll->Content();
  const Platform::Vector2 anchor = (_transform->AnchorMin() + _transform->AnchorMax()) / 2;
  // The anchor's offset from the content's pivot, plus both positions. With width 1000, pivot 0,
  // anchor 0.5, the element at 0 and the content at -400, X is 500 - 400 = 100.
  Platform::Vector2 way = Multiply(anchor - content.Pivot(), content.Size()) +
                          _transform->AnchoredPosition() + content.AnchoredPosition();
  if (_scroll->ScrollsHorizontally() != _scroll->ScrollsVertically()) {
    (_scroll->ScrollsHorizontally() ? way.Y : way.X) = 0;
  }
  return way.Length();
}

void ScrollRectViewportProximityDetector::OnLateUpdate() {
  if (_locked || !_transform || !_scroll || !_scroll->Content()) return;
  const float distance = Distance();
  // With a threshold of 190, a distance of 95 gives 0.5. A threshold of 0 doesn't reach the
  // division, as no length is less than 0.
  const float state = distance < _distanceThreshold ? 1 - distance / _distanceThreshold : 0;
  // The second condition lets the value go back down to 0. From then on, a distant element no
  // longer writes to the animator.
  if (state > 0 || _focusState > 0) OverrideFocusState(state, true);
}

void ScrollRectViewportProximityDetector::OverrideFocusState(float focusState, bool allowEaseIn) {
  if (_easeInAnimationProgress && allowEaseIn) {
    const float passed = static_cast<float>(Platform::Runtime::Current().Time().DeltaTime);
    const float step = _easeInDuration > 0 ? passed / _easeInDuration : 0;
    // Limits falling values as well as rising ones: a frame of 0.03 s with a duration of 0.15 s
    // allows a step of 0.2, so 0.5 can become 0.7 at most.
    focusState = std::clamp(focusState, _focusState - step, _focusState + step);
  }
  _focusState = focusState;
  if (_animator) _animator->SetFloat(_normalizedTimeParameterName, focusState);
}

void ScrollRectViewportProximityDetector::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Above(FIELDS(_scroll));
  fields.SameObject(FIELDS(_transform, _animator));
  fields(FIELDS(_distanceThreshold, _normalizedTimeParameterName, _easeInAnimationProgress,
                _easeInDuration));
}

}  // namespace Brannick::Ui
