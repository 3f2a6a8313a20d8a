#pragma once

#include <array>
#include <cstdint>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "platform/scene/handle.h"

namespace Platform {
class Canvas;
class LayoutElement;
class RectTransform;
class Transform;
}  // namespace Platform

// Rectangles that the automatic layout can't work out.
namespace Brannick::Ui {

class MultiSwitchRectTransformDimensions;

// Chooses one of some sizes by the number of things in a container.
class RectTransformSizeSetter : public SceneObject {
 public:
  void SetRectTransformSize();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitchRectTransformDimensions> _dimensions;
  Platform::Handle<Platform::Transform> _content;
  int32_t _childToIgnore = 0;
  int32_t _maxValue = 1;
};

// Makes a screen that lies in something else as wide as the whole canvas.
class ResizeableRectTransformBehaviour : public ExtendedBehaviour {
 public:
  static constexpr float FallbackWidth = 640;

  virtual void SetLayout();

  // Null, with an error in the log, when there is none.
  Platform::Canvas* RootCanvas();
  Platform::RectTransform* CanvasRootRect();

 protected:
  void CustomOnEnable() override;
  void CustomStart() override;
  float CanvasWidth();

 private:
  Platform::Handle<Platform::Canvas> _rootCanvas;
};

// The same for a page among others, which a layout places.
class HorizontalScrolledScreenBehaviour : public ResizeableRectTransformBehaviour {
 public:
  void SetLayout() override;

 private:
  Platform::Handle<Platform::LayoutElement> _cachedLayoutElement;
};

// Gives its object a place among its neighbours, and so in the order of drawing.
class SiblingIndexSetter : public ExtendedBehaviour {
 public:
  enum class SiblingIndex : int32_t { First, Last, Custom };
  friend constexpr auto EnumNames(SiblingIndex) {
    using enum SiblingIndex;
    return std::to_array<Base::EnumEntry>({{First, "First"}, {Last, "Last"}, {Custom, "Custom"}});
  }
  enum class AutosetMoment : int32_t { Never, OnCreation, OnFirstFrame };
  friend constexpr auto EnumNames(AutosetMoment) {
    using enum AutosetMoment;
    return std::to_array<Base::EnumEntry>(
        {{Never, "Never"}, {OnCreation, "OnCreation"}, {OnFirstFrame, "OnFirstFrame"}});
  }

  void SetSiblingIndex() const;
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomStart() override;

 private:
  SiblingIndex _siblingType = SiblingIndex::First;
  int32_t _customSiblingIndex = 0;
  AutosetMoment _autosetMoment = AutosetMoment::Never;
};

}  // namespace Brannick::Ui
