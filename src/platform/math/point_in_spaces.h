#pragma once

#include <cstdint>

#include "platform/math/vector.h"

namespace Platform {

class RectTransform;
class Transform;

// One point of the world as it lies in the spaces of many transforms. What they have in common is
// worked out once, so nothing may move in the meantime.
class PointInSpaces {
 public:
  explicit PointInSpaces(const Vector3& world);

  Vector2 In(const Transform& transform) const { return See(transform).Point; }
  bool IsIn(const RectTransform& rectangle) const;

  // What each transform keeps of the last point that was looked for in its space.
  struct Seen {
    uint32_t Number = 0;
    Vector2 Point;
    Vector2 Size;  // its own
  };

 private:
  const Seen& See(const Transform& transform) const;

  Vector2 _world;
  uint32_t _number;
};

}  // namespace Platform
