#pragma once

#include <string>

#include "app/contract/extended_behaviour.h"
#include "platform/scene/handle.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
class Animator;
}

namespace Brannick::Ui {

class ScrollRectEx;

// Tells the animator of an element in a scrolled list how near the element is to a fixed point of
// the view: 1 at this point, 0 from a distance of `_distanceThreshold` on. The point is the anchor
// of the list's content.
class ScrollRectViewportProximityDetector : public ExtendedBehaviour {
 public:
  Platform::RectTransform* GridItemTransform() const { return _transform.Get(); }
  void SetGridItemTransform(Platform::RectTransform* transform) { _transform = transform; }

  // While locked, the value only changes through `OverrideFocusState`.
  bool Locked() const { return _locked; }
  void SetLocked(bool isLocked) { _locked = isLocked; }
  void OverrideFocusState(float focusState, bool allowEaseIn);

  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  float Distance() const;

  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<Platform::RectTransform> _transform;
  float _distanceThreshold = 190;
  Platform::Handle<Platform::Animator> _animator;
  std::string _normalizedTimeParameterName = "NormalizedTime";
  bool _easeInAnimationProgress = false;
  // In seconds, for a change from 0 to 1. If this is 0, the value doesn't change.
  float _easeInDuration = 0.15F;

  // Set at run time, not by layouts.
  float _focusState = 0;
  bool _locked = false;
};

}  // namespace Brannick::Ui
