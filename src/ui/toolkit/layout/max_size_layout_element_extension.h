/*
 * Declares a layout component that stands in for another element and limits its preferred size,
 * with one subclass for layout groups and one for labels. The base class does the work and reaches
 * the element only through the virtual `Element`. Preferred sizes are stored by the matching
 * calculation, which must therefore run before they are read; the other values are asked from the
 * element at each call.
 */
#pragma once

#include "platform/scene/handle.h"
#include "platform/ui/layout_group.h"

namespace Platform {
class Label;
}

namespace Brannick::Ui {

class MultiSwitch;
class ScrollRectEx;

// Limits the preferred size of a layout element. If the element is larger, it scrolls.
class MaxSizeLayoutElementExtension : public Platform::LayoutComponent,
                                      public Platform::ILayoutElement {
 public:
  void CalculateLayoutInputHorizontal() override;
  void CalculateLayoutInputVertical() override;
  float MinWidth() const override;
  float PreferredWidth() const override { return _preferredWidth; }
  float FlexibleWidth() const override;
  float MinHeight() const override;
  float PreferredHeight() const override { return _preferredHeight; }
  float FlexibleHeight() const override;
  int LayoutPriority() const override;

  // Lasts only until the next calculation of the same axis, in which `Cap` sets scrolling again by
  // the size of the element.
  void ActivateScroll(Platform::Axis axis) const { SetScrolling(axis, true); }
  void DeactivateScroll(Platform::Axis axis) const { SetScrolling(axis, false); }

  void Describe(Platform::Fields& fields) override;

 protected:
  // Returns the element whose size is limited, or null.
  virtual Platform::ILayoutElement* Element() const = 0;

 private:
  float Cap(Platform::Axis axis, float preferred, bool hasMax, float max) const;
  void SetScrolling(Platform::Axis axis, bool scrolls) const;

  Platform::Handle<ScrollRectEx> _scroll;
  Platform::Handle<MultiSwitch> _scrollEnabledSwitch;
  // A maximum counts only while its flag is set, so 0 with the flag is a real limit and not the
  // lack of one.
  bool _hasMaxWidth = false;
  float _maxWidth = 0;
  bool _hasMaxHeight = false;
  float _maxHeight = 0;

  // Set at run time, not by layouts.
  float _preferredWidth = 0;
  float _preferredHeight = 0;
};

class MaxSizeLayoutGroupExtension : public MaxSizeLayoutElementExtension {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::ILayoutElement* Element() const override { return _element.Get(); }

 private:
  Platform::Handle<Platform::LayoutGroup> _element;
};

class MaxSizeTextExtension : public MaxSizeLayoutElementExtension {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  Platform::ILayoutElement* Element() const override;

 private:
  Platform::Handle<Platform::Label> _element;
};

}  // namespace Brannick::Ui
