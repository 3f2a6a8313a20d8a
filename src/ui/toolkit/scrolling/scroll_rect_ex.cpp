#include "ui/toolkit/scrolling/scroll_rect_ex.h"

#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/input.h"
#include "platform/ui/rect_transform.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ScrollRectEx> registered;

constexpr float kShortestWay = 0.01F;

}  // namespace

void ScrollRectEx::SetParentScroll(ScrollRectEx* parent) {
  _parentScroll = parent;
  _looksForParents = false;
}

void ScrollRectEx::SetParentSnap(ScrollRectSnap* parent) {
  _parentSnap = parent;
  _looksForParents = false;
}

// Returns the nearest scroll view above this one that scrolls along the axis, or null.
Platform::ScrollView* ScrollRectEx::FindOuter(Platform::Axis axis) const {
  const Platform::GameObject* above = Object().Parent();
  while (auto* const outer = above ? above->GetInParents<ScrollView>() : nullptr) {
    if (outer->ScrollsOn(axis)) return outer;
    above = outer->Object().Parent();
  }
  return nullptr;
}

void ScrollRectEx::OnBeginDrag(Platform::PointerEvent& event) {
  _isBeingDragged = true;
  const float x = std::abs(event.Delta.X);
  const float y = std::abs(event.Delta.Y);
  _routeToParent = (x > y && !ScrollsOn(Platform::Axis::Horizontal)) ||
                   (x < y && !ScrollsOn(Platform::Axis::Vertical));
  if (!_routeToParent) return ScrollView::OnBeginDrag(event);
  PassOn([&](auto& parent) { parent.OnBeginDrag(event); });
}

void ScrollRectEx::OnDrag(Platform::PointerEvent& event) {
  if (!_routeToParent) return ScrollView::OnDrag(event);
  PassOn([&](auto& parent) { parent.OnDrag(event); });
}

void ScrollRectEx::OnEndDrag(Platform::PointerEvent& event) {
  _isBeingDragged = false;
  if (!std::exchange(_routeToParent, false)) return ScrollView::OnEndDrag(event);
  PassOn([&](auto& parent) { parent.OnEndDrag(event); });
}

// If this view can't scroll any further, the wheel scrolls the view around it. The wheel never
// moves screens that are side by side.
void ScrollRectEx::OnScroll(Platform::PointerEvent& event) {
  const auto* const pages = Object().Get<ScrollRectSnap>();
  if (pages && pages->SnapsOn(Platform::Axis::Horizontal)) return;
  OnWheelTurnedEvent();
  const auto place = [this] {
    return Content() ? Content()->AnchoredPosition() : Platform::Vector2();
  };
  const Platform::Vector2 before = place();
  ScrollView::OnScroll(event);
  if ((place() - before).Length() > kShortestWay) return;  // ignores rounding errors
  const bool isUpright = std::abs(event.Delta.Y) >= std::abs(event.Delta.X);
  auto* const outer = FindOuter(isUpright ? Platform::Axis::Vertical : Platform::Axis::Horizontal);
  if (outer) outer->OnScroll(event);
}

// Passes a drag to the parents that were set. If none were ever set, passes it to the next scroll
// view above this one and to the `ScrollRectSnap` of that view.
template <class Drag>
void ScrollRectEx::PassOn(const Drag& drag) const {
  const Platform::GameObject* const above = Object().Parent();
  const bool hasParents = _parentScroll || _parentWithNormalScroll || _parentSnap;
  if (_looksForParents && !hasParents && above) {
    auto* const outer = above->GetInParents<Platform::ScrollView>();
    if (!outer) return;
    drag(*outer);
    if (auto* const snap = outer->Object().Get<ScrollRectSnap>()) drag(*snap);
  }
  if (_parentScroll) drag(*_parentScroll);
  if (_parentWithNormalScroll) drag(*_parentWithNormalScroll);
  if (_parentSnap) drag(*_parentSnap);
}

void ScrollRectEx::OnEnabled() {
  _pullInProgress = false;
  ScrollView::OnEnabled();
}

// A hidden object isn't told when a drag ends, so this ends the drag.
void ScrollRectEx::OnDisabled() {
  if (_isBeingDragged) {
    Platform::PointerEvent end;
    OnEndDrag(end);
  }
  ScrollView::OnDisabled();
}

// Returns how far the upper edge of the content is below that of the view.
float ScrollRectEx::Pull() const {
  return ViewBounds().Top() - ContentBounds().Top();
}

void ScrollRectEx::OnUpdate() {
  if (!Content() || _disablePullUpdate) return;
  const bool isPulled = Pull() >= static_cast<float>(_pullToUpdateOffset);
  if (isPulled == std::exchange(_pullInProgress, isPulled)) return;
  if (isPulled) return OnPullStart();
  const auto& input = Platform::Input::Current();
  if (!input.IsHeld() && !input.IsSecondaryHeld()) OnPullEnd();
}

void ScrollRectEx::SetNormalizedPositionFast(Platform::Vector2 position) {
  SetNormalizedPositionOptimized(position.X, Platform::Axis::Horizontal);
  SetNormalizedPositionOptimized(position.Y, Platform::Axis::Vertical);
}

void ScrollRectEx::SetNormalizedPositionOptimized(float position, Platform::Axis axis) {
  if (!IsActiveAndEnabled() || !Content()) return;
  const float hidden = On(axis, ContentBounds().Size()) - On(axis, ViewBounds().Size());
  if (std::abs(position - NormalizedPosition(axis)) * hidden <= kShortestWay) return;
  const Platform::Vector2 velocity = Velocity();
  SetNormalizedPosition(position, axis);
  SetVelocity(velocity);
}

void ScrollRectEx::Describe(Platform::Fields& fields) {
  ScrollView::Describe(fields);
  fields.Optional(FIELDS(_parentScroll, _parentSnap, _parentWithNormalScroll));
  fields(FIELDS(_disablePullUpdate, _pullToUpdateOffset));
}

}  // namespace Brannick::Ui
