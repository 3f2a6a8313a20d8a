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

// The base class of components whose settings affect the layout. Updates the layout after changes.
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

  // Sets a field, and marks the layout as changed if the value is new. The field's name is for the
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

// Places the children that take part in the layout, and asks for the size that they need.
class LayoutGroup : public LayoutComponent, public ILayoutElement, public ILayoutGroup {
 public:
  const Platform::Padding& Padding() const { return _padding; }
  void SetPadding(const Platform::Padding& padding) { SetProperty(_padding, padding, "_padding"); }
  Alignment ChildAlignment() const { return _childAlignment; }
  void SetChildAlignment(Alignment alignment) {
    SetProperty(_childAlignment, alignment, "_childAlignment");
  }

  // Overrides must call this function first, since it finds the children.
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
  // Valid from CalculateLayoutInputHorizontal to SetLayoutVertical.
  const std::vector<Handle<RectTransform>>& Children() const { return _children; }
  void SetLayoutInput(Axis axis, float min, float preferred, float flexible);
  // Returns the position at which children start if they need `requiredSpace`, which excludes the
  // padding.
  float StartOffset(Axis axis, float requiredSpace) const;

 private:
  Platform::Padding _padding;
  Alignment _childAlignment = Alignment::UpperLeft;

  // Computed at run time, for each layout.
  std::vector<Handle<RectTransform>> _children;
  Vector2 _min;
  Vector2 _preferred;
  Vector2 _flexible;
};

}  // namespace Platform
