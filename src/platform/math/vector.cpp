#include "platform/math/vector.h"

#include <cmath>

namespace Platform {

float Vector2::Length() const {
  return std::sqrt(X * X + Y * Y);
}

float Vector3::Length() const {
  return std::sqrt(X * X + Y * Y + Z * Z);
}

}  // namespace Platform
