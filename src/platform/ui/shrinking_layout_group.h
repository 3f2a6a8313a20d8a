#pragma once

#include "platform/ui/layout_group.h"

namespace Platform {

// Places the children side by side, and is as large as they need. If they don't fit into the
// parent, they are placed in several lines and scaled down, but only as far as necessary.
class ShrinkingLayoutGroup final : public LayoutGroup {
 public:
  void SetSpacing(float spacing) { SetProperty(_spacing, spacing, "_spacing"); }

  void SetLayoutHorizontal() override { SizeChildren(Axis::Horizontal); }
  void SetLayoutVertical() override;
  void Describe(Fields& fields) override;

 private:
  void SizeChildren(Axis axis) const;
  Vector2 SizeOfLine(size_t first, size_t length) const;
  Vector2 SizeInLinesOf(size_t length) const;
  void PlaceInLinesOf(size_t length) const;

  float _spacing = 0;
};

}  // namespace Platform
