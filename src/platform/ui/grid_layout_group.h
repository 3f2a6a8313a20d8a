#pragma once

#include "platform/ui/grid_cells.h"
#include "platform/ui/layout_group.h"

namespace Platform {

// Puts the children into equal cells, line by line from one corner on.
class GridLayoutGroup : public LayoutGroup {
 public:
  Vector2 CellSize() const { return _cellSize; }
  void SetCellSize(Vector2 size) { SetProperty(_cellSize, size, "_cellSize"); }
  void SetSpacing(Vector2 spacing) { SetProperty(_spacing, spacing, "_spacing"); }
  void SetStartCorner(GridCorner corner) { SetProperty(_startCorner, corner, "_startCorner"); }
  // Whether the grid is filled row by row (horizontal) or column by column (vertical).
  void SetStartAxis(Axis axis) { SetProperty(_startAxis, axis, "_startAxis"); }
  void SetConstraint(GridConstraint constraint) {
    SetProperty(_constraint, constraint, "_constraint");
  }
  // The number of columns or rows, at least 1.
  int ConstraintCount() const { return _constraintCount; }
  void SetConstraintCount(int count) {
    SetProperty(_constraintCount, std::max(count, 1), "_constraintCount");
  }

  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  void SetLayoutHorizontal() override;
  void SetLayoutVertical() override;
  void Describe(Fields& fields) override;

 private:
  int Count() const { return static_cast<int>(Children().size()); }
  GridShape Shape() const;
  Vector2 Room() const;

  Vector2 _cellSize{100, 100};
  Vector2 _spacing;
  GridCorner _startCorner = GridCorner::UpperLeft;
  Axis _startAxis = Axis::Horizontal;
  GridConstraint _constraint = GridConstraint::Flexible;
  int _constraintCount = 2;
};

}  // namespace Platform
