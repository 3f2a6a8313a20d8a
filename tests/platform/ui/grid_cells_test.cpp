#include "platform/ui/grid_cells.h"

#include <gtest/gtest.h>

namespace Platform {
namespace {

using enum GridConstraint;

struct Case {
  const char* Name;
  GridShape Shape;
  int Count;
  int Index;
  Vector2 Place;  // column and row
  int PreferredColumns;
};

// All cases have cells of 100 x 100 with gaps of 10, in an area of 450 x 450.
TEST(GridCellsTest, AreFilledLineByLineFromTheStartCorner) {
  const Vector2 cell{100, 100};
  const Vector2 gap{10, 10};
  const Case cases[] = {
      {"columns",
       {cell, gap, GridCorner::UpperLeft, Axis::Horizontal, FixedColumnCount, 3},
       7,
       6,
       {0, 2},
       3},
      {"from below",
       {cell, gap, GridCorner::LowerRight, Axis::Horizontal, FixedColumnCount, 3},
       7,
       0,
       {2, 2},
       3},
      {"a strip",
       {cell, gap, GridCorner::UpperLeft, Axis::Horizontal, FixedRowCount, 1},
       5,
       4,
       {4, 0},
       5},
      {"what fits", {cell, gap}, 9, 4, {0, 1}, 3},
      {"upright",
       {cell, gap, GridCorner::UpperLeft, Axis::Vertical, FixedRowCount, 2},
       5,
       3,
       {1, 1},
       3},
  };
  for (const Case& each : cases) {
    const GridCells cells(each.Shape, each.Count, {450, 450});
    EXPECT_EQ(cells.PlaceOf(each.Index), each.Place * 110) << each.Name;
    EXPECT_EQ(each.Shape.PreferredColumns(each.Count), each.PreferredColumns) << each.Name;
  }
}

TEST(GridCellsTest, FindsTheRangeOfVisibleCells) {
  const GridCells rows(
      {.CellSize = {100, 100}, .Constraint = FixedColumnCount, .ConstraintCount = 3}, 10'000,
      {300, 0});
  const auto middle = rows.Between({0, 150}, {300, 400.001F});
  EXPECT_EQ(middle.First, 3);
  EXPECT_EQ(middle.Count, 9) << "a row that only touches the edge is not visible";
  // These rows are wider than the view.
  const GridCells wide(
      {.CellSize = {100, 100}, .Constraint = FixedColumnCount, .ConstraintCount = 8}, 16, {800, 0});
  const auto corner = wide.Between({0, 0}, {200, 200});
  EXPECT_EQ(corner.First, 0);
  EXPECT_EQ(corner.Count, 10) << "the range ends with the second cell of the second row";
  EXPECT_EQ(wide.Between({0, 300}, {200, 500}).Count, 0);
}

}  // namespace
}  // namespace Platform
