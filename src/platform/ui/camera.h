#pragma once

#include "platform/math/vector.h"
#include "platform/scene/component.h"

namespace Platform {

class RectTransform;

// Shows the world from the front, without perspective, and as much of it as a root canvas covers.
// Screen points are in pixels and viewport points from 0 to 1, both from the lower left corner.
class Camera : public Component {
 public:
  static Camera& Main();

  Vector3 WorldToScreenPoint(const Vector3& world) const;
  Vector3 WorldToViewportPoint(const Vector3& world) const;
  Vector3 ScreenToWorldPoint(const Vector3& point) const;

  // Returns the point in the rectangle's own space that is visible at a screen point.
  Vector2 ScreenPointToLocal(const RectTransform& rectangle, Vector2 screen) const;
};

}  // namespace Platform
