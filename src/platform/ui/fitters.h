#pragma once

#include "platform/ui/layout_group.h"

namespace Platform {

enum class Fit : uint8_t { Unconstrained, MinSize, PreferredSize };
constexpr auto EnumNames(Fit) {
  using enum Fit;
  return std::to_array<Base::EnumEntry>(
      {{Unconstrained, "Unconstrained"}, {MinSize, "MinSize"}, {PreferredSize, "PreferredSize"}});
}

// Makes its rectangle as large as the contents need.
class SizeFitter : public LayoutComponent, public ILayoutSelfController {
 public:
  void SetHorizontalFit(Fit fit) { SetProperty(_horizontalFit, fit, "_horizontalFit"); }
  void SetVerticalFit(Fit fit) { SetProperty(_verticalFit, fit, "_verticalFit"); }

  void SetLayoutHorizontal() override { Apply(_horizontalFit, Axis::Horizontal); }
  void SetLayoutVertical() override { Apply(_verticalFit, Axis::Vertical); }
  void Describe(Fields& fields) override;

 private:
  void Apply(Fit fit, Axis axis);

  Fit _horizontalFit = Fit::Unconstrained;
  Fit _verticalFit = Fit::Unconstrained;
  // Whether the rectangle becomes at least as large as its parent, so that scrolled content can
  // fill its view.
  bool _coversParent = false;
};

enum class AspectMode : uint8_t {
  None,
  WidthControlsHeight,
  HeightControlsWidth,
  FitInParent,
  EnvelopeParent,
};
constexpr auto EnumNames(AspectMode) {
  using enum AspectMode;
  return std::to_array<Base::EnumEntry>({{None, "None"},
                                         {WidthControlsHeight, "WidthControlsHeight"},
                                         {HeightControlsWidth, "HeightControlsWidth"},
                                         {FitInParent, "FitInParent"},
                                         {EnvelopeParent, "EnvelopeParent"}});
}

// Keeps the ratio of width to height. Corrects it immediately whenever a size changes.
class AspectFitter : public UiComponent {
 public:
  void SetMode(AspectMode mode);
  void SetRatio(float ratio);

  void OnEnabled() override { Apply(); }
  void OnRectangleChanged() override { Apply(); }
  void OnAnimationApplied() override { Apply(); }
  void Describe(Fields& fields) override;

 private:
  void Apply();
  void ApplyToParent();

  AspectMode _mode = AspectMode::None;
  float _ratio = 1;
  bool _isAtWork = false;
};

}  // namespace Platform
