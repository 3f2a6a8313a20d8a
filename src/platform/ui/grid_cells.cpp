#include "platform/ui/grid_cells.h"

#include <algorithm>
#include <cmath>

namespace Platform {
namespace {

constexpr float kHair = 0.01F;

int DivideUp(int count, int by) {
  return count / by + (count % by > 0 ? 1 : 0);
}

}  // namespace

float GridShape::SpaceFor(Axis axis, int cells) const {
  const auto count = static_cast<float>(cells);
  return On(axis, CellSize) * count + On(axis, Spacing) * std::max(count - 1, 0.0F);
}

int GridShape::CellsThatFit(Axis axis, float space, int count) const {
  const float step = On(axis, CellSize) + On(axis, Spacing);
  if (step <= 0) return std::max(count, 1);
  const float fitting = std::floor((space + On(axis, Spacing) + 0.001F) / step);
  return static_cast<int>(std::clamp(fitting, 1.0F, 1e6F));
}

int GridShape::MinColumns(int count) const {
  if (Constraint == GridConstraint::Flexible) return 1;
  return PreferredColumns(count);
}

int GridShape::PreferredColumns(int count) const {
  const int fixed = std::max(ConstraintCount, 1);
  if (Constraint == GridConstraint::FixedColumnCount) return fixed;
  if (Constraint == GridConstraint::FixedRowCount) return DivideUp(count, fixed);
  return static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
}

int GridShape::RowsWithin(float width, int count) const {
  const int fixed = std::max(ConstraintCount, 1);
  if (Constraint == GridConstraint::FixedColumnCount) return DivideUp(count, fixed);
  if (Constraint == GridConstraint::FixedRowCount) return fixed;
  return DivideUp(count, CellsThatFit(Axis::Horizontal, width, count));
}

GridCells::GridCells(const GridShape& shape, int count, Vector2 room)
    : _shape(shape), _count(count) {
  if (count <= 0) return;
  const int fixed = std::max(shape.ConstraintCount, 1);
  _columns = shape.CellsThatFit(Axis::Horizontal, room.X, count);
  _rows = shape.CellsThatFit(Axis::Vertical, room.Y, count);
  if (shape.Constraint == GridConstraint::FixedColumnCount) {
    _columns = fixed;
    _rows = DivideUp(count, fixed);
  } else if (shape.Constraint == GridConstraint::FixedRowCount) {
    _rows = fixed;
    _columns = DivideUp(count, fixed);
  }
  const bool isByRow = shape.StartAxis == Axis::Horizontal;
  _perLine = isByRow ? _columns : _rows;
  const int lines = DivideUp(count, _perLine);
  _columns = isByRow ? std::min(_columns, count) : lines;
  _rows = isByRow ? lines : std::min(_rows, count);
}

Vector2 GridCells::Size() const {
  return {_shape.SpaceFor(Axis::Horizontal, _columns), _shape.SpaceFor(Axis::Vertical, _rows)};
}

bool GridCells::IsMirrored(Axis axis) const {
  const int corner = static_cast<int>(_shape.StartCorner);
  return axis == Axis::Horizontal ? corner % 2 == 1 : corner / 2 == 1;
}

Vector2 GridCells::PlaceOf(int index) const {
  const bool isByRow = _shape.StartAxis == Axis::Horizontal;
  int column = isByRow ? index % _perLine : index / _perLine;
  int row = isByRow ? index / _perLine : index % _perLine;
  if (IsMirrored(Axis::Horizontal)) column = _columns - 1 - column;
  if (IsMirrored(Axis::Vertical)) row = _rows - 1 - row;
  const Vector2 step = _shape.CellSize + _shape.Spacing;
  return {step.X * static_cast<float>(column), step.Y * static_cast<float>(row)};
}

GridCells::Range GridCells::LinesBetween(Axis axis, float from, float to) const {
  const int cells = CellsOn(axis);
  const float size = On(axis, _shape.CellSize);
  const float step = size + On(axis, _shape.Spacing);
  if (cells == 0 || to <= from) return {};
  if (step <= 0) return {0, cells};
  // Shrinks the range slightly to exclude lines that only touch its edge, even if a scrolled list
  // is a tiny distance off its exact position.
  from += kHair;
  to -= kHair;
  const float last = std::clamp(std::ceil(to / step) - 1, -1.0F, static_cast<float>(cells - 1));
  const float first =
      std::clamp(std::floor((from - size) / step) + 1, 0.0F, static_cast<float>(cells));
  Range range{static_cast<int>(first), std::max(static_cast<int>(last - first) + 1, 0)};
  if (IsMirrored(axis)) range.First = cells - range.First - range.Count;
  return range;
}

GridCells::Range GridCells::Between(Vector2 upperLeft, Vector2 lowerRight) const {
  const Range columns = LinesBetween(Axis::Horizontal, upperLeft.X, lowerRight.X);
  const Range rows = LinesBetween(Axis::Vertical, upperLeft.Y, lowerRight.Y);
  if (columns.Count == 0 || rows.Count == 0) return {};
  const bool isByRow = _shape.StartAxis == Axis::Horizontal;
  const Range& lines = isByRow ? rows : columns;
  const Range& within = isByRow ? columns : rows;
  const int first = lines.First * _perLine + within.First;
  const int last = (lines.First + lines.Count - 1) * _perLine + within.First + within.Count - 1;
  return {first, std::max(std::min(last, _count - 1) - first + 1, 0)};
}

}  // namespace Platform
