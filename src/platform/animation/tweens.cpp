/*
 * Builds ready-made tweens by pairing a getter and a setter of the target with an end value. No
 * start is given, so each tween reads it when it begins, after any delay. Whole values go straight
 * to Tween::Property, while single components go through Part, which rewrites the vector around
 * them.
 */
#include "platform/animation/tweens.h"

#include "platform/scene/transform.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/rect_transform.h"

namespace Platform::Tweens {
namespace {

// Changes one component of a vector. Other code may change the vector's other components at the
// same time.
template <class Target, class Get, class Set, class Vector>
Tween Part(Target& target, Get get, Set set, float Vector::*part, float end, float seconds) {
  return Tween::Property(
      target, [=](const Target& from) { return (from.*get)().*part; },
      [=](Target& to, float value) {
        // Read afresh at each step: with ScaleX to 2 and ScaleY to 3 from (1, 1, 1), a vector kept
        // from the beginning would reset the other axis to 1.
        Vector vector = (to.*get)();
        vector.*part = value;
        (to.*set)(vector);
      },
      end, seconds);
}

}  // namespace

Tween Position(Transform& transform, const Vector3& end, float seconds) {
  return Tween::Property(transform, &Transform::Position, &Transform::SetPosition, end, seconds);
}

Tween LocalPosition(Transform& transform, const Vector3& end, float seconds) {
  return Tween::Property(transform, &Transform::LocalPosition, &Transform::SetLocalPosition, end,
                         seconds);
}

// The angle is where the tween ends, not how far it turns: from 30, a value of 90 turns by 60.
// With SetRelative, it would end at 120.
Tween Rotation(Transform& transform, float degrees, float seconds) {
  return Tween::Property(transform, &Transform::LocalRotation, &Transform::SetLocalRotation,
                         degrees, seconds);
}

Tween Scale(Transform& transform, const Vector3& end, float seconds) {
  return Tween::Property(transform, &Transform::LocalScale, &Transform::SetLocalScale, end,
                         seconds);
}

// The axes may start apart: from (1, 2, 1) to 2, X and Z grow while Y stays at 2.
Tween Scale(Transform& transform, float end, float seconds) {
  return Scale(transform, Vector3(end, end, end), seconds);
}

// Scale writes all three axes, so if both run at once, the tween created later wins on X.
Tween ScaleX(Transform& transform, float end, float seconds) {
  return Part(transform, &Transform::LocalScale, &Transform::SetLocalScale, &Vector3::X, end,
              seconds);
}

Tween ScaleY(Transform& transform, float end, float seconds) {
  return Part(transform, &Transform::LocalScale, &Transform::SetLocalScale, &Vector3::Y, end,
              seconds);
}

Tween AnchoredPosition(RectTransform& rectangle, Vector2 end, float seconds) {
  return Tween::Property(rectangle, &RectTransform::AnchoredPosition,
                         &RectTransform::SetAnchoredPosition, end, seconds);
}

Tween AnchoredX(RectTransform& rectangle, float end, float seconds) {
  return Part(rectangle, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition,
              &Vector2::X, end, seconds);
}

// Can run beside AnchoredX with another ease or duration, which bends the path.
Tween AnchoredY(RectTransform& rectangle, float end, float seconds) {
  return Part(rectangle, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition,
              &Vector2::Y, end, seconds);
}

Tween Size(RectTransform& rectangle, Vector2 end, float seconds) {
  return Tween::Property(rectangle, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, end,
                         seconds);
}

Tween Alpha(CanvasGroup& group, float end, float seconds) {
  return Tween::Property(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, end, seconds);
}

}  // namespace Platform::Tweens
