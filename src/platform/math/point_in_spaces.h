#pragma once

#include <cstdint>

#include "platform/math/vector.h"

namespace Platform {

class RectTransform;
class Transform;

// Converts one point of the world to the spaces of many transforms. The results for common
// ancestors are computed only once, so nothing may move while this object is in use.
class PointInSpaces {
 public:
  explicit PointInSpaces(const Vector3& world);

  Vector2 In(const Transform& transform) const { return See(transform).Point; }
  bool IsIn(const RectTransform& rectangle) const;

  // The last result for a transform, which is stored in the transform.
  struct Seen {
    uint32_t Number = 0;
    Vector2 Point;
    Vector2 Size;  // of the transform's own rectangle
  };

 private:
  const Seen& See(const Transform& transform) const;

  Vector2 _world;
  uint32_t _number;
};

}  // namespace Platform
