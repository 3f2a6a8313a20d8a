#include "platform/ui/layout_element.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<LayoutElement> registered;

}  // namespace

void LayoutElement::Describe(Fields& fields) {
  LayoutComponent::Describe(fields);
  fields(FIELDS(_ignoresLayout, _minWidth, _minHeight, _preferredWidth, _preferredHeight,
                _flexibleWidth, _flexibleHeight, _layoutPriority));
  fields.Animated("preferredWidth", _preferredWidth);
  fields.Animated("preferredHeight", _preferredHeight);
}

}  // namespace Platform
