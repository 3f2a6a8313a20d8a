#pragma once

#include "app/contract/extended_behaviour.h"
#include "base/event.h"
#include "platform/ui/grid_cells.h"
#include "platform/ui/layout_group.h"

namespace Brannick::Ui {

// Knows where the entries of a list lie, as if all of them were there, and how much room they need.
class VirtualGridLayoutGroup : public Platform::LayoutComponent, public Platform::ILayoutElement {
 public:
  using Axis = Platform::Axis;
  using Range = Platform::GridCells::Range;

  void Setup(int childrenCount);

  Platform::GridShape Shape() const;
  void SetPadding(Platform::Padding padding) { Change(_padding, padding, "_padding"); }
  void SetSpacing(Platform::Vector2 spacing) { Change(_spacing, spacing, "_spacing"); }
  void SetCellSize(Platform::Vector2 size) { Change(_cellSize, size, "_cellSize"); }
  // Where fewer cells than fit stand.
  void SetChildAlignment(Platform::Alignment alignment) {
    Change(_childAlignment, alignment, "_childAlignment");
  }
  bool IsCentred() const { return _childAlignment == Platform::Alignment::MiddleCenter; }
  void SetConstraint(Platform::GridConstraint constraint, int count) {
    Change(_constraint, constraint, "_constraint");
    Change(_constraintCount, std::max(count, 1), "_constraintCount");
  }
  // Cells that fill the screen take its size anew.
  void SetLayout();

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

  // The entries lie elsewhere now.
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

// Puts children that are there for good into such a grid, from one of its cells on.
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
