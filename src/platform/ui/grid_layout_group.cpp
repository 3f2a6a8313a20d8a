#include "platform/ui/grid_layout_group.h"

#include <algorithm>
#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<GridLayoutGroup> registered;

int DivideUp(int count, int by) {
  return count / by + (count % by > 0 ? 1 : 0);
}

}  // namespace

float GridLayoutGroup::SpaceFor(Axis axis, int cells) const {
  const float count = static_cast<float>(cells);
  return On(axis, _cellSize) * count + On(axis, _spacing) * std::max(count - 1, 0.0F);
}

int GridLayoutGroup::CellsThatFit(Axis axis) const {
  const float step = On(axis, _cellSize) + On(axis, _spacing);
  if (step <= 0) return std::max(Count(), 1);
  const float inner = On(axis, Rectangle().Size()) - static_cast<float>(Padding().Along(axis));
  const float fitting = std::floor((inner + On(axis, _spacing) + 0.001F) / step);
  return static_cast<int>(std::clamp(fitting, 1.0F, 1e6F));
}

void GridLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  int min = 1;
  int preferred = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(Count()))));
  if (_constraint == GridConstraint::FixedColumnCount) min = preferred = FixedCount();
  if (_constraint == GridConstraint::FixedRowCount) {
    min = preferred = DivideUp(Count(), FixedCount());
  }
  const float padding = static_cast<float>(Padding().Along(Axis::Horizontal));
  SetLayoutInput(Axis::Horizontal, padding + SpaceFor(Axis::Horizontal, min),
                 padding + SpaceFor(Axis::Horizontal, preferred), -1);
}

void GridLayoutGroup::CalculateLayoutInputVertical() {
  int rows = FixedCount();
  if (_constraint == GridConstraint::FixedColumnCount) rows = DivideUp(Count(), FixedCount());
  if (_constraint == GridConstraint::Flexible) {
    rows = DivideUp(Count(), CellsThatFit(Axis::Horizontal));
  }
  const float height =
      static_cast<float>(Padding().Along(Axis::Vertical)) + SpaceFor(Axis::Vertical, rows);
  SetLayoutInput(Axis::Vertical, height, height, -1);
}

void GridLayoutGroup::SetLayoutHorizontal() {
  for (const Handle<RectTransform>& child : Children())
    child->PlaceFromCorner(Axis::Horizontal, 0, _cellSize.X);
}

// Both places are only known once the height is.
void GridLayoutGroup::SetLayoutVertical() {
  const int count = Count();
  if (count == 0) return;
  int columns = CellsThatFit(Axis::Horizontal);
  int rows = CellsThatFit(Axis::Vertical);
  if (_constraint == GridConstraint::FixedColumnCount) {
    columns = FixedCount();
    rows = DivideUp(count, columns);
  } else if (_constraint == GridConstraint::FixedRowCount) {
    rows = FixedCount();
    columns = DivideUp(count, rows);
  }

  const bool isByRow = _startAxis == Axis::Horizontal;
  const int perLine = isByRow ? columns : rows;
  const int lines = DivideUp(count, perLine);
  columns = isByRow ? std::min(columns, count) : lines;
  rows = isByRow ? lines : std::min(rows, count);

  const Vector2 start{StartOffset(Axis::Horizontal, SpaceFor(Axis::Horizontal, columns)),
                      StartOffset(Axis::Vertical, SpaceFor(Axis::Vertical, rows))};
  const Vector2 step = _cellSize + _spacing;
  const int corner = static_cast<int>(_startCorner);
  for (int i = 0; i < count; ++i) {
    int column = isByRow ? i % perLine : i / perLine;
    int row = isByRow ? i / perLine : i % perLine;
    if (corner % 2 == 1) column = columns - 1 - column;
    if (corner / 2 == 1) row = rows - 1 - row;
    RectTransform& child = *Children()[i];
    child.PlaceFromCorner(Axis::Horizontal, start.X + step.X * static_cast<float>(column),
                          _cellSize.X);
    child.PlaceFromCorner(Axis::Vertical, start.Y + step.Y * static_cast<float>(row), _cellSize.Y);
  }
}

void GridLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields(FIELDS(_cellSize, _spacing, _startCorner, _startAxis, _constraint, _constraintCount));
}

}  // namespace Platform
