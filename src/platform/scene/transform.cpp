#include "platform/scene/transform.h"

#include <cmath>
#include <numbers>

#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

const Registered<Transform> registered;

Vector3 Rotate(const Vector3& point, float degrees) {
  if (degrees == 0) return point;
  const float angle = degrees * (std::numbers::pi_v<float> / 180);
  const float cosine = std::cos(angle);
  const float sine = std::sin(angle);
  return {point.X * cosine - point.Y * sine, point.X * sine + point.Y * cosine, point.Z};
}

Vector3 Multiply(const Vector3& a, const Vector3& b) {
  return {a.X * b.X, a.Y * b.Y, a.Z * b.Z};
}

// Returns 0 for a divisor of 0, since a scale of 0 can't be undone.
float Divide(float value, float divisor) {
  return divisor == 0 ? 0 : value / divisor;
}

Vector3 Divide(const Vector3& a, const Vector3& b) {
  return {Divide(a.X, b.X), Divide(a.Y, b.Y), Divide(a.Z, b.Z)};
}

}  // namespace

Transform* Transform::Parent() const {
  const GameObject* const parent = Object().Parent();
  return parent ? &parent->Transform() : nullptr;
}

Vector3 Transform::ToParent(const Vector3& local) const {
  return LocalPosition() + Rotate(Multiply(local, _localScale), _localRotation);
}

Vector3 Transform::FromParent(const Vector3& outer) const {
  return TurnBack(outer - LocalPosition());
}

Vector3 Transform::TurnBack(const Vector3& fromPosition) const {
  return Divide(Rotate(fromPosition, -_localRotation), _localScale);
}

Vector3 Transform::ToWorld(const Vector3& local) const {
  Vector3 point = local;
  for (const Platform::Transform* each = this; each; each = each->Parent())
    point = each->ToParent(point);
  return point;
}

Vector3 Transform::ToLocal(const Vector3& world) const {
  return FromAncestor(world, nullptr);
}

// Converts a point from the ancestor's space to this transform's own space. If the ancestor is
// null, the point is in the world.
Vector3 Transform::FromAncestor(const Vector3& outer, const Platform::Transform* ancestor) const {
  if (this == ancestor) return outer;
  const Platform::Transform* const parent = Parent();
  return FromParent(parent ? parent->FromAncestor(outer, ancestor) : outer);
}

Vector3 Transform::ToSpace(const Platform::Transform& space, const Vector3& local) const {
  const Platform::Transform* common = &space;
  while (common && !Object().IsBelow(common->Object()))
    common = common->Parent();
  Vector3 point = local;
  for (const Platform::Transform* each = this; each != common; each = each->Parent())
    point = each->ToParent(point);
  return space.FromAncestor(point, common);
}

Vector3 Transform::Position() const {
  return ToWorld({});
}

void Transform::SetPosition(const Vector3& position) {
  const Platform::Transform* const parent = Parent();
  SetLocalPosition(parent ? parent->ToLocal(position) : position);
}

float Transform::Rotation() const {
  float rotation = 0;
  for (const Platform::Transform* each = this; each; each = each->Parent())
    rotation += each->_localRotation;
  return rotation;
}

void Transform::SetRotation(float degrees) {
  const Platform::Transform* const parent = Parent();
  SetLocalRotation(parent ? degrees - parent->Rotation() : degrees);
}

Vector3 Transform::Scale() const {
  Vector3 scale{1, 1, 1};
  for (const Platform::Transform* each = this; each; each = each->Parent())
    scale = Multiply(scale, each->_localScale);
  return scale;
}

void Transform::SetScale(const Vector3& scale) {
  const Platform::Transform* const parent = Parent();
  SetLocalScale(parent ? Divide(scale, parent->Scale()) : scale);
}

void Transform::KeepScale(const Vector3& scale) {
  const Vector3 own = _localScale;
  SetScale(scale);
  const Vector3 now = _localScale;
  SetLocalScale(
      {now.X == 0 ? own.X : now.X, now.Y == 0 ? own.Y : now.Y, now.Z == 0 ? own.Z : now.Z});
}

void Transform::TakeOver(const Platform::Transform& old) {
  _localPosition = old.LocalPosition();
  _localRotation = old._localRotation;
  _localScale = old._localScale;
}

void Transform::Describe(Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_localPosition, _localRotation, _localScale));
  fields.Animated("localPosition", _localPosition);
  fields.Animated("localRotation", _localRotation);
  fields.Animated("localScale", _localScale);
}

}  // namespace Platform
