#pragma once

#include "platform/ui/grid_cells.h"
#include "platform/ui/layout_group.h"

namespace Brannick::Ui {

// Knows where the entries of a list lie, as if all of them were there, and how much room they need.
class VirtualGridLayoutGroup : public Platform::LayoutComponent, public Platform::ILayoutElement {
 public:
  using Axis = Platform::Axis;
  using Range = Platform::GridCells::Range;

  void Setup(int childrenCount);
  int ChildrenCount() const { return _childrenCount; }

  Platform::GridShape Shape() const;
  void SetSpacing(Platform::Vector2 spacing) { SetProperty(_spacing, spacing, "_spacing"); }
  void SetCellSize(Platform::Vector2 size) { SetProperty(_cellSize, size, "_cellSize"); }
  void SetConstraintCount(int count) {
    SetProperty(_constraintCount, std::max(count, 1), "_constraintCount");
  }

  // Puts an element where the entry lies.
  void Place(Platform::RectTransform& element, int index) const;
  // The entries of which a rectangle shows something, from the first to the last one.
  Range FindVisible(const Platform::RectTransform& view) const;

  float MinWidth() const override { return WidthFor(Shape().MinColumns(_childrenCount)); }
  float PreferredWidth() const override {
    return WidthFor(Shape().PreferredColumns(_childrenCount));
  }
  float MinHeight() const override { return PreferredHeight(); }
  float PreferredHeight() const override;

  void OnEnabled() override;
  void Describe(Platform::Fields& fields) override;

 private:
  float WidthFor(int columns) const;
  Platform::Vector2 Room() const;
  Platform::GridCells Cells() const { return {Shape(), _childrenCount, Room()}; }
  // Of all cells, from the upper left corner of the rectangle.
  Platform::Vector2 Start(const Platform::GridCells& cells) const;

  Platform::Padding _padding;
  Platform::Alignment _childAlignment = Platform::Alignment::UpperLeft;
  Platform::GridCorner _startCorner = Platform::GridCorner::UpperLeft;
  Axis _startAxis = Axis::Horizontal;
  Platform::Vector2 _cellSize{100, 100};
  bool _useScreenWidthAsCellWidth = false;
  bool _useScreenHeightAsCellHeight = false;
  Platform::Vector2 _spacing;
  Platform::GridConstraint _constraint = Platform::GridConstraint::Flexible;
  int _constraintCount = 2;

  // At run time.
  int _childrenCount = 0;
};

}  // namespace Brannick::Ui
