#include "platform/ui/grid_layout_group.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<GridLayoutGroup> registered;

}  // namespace

GridShape GridLayoutGroup::Shape() const {
  return {_cellSize, _spacing, _startCorner, _startAxis, _constraint, _constraintCount};
}

// The size of the rectangle without the padding.
Vector2 GridLayoutGroup::Room() const {
  const Vector2 padding{static_cast<float>(Padding().Along(Axis::Horizontal)),
                        static_cast<float>(Padding().Along(Axis::Vertical))};
  return Rectangle().Size() - padding;
}

void GridLayoutGroup::CalculateLayoutInputHorizontal() {
  LayoutGroup::CalculateLayoutInputHorizontal();
  const GridShape shape = Shape();
  const auto padding = static_cast<float>(Padding().Along(Axis::Horizontal));
  SetLayoutInput(Axis::Horizontal,
                 padding + shape.SpaceFor(Axis::Horizontal, shape.MinColumns(Count())),
                 padding + shape.SpaceFor(Axis::Horizontal, shape.PreferredColumns(Count())), -1);
}

void GridLayoutGroup::CalculateLayoutInputVertical() {
  const GridShape shape = Shape();
  const float height = static_cast<float>(Padding().Along(Axis::Vertical)) +
                       shape.SpaceFor(Axis::Vertical, shape.RowsWithin(Room().X, Count()));
  SetLayoutInput(Axis::Vertical, height, height, -1);
}

void GridLayoutGroup::SetLayoutHorizontal() {
  for (const Handle<RectTransform>& child : Children())
    child->PlaceFromCorner(Axis::Horizontal, 0, _cellSize.X);
}

// Sets both coordinates of the children, since both may depend on the height, which is only known
// now.
void GridLayoutGroup::SetLayoutVertical() {
  const GridCells cells(Shape(), Count(), Room());
  const Vector2 start{StartOffset(Axis::Horizontal, cells.Size().X),
                      StartOffset(Axis::Vertical, cells.Size().Y)};
  for (int i = 0; i < Count(); ++i) {
    const Vector2 place = start + cells.PlaceOf(i);
    RectTransform& child = *Children()[i];
    child.PlaceFromCorner(Axis::Horizontal, place.X, _cellSize.X);
    child.PlaceFromCorner(Axis::Vertical, place.Y, _cellSize.Y);
  }
}

void GridLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields(FIELDS(_cellSize, _spacing, _startCorner, _startAxis, _constraint, _constraintCount));
}

}  // namespace Platform
