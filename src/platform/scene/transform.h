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

  // Position, rotation and scale in the world, which include those of all ancestors.
  Vector3 Position() const;
  void SetPosition(const Vector3& position);
  float Rotation() const;
  void SetRotation(float degrees);
  Vector3 Scale() const;
  void SetScale(const Vector3& scale);
  // Restores the world scale that the object had before it was moved to another parent. Where the
  // old or the new parent is scaled to 0, the local scale stays as it is.
  void KeepScale(const Vector3& scale);

  // Convert points between this object's space and the world.
  Vector3 ToWorld(const Vector3& local) const;
  Vector3 ToLocal(const Vector3& world) const;
  // Converts a point from this object's space to another one's. Common ancestors are ignored, so
  // this works even while one of them is scaled to 0.
  Vector3 ToSpace(const Platform::Transform& space, const Vector3& local) const;

  // Null for a root.
  Transform* Parent() const;
  // Returns this transform as a RectTransform, or null if it isn't one.
  RectTransform* AsRectangle() const { return _rectangle; }

  void Describe(Fields& fields) override;
  // Copies the values of the object's old transform, which this one replaces.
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
