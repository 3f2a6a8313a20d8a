/*
 * Moves a rectangle to its target and can also copy the target's anchors, size and pivot. The
 * frame callbacks, SetTarget and the edge setters all lead to UpdateFollowing, which gets the goal
 * from TargetPosition and leaves the size to FollowSize. If the position is to be set only once,
 * the first update that has a target and something to follow ends the work, and later calls change
 * nothing.
 */
#include "framework/core/engine/follow_behaviour.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/camera.h"
#include "platform/ui/fitters.h"
#include "platform/ui/rect_transform.h"

namespace Ostrel::Vantic {
namespace {

using Platform::RectTransform;
using Platform::Vector2;

const Platform::Registered<FollowBehaviour> registered;

}  // namespace

void FollowBehaviour::Describe(Platform::Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_followX, _followY, _followAnchorMinMax, _followSizeDelta, _followPivot,
                _localOffset, _useUpdate, _useLateUpdate, _setPositionOnlyOnce, _followOnTopEdge,
                _followOnBottomEdge));
  fields.Optional(FIELDS(_target, _contentSizeFitter));
}

void FollowBehaviour::SetTarget(RectTransform* target) {
  _target = target;
  UpdateFollowing();
}

void FollowBehaviour::SetFollowTopEdge(bool follows) {
  _followOnTopEdge = follows;
  UpdateFollowing();
}

void FollowBehaviour::SetFollowBottomEdge(bool follows) {
  _followOnBottomEdge = follows;
  UpdateFollowing();
}

void FollowBehaviour::OnUpdate() {
  // Setting the position only once overrides the switches for both callbacks, so the attempt is
  // repeated until a target is there.
  if (_useUpdate || _setPositionOnlyOnce) UpdateFollowing();
}

void FollowBehaviour::OnLateUpdate() {
  if (_useLateUpdate || _setPositionOnlyOnce) UpdateFollowing();
}

void FollowBehaviour::UpdateFollowing() {
  if (_setPositionOnlyOnce && _positionIsSet) return;
  // Anchors and pivot don't count here: they are copied only if an axis or the size is followed as
  // well.
  if (!_target || !(_followX || _followY || _followSizeDelta)) return;
  RectTransform& own = Rectangle();
  // Supplies the value for an axis that isn't followed, and shows later whether the rectangle has
  // moved.
  const Vector2 old = own.AnchoredPosition();
  const Vector2 goal = TargetPosition();
  own.SetAnchoredPosition({_followX ? goal.X : old.X, _followY ? goal.Y : old.Y});
  if (_followAnchorMinMax) own.SetAnchors(_target->AnchorMin(), _target->AnchorMax());
  // FollowSize must come first, because it also sets the size. After the comparison, it would be
  // skipped whenever the position had changed.
  const bool hasChanged = FollowSize() || own.AnchoredPosition() != old;
  // Set after `hasChanged` is known, so a new pivot alone doesn't cause a new layout.
  if (_followPivot) own.SetPivot(_target->Pivot());
  if (hasChanged && _contentSizeFitter && _contentSizeFitter->IsEnabled()) {
    // Disabling the fitter and enabling it again forces a new layout.
    _contentSizeFitter->SetEnabled(false);
    _contentSizeFitter->SetEnabled(true);
  }
  _positionIsSet = true;
}

// Returns the position to move to, in the coordinates of this rectangle's parent.
Vector2 FollowBehaviour::TargetPosition() const {
  const Platform::Camera& camera = Platform::Camera::Main();
  const Platform::Transform* const parent = Transform().Parent();
  // Going through screen coordinates drops the depth, so only the place where the target appears
  // on the screen matters.
  const Vector2 screen = camera.WorldToScreenPoint(_target->Position()).Flat();
  const Platform::Vector3 world = camera.ScreenToWorldPoint(screen);
  // Without a parent, world coordinates are used directly.
  Vector2 position = (parent ? parent->ToLocal(world) : world).Flat();
  // The pivot is a fraction of the height, measured from the bottom. With a height of 100 and a
  // pivot of 0.25, the top edge is 75 above it.
  const float toTopEdge = _target->Height() * (1 - _target->Pivot().Y);
  if (_followOnTopEdge) position.Y += toTopEdge;
  if (_followOnBottomEdge) position.Y -= toTopEdge;
  return position + _localOffset.Flat();
}

bool FollowBehaviour::FollowSize() {
  // Returns true only for a real change, so that an unchanged size doesn't force a new layout in
  // every frame.
  if (!_followSizeDelta || Rectangle().SizeDelta() == _target->SizeDelta()) return false;
  Rectangle().SetSizeDelta(_target->SizeDelta());
  return true;
}

}  // namespace Ostrel::Vantic
