#pragma once

#include <string_view>
#include <vector>

#include "platform/ui/alignment.h"
#include "platform/ui/layout.h"
#include "platform/ui/ui_component.h"

namespace Platform {

struct Padding {
  int16_t Left = 0;
  int16_t Right = 0;
  int16_t Top = 0;
  int16_t Bottom = 0;

  int Before(Axis axis) const { return axis == Axis::Horizontal ? Left : Top; }
  int Along(Axis axis) const { return axis == Axis::Horizontal ? Left + Right : Top + Bottom; }

  void Describe(Fields& fields);
  bool operator==(const Padding&) const = default;
};

// A component whose settings the layout depends on: keeps it up to date.
class LayoutComponent : public UiComponent {
 public:
  void OnEnabled() override { SetDirty(); }
  void OnDisabled() override { SetDirty(); }
  void OnParentChanged() override { SetDirty("the parent"); }
  void OnAnimationApplied() override { SetDirty(); }

 protected:
  void SetDirty(std::string_view cause = "the settings") {
    Layout::Current().MarkDirty(Rectangle(), cause);
  }

  // Takes over a new value, and marks the layout only if it is one. The field's name is for the
  // log.
  template <class T>
  void SetProperty(T& field, const T& value, std::string_view name) {
    if (field == value || !IsValid(value, name)) return;
    field = value;
    if (IsActiveAndEnabled()) SetDirty(name);
  }

 private:
  bool IsValid(Vector2 value, std::string_view name);
  bool IsValid(float value, std::string_view name) { return IsValid(Vector2{value, value}, name); }
  template <class T>
  bool IsValid(const T&, std::string_view) {
    return true;
  }
};

// Places the children that take part in the layout, and wants to be as large as they need it.
class LayoutGroup : public LayoutComponent, public ILayoutElement, public ILayoutGroup {
 public:
  const Platform::Padding& Padding() const { return _padding; }
  void SetPadding(const Platform::Padding& padding) { SetProperty(_padding, padding, "_padding"); }
  Alignment ChildAlignment() const { return _childAlignment; }
  void SetChildAlignment(Alignment alignment) {
    SetProperty(_childAlignment, alignment, "_childAlignment");
  }

  // Derived classes begin with this one, which finds the children.
  void CalculateLayoutInputHorizontal() override;
  float MinWidth() const override { return _min.X; }
  float PreferredWidth() const override { return _preferred.X; }
  float FlexibleWidth() const override { return _flexible.X; }
  float MinHeight() const override { return _min.Y; }
  float PreferredHeight() const override { return _preferred.Y; }
  float FlexibleHeight() const override { return _flexible.Y; }

  void OnDisabled() override;
  void OnChildrenChanged() override { SetDirty("the children"); }
  void Describe(Fields& fields) override;

 protected:
  // Valid from the calculation of the widths to the placing of the heights.
  const std::vector<Handle<RectTransform>>& Children() const { return _children; }
  void SetLayoutInput(Axis axis, float min, float preferred, float flexible);
  // Where children begin that need so much room, without the padding.
  float StartOffset(Axis axis, float requiredSpace) const;

 private:
  Platform::Padding _padding;
  Alignment _childAlignment = Alignment::UpperLeft;

  // Found and worked out at run time, anew for every layout.
  std::vector<Handle<RectTransform>> _children;
  Vector2 _min;
  Vector2 _preferred;
  Vector2 _flexible;
};

}  // namespace Platform
