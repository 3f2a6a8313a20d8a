/*
 * Passes the layout values of one element on to the layout system, with the preferred width and
 * height cut to a maximum. Each calculation lets the element calculate first, then stores the
 * capped size for the getters and sets scrolling for that axis. The other values come from the
 * element unchanged, or are 0 without one.
 */
#include "ui/toolkit/layout/max_size_layout_element_extension.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MaxSizeLayoutGroupExtension, MaxSizeTextExtension> registered;

}  // namespace

using Platform::Axis;

void MaxSizeLayoutElementExtension::CalculateLayoutInputHorizontal() {
  Platform::ILayoutElement* const element = Element();
  // Reset before the check, so that the width of an earlier pass doesn't remain when there is no
  // element any more.
  _preferredWidth = 0;
  if (!element) return;
  element->CalculateLayoutInputHorizontal();
  _preferredWidth = Cap(Axis::Horizontal, element->PreferredWidth(), _hasMaxWidth, _maxWidth);
}

void MaxSizeLayoutElementExtension::CalculateLayoutInputVertical() {
  Platform::ILayoutElement* const element = Element();
  _preferredHeight = 0;
  if (!element) return;
  element->CalculateLayoutInputVertical();
  _preferredHeight = Cap(Axis::Vertical, element->PreferredHeight(), _hasMaxHeight, _maxHeight);
}

float MaxSizeLayoutElementExtension::Cap(Axis axis, float preferred, bool hasMax, float max) const {
  // A size equal to the maximum still fits. With a maximum of 300, a preferred 450 gives 300 and
  // turns scrolling on, while 120 stays 120 and turns it off.
  const bool isTooLarge = hasMax && preferred > max;
  SetScrolling(axis, isTooLarge);
  return isTooLarge ? max : preferred;
}

void MaxSizeLayoutElementExtension::SetScrolling(Axis axis, bool scrolls) const {
  if (!_scroll) return;
  axis == Axis::Horizontal ? _scroll->SetScrollsHorizontally(scrolls)
                           : _scroll->SetScrollsVertically(scrolls);
  // Both axes share one scroll component, so it stays enabled while either of them scrolls.
  // Otherwise a width that fits would stop the scrolling of a height that doesn't.
  const bool isOn = _scroll->ScrollsHorizontally() || _scroll->ScrollsVertically();
  _scroll->SetEnabled(isOn);
  if (_scrollEnabledSwitch) _scrollEnabledSwitch->SetState(isOn);
}

float MaxSizeLayoutElementExtension::MinWidth() const {
  const auto* const element = Element();
  return element ? element->MinWidth() : 0;
}
float MaxSizeLayoutElementExtension::FlexibleWidth() const {
  const auto* const element = Element();
  return element ? element->FlexibleWidth() : 0;
}
float MaxSizeLayoutElementExtension::MinHeight() const {
  const auto* const element = Element();
  return element ? element->MinHeight() : 0;
}
float MaxSizeLayoutElementExtension::FlexibleHeight() const {
  const auto* const element = Element();
  return element ? element->FlexibleHeight() : 0;
}
int MaxSizeLayoutElementExtension::LayoutPriority() const {
  const auto* const element = Element();
  return element ? element->LayoutPriority() : 0;
}

void MaxSizeLayoutElementExtension::Describe(Platform::Fields& fields) {
  LayoutComponent::Describe(fields);
  // Without `_scroll` the size is still capped, but `SetScrolling` returns at once and the switch
  // isn't set either.
  fields.Optional(FIELDS(_scroll, _scrollEnabledSwitch));
  fields(FIELDS(_hasMaxWidth, _maxWidth, _hasMaxHeight, _maxHeight));
}

void MaxSizeLayoutGroupExtension::Describe(Platform::Fields& fields) {
  MaxSizeLayoutElementExtension::Describe(fields);
  fields.Optional(FIELDS(_element));
}

// Defined here because the header only declares `Label`, and the conversion to `ILayoutElement`
// needs the complete class.
Platform::ILayoutElement* MaxSizeTextExtension::Element() const {
  return _element.Get();
}

void MaxSizeTextExtension::Describe(Platform::Fields& fields) {
  MaxSizeLayoutElementExtension::Describe(fields);
  fields(FIELDS(_element));
}

}  // namespace Brannick::Ui
