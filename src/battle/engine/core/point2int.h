/*
 * Provides the grid coordinate as a small value type with addition, equality, distance and text
 * form. The std::hash specialisation at the end passes GetHashCode on, so that points can be keys
 * in unordered containers.
 */
#pragma once

#include <cmath>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

namespace Brannick::Core::Battle {

// A position on the grid: column X and row Y. Row 0 is at the top.
struct Point2Int {
  std::int32_t X = 0;
  std::int32_t Y = 0;

  friend constexpr bool operator==(Point2Int, Point2Int) = default;
  friend constexpr Point2Int operator+(Point2Int a, Point2Int b) { return {a.X + b.X, a.Y + b.Y}; }

  // (3, 2) gives 3 ^ 8 = 11. Different points can collide: (4, 0) and (0, 1) both give 4.
  constexpr std::int32_t GetHashCode() const {
    return X ^ static_cast<std::int32_t>(static_cast<std::uint32_t>(Y) << 2);
  }
  std::string ToString() const { return "(" + std::to_string(X) + ";" + std::to_string(Y) + ")"; }
  static float Distance(Point2Int a, Point2Int b) {
    // Converting before subtracting avoids integer overflow for distant points.
    const double x = static_cast<double>(a.X) - b.X;
    const double y = static_cast<double>(a.Y) - b.Y;
    return static_cast<float>(std::sqrt(x * x + y * y));
  }
};

}  // namespace Brannick::Core::Battle

template <>
struct std::hash<Brannick::Core::Battle::Point2Int> {
  std::size_t operator()(Brannick::Core::Battle::Point2Int point) const {
    return static_cast<std::size_t>(point.GetHashCode());
  }
};
