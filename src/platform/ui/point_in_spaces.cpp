/*
 * Converts a world point into a transform's space by way of its ancestors, and caches each result
 * in the transform under the point's number.
 */
#include "platform/ui/point_in_spaces.h"

#include "platform/transform.h"

namespace Platform {

PointInSpaces::PointInSpaces(const Vector3& world) : _world(world) {
  static uint32_t count = 0;
  _number = ++count;
}

const Vector3& PointInSpaces::In(const Transform& transform) const {
  if (transform._seenPointNumber != _number) {
    const Transform* const parent = transform.Parent();
    transform._seenPoint = transform.FromParent(parent ? In(*parent) : _world);
    transform._seenPointNumber = _number;
  }
  // The reference leads into the transform, so another point used there overwrites the value.
  return transform._seenPoint;
}

}  // namespace Platform
