// Components for sizes and positions that the automatic layout can't work out.

#include <algorithm>
#include <array>
#include <cstdint>

#include "app/contract/scene_object.h"
#include "base/enum_names.h"
#include "framework/core/engine/game_object_extensions.h"
#include "framework/core/engine/math_extensions.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/scene/handle.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/rect_transform.h"
#include "services/log/glog.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

// Chooses one of several sizes by the number of children of `_content`.
class RectTransformSizeSetter : public SceneObject {
 public:
  void SetRectTransformSize();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitchRectTransformDimensions> _dimensions;
  Platform::Handle<Platform::Transform> _content;
  // How many children to leave out of the count, not the index of one child.
  int32_t _childToIgnore = 0;
  // The highest state that is set. Larger counts of children use it too.
  int32_t _maxValue = 1;
};

// Makes a nested screen as wide as the whole canvas.
class ResizeableRectTransformBehaviour : public ExtendedBehaviour {
 public:
  // Used when the canvas or its rectangle isn't found, so that a layout still gets a usable width.
  static constexpr float FallbackWidth = 640;

  virtual void SetLayout();

  // Returns null and logs an error if there is no canvas.
  Platform::Canvas* RootCanvas();
  Platform::RectTransform* CanvasRootRect();

 protected:
  void CustomOnEnable() override;
  void CustomStart() override;
  float CanvasWidth();

 private:
  // Kept after the first successful search. A failed search isn't remembered, so the next call
  // tries, and logs, again.
  Platform::Handle<Platform::Canvas> _rootCanvas;
};

// Makes one of several pages as wide as the whole canvas. A layout group places the pages.
class HorizontalScrolledScreenBehaviour : public ResizeableRectTransformBehaviour {
 public:
  // Called by the inherited `CustomOnEnable` and `CustomStart`, so this class needs no hooks of
  // its own.
  void SetLayout() override;

 private:
  Platform::Handle<Platform::LayoutElement> _cachedLayoutElement;
};

// Sets the position of its object among its siblings, and with it the drawing order.
class SiblingIndexSetter : public ExtendedBehaviour {
 public:
  enum class SiblingIndex : int32_t { First, Last, Custom };
  // Found by argument-dependent lookup through the enclosing class. A new enumerator needs an
  // entry here to have a name.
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
  // Used only with `Custom`. Negative values count as 0.
  int32_t _customSiblingIndex = 0;
  // With `Never`, the place changes only when something calls `SetSiblingIndex`.
  AutosetMoment _autosetMoment = AutosetMoment::Never;
};

const Platform::Registered<RectTransformSizeSetter, ResizeableRectTransformBehaviour,
                           HorizontalScrolledScreenBehaviour, SiblingIndexSetter>
    registered;

// Compares with a tolerance, since an anchor is a floating-point number and may be slightly off
// the middle.
bool IsMiddle(float anchor) {
  return Ostrel::Vantic::MathExtensions::AlmostEquals(anchor, 0.5F, 0.01F);
}

}  // namespace

// The state is the number of counted children minus one, held between 0 and `_maxValue`. With
// `_childToIgnore` 1 and `_maxValue` 3, 4 children give 4 - 1 - 1 = 2, 9 children give 3, and an
// empty container gives 0.
void RectTransformSizeSetter::SetRectTransformSize() {
  // Signed, so that the subtraction below can fall under zero and be raised to 0 instead of
  // wrapping around.
  const auto count = static_cast<int32_t>(_content->Object().ChildCount());
  const int32_t beyond = std::max(count - _childToIgnore - 1, 0);
  _dimensions->SetState(std::min(_maxValue, beyond));
}

void RectTransformSizeSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_dimensions, _content, _childToIgnore, _maxValue));
  fields.Call("SetRectTransformSize", &RectTransformSizeSetter::SetRectTransformSize);
}

