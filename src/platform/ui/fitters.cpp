#include "platform/ui/fitters.h"

#include <algorithm>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"

namespace Platform {
namespace {

const Registered<SizeFitter, AspectFitter> registered;

}  // namespace

// If no component of the object gives a layout size, the rectangle keeps its current size.
void SizeFitter::Apply(Fit fit, Axis axis) {
  if (fit == Fit::Unconstrained) return;
  const LayoutSizes sizes = Layout::SizesOf(Rectangle(), axis);
  if (!sizes.IsKnown) return;
  const float wanted = fit == Fit::MinSize ? sizes.Min : sizes.Preferred;
  const Platform::Transform* const parent = _coversParent ? Rectangle().Parent() : nullptr;
  const RectTransform* const around = parent ? parent->AsRectangle() : nullptr;
  Rectangle().SetSizeOn(axis, around ? std::max(wanted, On(axis, around->Size())) : wanted);
}

void SizeFitter::Describe(Fields& fields) {
  LayoutComponent::Describe(fields);
  fields(FIELDS(_horizontalFit, _verticalFit, _coversParent));
}

void AspectFitter::SetMode(AspectMode mode) {
  _mode = mode;
  Apply();
}

void AspectFitter::SetRatio(float ratio) {
  _ratio = ratio;
  Apply();
}

void AspectFitter::Apply() {
  if (_isAtWork || _mode == AspectMode::None || !IsActiveAndEnabled()) return;
  if (!IsNumber(_ratio) || _ratio <= 0) {
    return Rectangle().Complain("AspectFitter._ratio must be greater than 0");
  }
  _isAtWork = true;
  RectTransform& rectangle = Rectangle();
  switch (_mode) {
    case AspectMode::WidthControlsHeight:
      rectangle.SetSizeOn(Axis::Vertical, rectangle.Width() / _ratio);
      break;
    case AspectMode::HeightControlsWidth:
      rectangle.SetSizeOn(Axis::Horizontal, rectangle.Height() * _ratio);
      break;
    default:
      ApplyToParent();
  }
  _isAtWork = false;
}

// Anchors the rectangle to the whole parent, so that it is notified when the parent's size changes.
void AspectFitter::ApplyToParent() {
  RectTransform& rectangle = Rectangle();
  rectangle.SetAnchors({0, 0}, {1, 1});
  rectangle.SetAnchoredPosition({});
  const Vector2 parent = rectangle.Size() - rectangle.SizeDelta();
  const bool isParentWider = parent.X > parent.Y * _ratio;
  if (isParentWider == (_mode == AspectMode::FitInParent)) {
    rectangle.SetSize({parent.Y * _ratio, parent.Y});
  } else {
    rectangle.SetSize({parent.X, parent.X / _ratio});
  }
}

void AspectFitter::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_mode, _ratio));
}

}  // namespace Platform
