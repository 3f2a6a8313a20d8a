#pragma once

#include "platform/math/vector.h"
#include "platform/scene/component.h"

namespace Platform {

class RectTransform;

// Looks at the world from the front, without perspective, and sees as much of it as a root canvas
// spans. Points of the screen are in pixels, those of the viewport go from 0 to 1, both from the
// lower left corner.
class Camera : public Component {
 public:
  static Camera& Main();

  Vector3 WorldToScreenPoint(const Vector3& world) const;
  Vector3 WorldToViewportPoint(const Vector3& world) const;
  Vector3 ScreenToWorldPoint(const Vector3& point) const;

  // The point in the rectangle's own space that is seen there.
  Vector2 ScreenPointToLocal(const RectTransform& rectangle, Vector2 screen) const;
};

}  // namespace Platform
