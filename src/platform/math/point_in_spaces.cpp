#include "platform/math/point_in_spaces.h"

#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"

namespace Platform {
namespace {

constexpr Vector3 kNormalScale{1, 1, 1};

}  // namespace

PointInSpaces::PointInSpaces(const Vector3& world) : _world(world.Flat()) {
  static uint32_t count = 0;
  _number = ++count;
}

const PointInSpaces::Seen& PointInSpaces::See(const Transform& transform) const {
  Seen& seen = transform._seen;
  if (seen.Number == _number) return seen;
  const GameObject* const object = transform.Object().Parent();
  const Transform* const parent = object ? &object->Transform() : nullptr;
  const Seen& outer = parent ? See(*parent) : Seen{0, _world, {}};
  Vector2 position = transform._localPosition.Flat();
  seen.Size = {};
  if (const RectTransform* const rectangle = transform._rectangle) {
    const RectTransform* const frame = parent ? parent->_rectangle : nullptr;
    position = rectangle->_anchoredPosition;
    position +=
        frame ? rectangle->AnchorPointWithin(outer.Size, frame->_pivot) : rectangle->AnchorPoint();
    seen.Size = frame ? rectangle->SizeWithin(outer.Size) : rectangle->Size();
  }
  seen.Point = outer.Point - position;
  if (transform._localRotation != 0 || transform._localScale != kNormalScale) {
    seen.Point = transform.TurnBack(seen.Point).Flat();
    // An object that is scaled to 0 contains no point, and neither do its descendants.
    const Vector3& scale = transform._localScale;
    if (scale.X == 0 || scale.Y == 0) seen.Point = {INFINITY, INFINITY};
  }
  seen.Number = _number;
  return seen;
}

bool PointInSpaces::IsIn(const RectTransform& rectangle) const {
  const Seen& seen = See(rectangle);
  const Vector2 corner = -Multiply(seen.Size, rectangle._pivot);
  return Rect{corner.X, corner.Y, seen.Size.X, seen.Size.Y}.Contains(seen.Point);
}

}  // namespace Platform
