/*
 * Hands an object's hand-set sizes to the layout through the ILayoutElement getters. The setters
 * go through SetProperty(), which skips unchanged values, refuses sizes that aren't finite, and
 * marks the layout as changed only while the component is active and enabled. A disabled component
 * still stores the new value, and OnEnabled() of the base class marks the layout later.
 */
#pragma once

#include "platform/ui/layout_group.h"

namespace Platform {

// Sets layout sizes by hand. They take precedence over the sizes from other components of the
// object. Negative values are ignored.
class LayoutElement : public LayoutComponent, public ILayoutElement, public ILayoutIgnorer {
 public:
  bool IgnoresLayout() const override { return _ignoresLayout; }
  void SetIgnoresLayout(bool ignores) { SetProperty(_ignoresLayout, ignores, "_ignoresLayout"); }

  float MinWidth() const override { return _minWidth; }
  // Any finite width is stored, so a negative one takes the setting back.
  void SetMinWidth(float width) { SetProperty(_minWidth, width, "_minWidth"); }
  float MinHeight() const override { return _minHeight; }
  float PreferredWidth() const override { return _preferredWidth; }
  void SetPreferredWidth(float width) { SetProperty(_preferredWidth, width, "_preferredWidth"); }
  float PreferredHeight() const override { return _preferredHeight; }
  void SetPreferredHeight(float height) {
    SetProperty(_preferredHeight, height, "_preferredHeight");
  }
  float FlexibleWidth() const override { return _flexibleWidth; }
  void SetFlexibleWidth(float width) { SetProperty(_flexibleWidth, width, "_flexibleWidth"); }
  float FlexibleHeight() const override { return _flexibleHeight; }
  void SetFlexibleHeight(float height) { SetProperty(_flexibleHeight, height, "_flexibleHeight"); }
  int LayoutPriority() const override { return _layoutPriority; }

  void Describe(Fields& fields) override;

 private:
  bool _ignoresLayout = false;
  // A size of -1 is negative and so counts as not set, while 0 is a real size of zero.
  float _minWidth = -1;
  float _minHeight = -1;
  float _preferredWidth = -1;
  float _preferredHeight = -1;
  float _flexibleWidth = -1;
  float _flexibleHeight = -1;
  int _layoutPriority = 1;
};

}  // namespace Platform
