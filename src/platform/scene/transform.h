#pragma once

#include "platform/math/point_in_spaces.h"
#include "platform/math/vector.h"
#include "platform/scene/component.h"

namespace Platform {

class RectTransform;

// Where an object is, relative to its parent: position, rotation about the view axis in degrees
// (counterclockwise) and scale. Every object has exactly one.
class Transform : public Component {
 public:
  virtual Vector3 LocalPosition() const { return _localPosition; }
  virtual void SetLocalPosition(const Vector3& position) { _localPosition = position; }
  float LocalRotation() const { return _localRotation; }
  virtual void SetLocalRotation(float degrees) { _localRotation = degrees; }
  const Vector3& LocalScale() const { return _localScale; }
  virtual void SetLocalScale(const Vector3& scale) { _localScale = scale; }

  // In the world, with all that the ancestors add.
  Vector3 Position() const;
  void SetPosition(const Vector3& position);
  float Rotation() const;
  void SetRotation(float degrees);
  Vector3 Scale() const;
  void SetScale(const Vector3& scale);
  // After a move, with the scale from before it. What a parent scales to nothing, here or there,
  // keeps the scale of its own.
  void KeepScale(const Vector3& scale);

  // Between points of this object's own space and of the world.
  Vector3 ToWorld(const Vector3& local) const;
  Vector3 ToLocal(const Vector3& world) const;
  // From this one's space to another one's. What both are in plays no part, so that relatives see
  // each other even while an ancestor is scaled to nothing.
  Vector3 ToSpace(const Platform::Transform& space, const Vector3& local) const;

  // Null for a root.
  Transform* Parent() const;
  // The same when it is a rectangle, null when it only has a place.
  RectTransform* AsRectangle() const { return _rectangle; }

  void Describe(Fields& fields) override;
  // For a transform of another class that takes the old one's place on an object.
  virtual void TakeOver(const Platform::Transform& old);

 protected:
  RectTransform* _rectangle = nullptr;

 private:
  friend class PointInSpaces;

  Vector3 ToParent(const Vector3& local) const;
  Vector3 FromParent(const Vector3& outer) const;
  Vector3 FromAncestor(const Vector3& outer, const Platform::Transform* ancestor) const;
  Vector3 TurnBack(const Vector3& fromPosition) const;

  Vector3 _localPosition;
  Vector3 _localScale{1, 1, 1};
  float _localRotation = 0;

  mutable PointInSpaces::Seen _seen;
};

}  // namespace Platform
