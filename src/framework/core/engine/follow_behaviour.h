#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/ui_component.h"

namespace Platform {
class SizeFitter;
}

namespace Ostrel::Vantic {

// Keeps its rectangle at the screen position of another rectangle, the target.
class FollowBehaviour : public Platform::UiComponent {
 public:
  Platform::RectTransform* Target() const { return _target.Get(); }
  void SetTarget(Platform::RectTransform* target);
  bool FollowX() const { return _followX; }
  void SetFollowX(bool follows) { _followX = follows; }
  bool FollowY() const { return _followY; }
  void SetFollowY(bool follows) { _followY = follows; }
  bool FollowTopEdge() const { return _followOnTopEdge; }
  void SetFollowTopEdge(bool follows);
  bool FollowBottomEdge() const { return _followOnBottomEdge; }
  void SetFollowBottomEdge(bool follows);

  // Unlike SetTarget, doesn't move the rectangle before the next update.
  void ChangeTarget(Platform::RectTransform* target) { _target = target; }

  void OnUpdate() override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

 private:
  void UpdateFollowing();
  Platform::Vector2 TargetPosition() const;
  bool FollowSize();

  Platform::Handle<Platform::RectTransform> _target;
  bool _followX = false;
  bool _followY = false;
  bool _followAnchorMinMax = false;
  bool _followSizeDelta = false;
  bool _followPivot = false;
  Platform::Vector3 _localOffset;
  bool _useUpdate = true;
  bool _useLateUpdate = false;
  bool _setPositionOnlyOnce = false;
  bool _followOnTopEdge = false;
  bool _followOnBottomEdge = false;
  Platform::Handle<Platform::SizeFitter> _contentSizeFitter;

  // Set at run time, not by layouts.
  bool _positionIsSet = false;
};

}  // namespace Ostrel::Vantic