Platform::Canvas* ResizeableRectTransformBehaviour::RootCanvas() {
  if (_rootCanvas) return _rootCanvas.Get();
  const auto* const canvas = Platform::Canvas::Of(Object());
  if (!canvas) {
    GLog::Error("Could not find root canvas.",
                {Ostrel::Vantic::GameObjectExtensions::GetHierarchy(&Object())});
    return nullptr;
  }
  // The canvas found may lie inside another one, so its root is kept, whose width is the one that
  // the layouts need.
  _rootCanvas = &canvas->RootCanvas();
  return _rootCanvas.Get();
}

Platform::RectTransform* ResizeableRectTransformBehaviour::CanvasRootRect() {
  auto* const canvas = RootCanvas();
  return canvas ? canvas->Transform().AsRectangle() : nullptr;
}

float ResizeableRectTransformBehaviour::CanvasWidth() {
  const auto* const rectangle = CanvasRootRect();
  return rectangle ? rectangle->Width() : FallbackWidth;
}

// Moves the left and right edges half a canvas width away from the anchor. For a canvas 1280 wide
// the offsets become -640 and 640. The vertical offsets stay as they are.
void ResizeableRectTransformBehaviour::SetLayout() {
  const float half = CanvasWidth() / 2;
  auto* const rectangle = Transform().AsRectangle();
  // Offsets are measured from the anchors. With both x anchors at the same point, the offsets
  // alone decide the width; with anchors apart, a share of the parent's width would be added to
  // it.
  if (!rectangle || !IsMiddle(rectangle->AnchorMin().X) || !IsMiddle(rectangle->AnchorMax().X)) {
    return GLog::Warning("Screen with that component have to got x anchor set to the middle");
  }
  rectangle->SetOffsetMax({half, rectangle->OffsetMax().Y});
  rectangle->SetOffsetMin({-half, rectangle->OffsetMin().Y});
}

void ResizeableRectTransformBehaviour::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  SetLayout();
}

void ResizeableRectTransformBehaviour::CustomStart() {
  ExtendedBehaviour::CustomStart();
  // Repeats the layout of `CustomOnEnable` with the width that the canvas has by now. The offsets
  // are set and not added up, so an unchanged canvas gives the same result.
  SetLayout();
}

// Sets a preferred width and leaves the offsets alone, because the layout group decides them. For
// the same reason the anchors aren't checked here.
void HorizontalScrolledScreenBehaviour::SetLayout() {
  // Searched at each call until one is found, so a layout element that is added later is still
  // picked up.
  if (!_cachedLayoutElement) _cachedLayoutElement = Object().Get<Platform::LayoutElement>();
  if (_cachedLayoutElement) _cachedLayoutElement->SetPreferredWidth(CanvasWidth());
}

void SiblingIndexSetter::SetSiblingIndex() const {
  switch (_siblingType) {
    case SiblingIndex::First:
      return Object().MakeFirst();
    case SiblingIndex::Last:
      if (Object().Parent()) return Object().MakeLast();
      GLog::Warning("Cannot set sibling index to Last: there is no parent", this);
      return Object().MakeFirst();
    case SiblingIndex::Custom:
      // Raised to 0 before the cast, which would turn a negative number into a huge index.
      return Object().SetSiblingIndex(static_cast<size_t>(std::max(_customSiblingIndex, 0)));
  }
}

void SiblingIndexSetter::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (_autosetMoment == AutosetMoment::OnCreation) SetSiblingIndex();
}

void SiblingIndexSetter::CustomStart() {
  ExtendedBehaviour::CustomStart();
  // Runs later than `CustomAwake`, so `Last` also puts the object behind siblings that were added
  // in between.
  if (_autosetMoment == AutosetMoment::OnFirstFrame) SetSiblingIndex();
}

void SiblingIndexSetter::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_siblingType, _customSiblingIndex, _autosetMoment));
  fields.Call("SetSiblingIndex", &SiblingIndexSetter::SetSiblingIndex);
}

}  // namespace Brannick::Ui
