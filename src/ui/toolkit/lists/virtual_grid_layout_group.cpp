#include "ui/toolkit/lists/virtual_grid_layout_group.h"

#include "base/format.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<VirtualGridLayoutGroup, VirtualGridLayoutGroupRealizerHelper> registered;

constexpr Platform::Vector2 kScreenWithoutCanvas{640, 1136};

}  // namespace

void VirtualGridLayoutGroup::OnEnabled() {
  LayoutComponent::OnEnabled();
  SetLayout();
}

void VirtualGridLayoutGroup::SetLayout() {
  if (!_useScreenWidthAsCellWidth && !_useScreenHeightAsCellHeight) return;
  const Platform::Canvas* const canvas = Platform::Canvas::Of(Object());
  if (!canvas) GLog::Error("Could not find root canvas.", this);
  const Platform::Vector2 screen =
      canvas ? canvas->RootCanvas().Rectangle().Size() : kScreenWithoutCanvas;
  SetCellSize({_useScreenWidthAsCellWidth ? screen.X : _cellSize.X,
               _useScreenHeightAsCellHeight ? screen.Y : _cellSize.Y});
}

void VirtualGridLayoutGroup::Setup(int childrenCount) {
  SetProperty(_childrenCount, childrenCount, "the number of entries");
}

Platform::GridShape VirtualGridLayoutGroup::Shape() const {
  return {_cellSize, _spacing, _startCorner, _startAxis, _constraint, _constraintCount};
}

Platform::Vector2 VirtualGridLayoutGroup::Room() const {
  const Platform::Vector2 padding{static_cast<float>(_padding.Along(Axis::Horizontal)),
                                  static_cast<float>(_padding.Along(Axis::Vertical))};
  return Rectangle().Size() - padding;
}

float VirtualGridLayoutGroup::WidthFor(int columns) const {
  return static_cast<float>(_padding.Along(Axis::Horizontal)) +
         Shape().SpaceFor(Axis::Horizontal, columns);
}

float VirtualGridLayoutGroup::PreferredHeight() const {
  const Platform::GridShape shape = Shape();
  return static_cast<float>(_padding.Along(Axis::Vertical)) +
         shape.SpaceFor(Axis::Vertical, shape.RowsWithin(Room().X, _childrenCount));
}

Platform::Vector2 VirtualGridLayoutGroup::Start(const Platform::GridCells& cells) const {
  const Platform::Vector2 alignment{FractionOn(Axis::Horizontal, _childAlignment),
                                    FractionOn(Axis::Vertical, _childAlignment)};
  return Platform::Vector2(_padding.Left, _padding.Top) +
         Multiply(Room() - cells.Size(), alignment);
}

void VirtualGridLayoutGroup::Place(Platform::RectTransform& element, int index) const {
  const Platform::GridCells cells = Cells();
  const Platform::Vector2 place = Start(cells) + cells.PlaceOf(index);
  element.PlaceFromCorner(Axis::Horizontal, place.X, _cellSize.X);
  element.PlaceFromCorner(Axis::Vertical, place.Y, _cellSize.Y);
}

VirtualGridLayoutGroup::Range VirtualGridLayoutGroup::FindVisible(
    const Platform::RectTransform& view) const {
  const Platform::Rect seen = view.BoundsIn(Rectangle());
  const Platform::Rect own = Rectangle().Rect();
  const Platform::GridCells cells = Cells();
  const Platform::Vector2 start = Start(cells);
  return cells.Between(Platform::Vector2(seen.X - own.X, own.Top() - seen.Top()) - start,
                       Platform::Vector2(seen.Right() - own.X, own.Top() - seen.Y) - start);
}

void VirtualGridLayoutGroup::Describe(Platform::Fields& fields) {
  LayoutComponent::Describe(fields);
  fields(FIELDS(_padding, _childAlignment, _startCorner, _startAxis, _cellSize,
                _useScreenWidthAsCellWidth, _useScreenHeightAsCellHeight, _spacing, _constraint,
                _constraintCount));
}

void VirtualGridLayoutGroupRealizerHelper::Setup() {
  _grid->Setup(_childrenCount);
  const auto& children = _grid->Object().Children();
  int cell = _childrenOffset;
  for (const auto& child : children) {
    if (cell >= _childrenCount) {
      return GLog::Info(Base::Format("Real rect transform count > virtual rect transforms count\n"
                                     "Virtuals count: {0}\nReals count: {1}",
                                     _childrenCount, children.size() + _childrenOffset),
                        this);
    }
    if (auto* const rectangle = child->Transform().AsRectangle()) _grid->Place(*rectangle, cell++);
  }
}

void VirtualGridLayoutGroupRealizerHelper::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_childrenCount, _childrenOffset));
  fields.SameObject(FIELDS(_grid));
  fields.Call("Setup", &VirtualGridLayoutGroupRealizerHelper::Setup);
}

}  // namespace Brannick::Ui
