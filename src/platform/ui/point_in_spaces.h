#pragma once

#include <cstdint>

#include "platform/vector.h"

namespace Platform {

class Transform;

// One point of the world as it lies in the spaces of many transforms. What they have in common is
// worked out once, so nothing may move in the meantime.
class PointInSpaces {
 public:
  explicit PointInSpaces(const Vector3& world);
  const Vector3& In(const Transform& transform) const;

 private:
  Vector3 _world;
  uint32_t _number;
};

}  // namespace Platform
