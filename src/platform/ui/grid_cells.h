#pragma once

#include <array>
#include <cstdint>

#include "base/enum_names.h"
#include "platform/math/vector.h"
#include "platform/ui/axis.h"

namespace Platform {

enum class GridCorner : uint8_t { UpperLeft, UpperRight, LowerLeft, LowerRight };
constexpr auto EnumNames(GridCorner) {
  using enum GridCorner;
  return std::to_array<Base::EnumEntry>({{UpperLeft, "UpperLeft"},
                                         {UpperRight, "UpperRight"},
                                         {LowerLeft, "LowerLeft"},
                                         {LowerRight, "LowerRight"}});
}

enum class GridConstraint : uint8_t { Flexible, FixedColumnCount, FixedRowCount };
constexpr auto EnumNames(GridConstraint) {
  using enum GridConstraint;
  return std::to_array<Base::EnumEntry>({{Flexible, "Flexible"},
                                         {FixedColumnCount, "FixedColumnCount"},
                                         {FixedRowCount, "FixedRowCount"}});
}

// A grid of equal cells that is filled line by line, starting in one corner.
struct GridShape {
  Vector2 CellSize{100, 100};
  Vector2 Spacing;
  GridCorner StartCorner = GridCorner::UpperLeft;
  Axis StartAxis = Axis::Horizontal;  // horizontal: row by row; vertical: column by column
  GridConstraint Constraint = GridConstraint::Flexible;
  int ConstraintCount = 2;

  float SpaceFor(Axis axis, int cells) const;
  int CellsThatFit(Axis axis, float space, int count) const;
  // The minimum and the preferred number of columns for `count` cells.
  int MinColumns(int count) const;
  int PreferredColumns(int count) const;
  int RowsWithin(float width, int count) const;
};

// The positions of `count` cells in an area of the size `room`, measured from its upper left corner
// to the right and downwards.
class GridCells {
 public:
  GridCells(const GridShape& shape, int count, Vector2 room);

  Vector2 Size() const;
  Vector2 PlaceOf(int index) const;

  struct Range {
    int First = 0;
    int Count = 0;
  };
  // Returns the range from the first to the last cell that is at least partly inside the rectangle
  // with these two corners.
  Range Between(Vector2 upperLeft, Vector2 lowerRight) const;

 private:
  // Returns the columns or rows that are at least partly between `from` and `to`, counted from the
  // start corner.
  Range LinesBetween(Axis axis, float from, float to) const;
  int CellsOn(Axis axis) const { return axis == Axis::Horizontal ? _columns : _rows; }
  bool IsMirrored(Axis axis) const;

  const GridShape _shape;
  const int _count;
  int _columns = 0;
  int _rows = 0;
  int _perLine = 1;
};

}  // namespace Platform
