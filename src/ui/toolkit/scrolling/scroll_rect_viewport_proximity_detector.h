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

// On an element of a scrolled list: tells its animator how near it is to the point where the
// content is tied to the view, from 1 there to 0 at some distance.
class ScrollRectViewportProximityDetector : public ExtendedBehaviour {
 public:
  Platform::RectTransform* GridItemTransform() const { return _transform.Get(); }
  void SetGridItemTransform(Platform::RectTransform* transform) { _transform = transform; }

  // Leaves the value to whoever overrides it.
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
  float _easeInDuration = 0.15F;  // from 0 to 1; the value stands still without one

  // At run time.
  float _focusState = 0;
  bool _locked = false;
};

}  // namespace Brannick::Ui
