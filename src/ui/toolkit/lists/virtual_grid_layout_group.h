#pragma once

#include "app/contract/extended_behaviour.h"
#include "base/event.h"
#include "platform/ui/grid_cells.h"
#include "platform/ui/layout_group.h"

namespace Brannick::Ui {

// Computes the positions of a list's entries and the space they need, as if all of them existed.
class VirtualGridLayoutGroup : public Platform::LayoutComponent, public Platform::ILayoutElement {
 public:
  using Axis = Platform::Axis;
  using Range = Platform::GridCells::Range;

  void Setup(int childrenCount);

  Platform::GridShape Shape() const;
  void SetPadding(Platform::Padding padding) { Change(_padding, padding, "_padding"); }
  void SetSpacing(Platform::Vector2 spacing) { Change(_spacing, spacing, "_spacing"); }
  void SetCellSize(Platform::Vector2 size) { Change(_cellSize, size, "_cellSize"); }
  // Aligns the cells within the grid if they don't fill it.
  void SetChildAlignment(Platform::Alignment alignment) {
    Change(_childAlignment, alignment, "_childAlignment");
  }
  bool IsCentred() const { return _childAlignment == Platform::Alignment::MiddleCenter; }
  void SetConstraint(Platform::GridConstraint constraint, int count) {
    Change(_constraint, constraint, "_constraint");
    Change(_constraintCount, std::max(count, 1), "_constraintCount");
  }
  // Updates the size of cells that are as large as the screen.
  void SetLayout();

  // Gives an element the position of an entry and the size of a cell.
  void Place(Platform::RectTransform& element, int index) const;
  // Returns the range of entries that are at least partly within `view`.
  Range FindVisible(const Platform::RectTransform& view) const;

  float MinWidth() const override { return WidthFor(Shape().MinColumns(_childrenCount)); }
  float PreferredWidth() const override {
    return WidthFor(Shape().PreferredColumns(_childrenCount));
  }
  float MinHeight() const override { return PreferredHeight(); }
  float PreferredHeight() const override;

  void OnEnabled() override;
  void Describe(Platform::Fields& fields) override;

  // Raised when the positions of the entries have changed.
  Base::Event<> ChangedEvent;

 private:
  template <class T>
  void Change(T& field, const T& value, std::string_view name) {
    if (field == value) return;
    SetProperty(field, value, name);
    ChangedEvent();
  }
  float WidthFor(int columns) const;
  Platform::Vector2 Room() const;
  Platform::GridCells Cells() const { return {Shape(), _childrenCount, Room()}; }
  // Returns the offset of the cells from the upper left corner of the rectangle.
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

  // Set at run time, not by layouts.
  int _childrenCount = 0;
};

// Places the permanent children of a grid into its cells, beginning at `_childrenOffset`.
class VirtualGridLayoutGroupRealizerHelper : public ExtendedBehaviour {
 public:
  void Setup();
  void Describe(Platform::Fields& fields) override;

 private:
  int _childrenCount = 0;
  int _childrenOffset = 0;
  Platform::Handle<VirtualGridLayoutGroup> _grid;
};

}  // namespace Brannick::Ui
