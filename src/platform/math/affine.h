#pragma once

#include "platform/math/vector.h"

namespace Platform {

// Maps points from one 2D space to another. X, Y and Origin are the axes and the origin of the
// first space, in coordinates of the second one.
struct Affine {
  Vector2 X{1, 0};
  Vector2 Y{0, 1};
  Vector2 Origin;

  constexpr bool operator==(const Affine&) const = default;
  constexpr Vector2 Turn(Vector2 way) const { return X * way.X + Y * way.Y; }
  constexpr Vector2 operator()(Vector2 point) const { return Origin + Turn(point); }
  // Applies `inner` first, then this one.
  constexpr Affine operator*(const Affine& inner) const {
    return {Turn(inner.X), Turn(inner.Y), (*this)(inner.Origin)};
  }
  // Whether upright rectangles keep horizontal and vertical sides, and nothing is mirrored from
  // left to right.
  constexpr bool IsUpright() const { return X.Y == 0 && Y.X == 0 && X.X > 0; }
};

}  // namespace Platform
