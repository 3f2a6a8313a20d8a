/*
 * Turns requests to show a screen, and the ends of drags, into movements of the scroll view. A
 * screen index waits until `OnLateUpdate`, where `UpdateCurrentTarget` looks up its position in
 * `_points`, while a normalized position goes straight to `BeginSnap`. The view then moves over
 * several late updates, or at once if the snap is instant, and `EndSnap` restores inertia and
 * raises the closing events. `SetScreens` rebuilds `_points` from the layout, and `_lerp` keeps
 * the view's own movement from changing the target.
 */
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

#include <algorithm>
#include <cmath>

#include "framework/core/engine/tween_easing.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/scroll_view.h"

namespace Brannick::Ui {
namespace {

using Platform::Axis;

const Platform::Registered<ScrollRectSnap> registered;

constexpr float kLongestSwipe = 0.3F;

}  // namespace

void ScrollRectSnap::CustomAwake() {
  ExtendedBehaviour::CustomAwake();
  if (!_scroll) _scroll = Object().Get<Platform::ScrollView>();
  if (!_scroll) return;
  // Read only here. `OnDrag` and `EndSnap` write this value back, so a later change of the scroll
  // view's inertia by other code is overwritten.
  _cachedInertia = _scroll->HasInertia();
  _scroll->OnPositionChanged().Add({this, &ScrollRectSnap::OnScrollValueChanged});
}

void ScrollRectSnap::CustomStart() {
  ExtendedBehaviour::CustomStart();
  SetScreens();
}

// A hidden object isn't told when a drag ends, so this moves to a screen at once.
void ScrollRectSnap::CustomOnDisable() {
  ExtendedBehaviour::CustomOnDisable();
  if (std::exchange(_isDragged, false)) Snap(std::max(FindNearestTarget(), 0), true);
}

// The index of a screen is its place in this list, so activating or deactivating a child shifts
// the indices of those after it.
std::vector<Platform::RectTransform*> ScrollRectSnap::Children() const {
  std::vector<Platform::RectTransform*> children;
  if (!_scroll || !_scroll->Content()) return children;
  for (const auto& child : _scroll->Content()->Object().Children()) {
    const bool isNeglected = _neglectSomeChildren && child->Name().starts_with("__");
    auto* const rectangle = child->Transform().AsRectangle();
    if (rectangle && child->IsActive() && !isNeglected) children.push_back(rectangle);
  }
  return children;
}

// Returns the axis along which the screens are arranged.
Axis ScrollRectSnap::MainAxis() const {
  return _snapHorizontally ? Axis::Horizontal : Axis::Vertical;
}

float ScrollRectSnap::Stretch::Nearest(float position) const {
  // For vertical screens `Start` is the larger value, and `std::clamp` needs its bounds in
  // ascending order.
  return std::clamp(position, std::min(Start, End), std::max(Start, End));
}

ScrollRectSnap::Stretch ScrollRectSnap::StretchOf(const Platform::RectTransform& screen) const {
  const Axis axis = MainAxis();
  const bool isHorizontal = axis == Axis::Horizontal;
  const float view = On(axis, _scroll->Viewport().Size());
  const float hidden = On(axis, _scroll->Content()->Size()) - view;
  // Content that fits into the view leaves nothing to scroll and would make the divisor below zero
  // or negative. The left end is 0, but the upper end is 1.
  if (hidden <= 0) return isHorizontal ? Stretch{0, 0} : Stretch{1, 1};
  // The next lines compute the position at which the screen starts, from the distance between the
  // left edges of the screen and the content, or between their upper edges if the screens are
  // arranged vertically.
  const Platform::Rect content = _scroll->Content()->Rect();
  const Platform::Rect own = screen.Rect();
  const Platform::Vector3 position = screen.LocalPosition();
  // With a view of 400 and content of 2000, `hidden` is 1600. A screen 800 from the left edge
  // starts at 0.5. If it is 400 wide, `rest` is 0 and it ends there too; if it is 1200 wide,
  // `rest` is 0.5 and it ends at 1.
  const float rest = std::max(On(axis, screen.Size()) - view, 0.0F) / hidden;
  if (isHorizontal) {
    const float start = (position.X + own.X - content.X) / hidden;
    return {start, start + rest};
  }
  // Vertical positions run downwards from 1 to 0: a screen 800 below the top, with 1600 hidden,
  // starts at -800 / 1600 + 1 = 0.5.
  const float start = (position.Y + own.Top() - content.Top()) / hidden + 1;
  return {start, start - rest};
}

int ScrollRectSnap::GetScreensCount() const {
  return HasVirtualScreens() ? _virtualChildrenCount : static_cast<int>(Children().size());
}

void ScrollRectSnap::SetScreens() {
  const int screens = GetScreensCount();
  if (!_scroll || !_scroll->Content() || screens < 1) return;
  const std::vector<Platform::RectTransform*> children = Children();

  const Axis axis = MainAxis();
  const float contentSize = On(axis, _scroll->Content()->Size());
  // Half a view as a share of the content: a view of 400 in content of 2000 gives 0.1, so points
  // below 0.1 move to 0 and points above 0.9 move to 1.
  const float minimalStep =
      contentSize > 0 ? On(axis, _scroll->Viewport().Size()) / 2 / contentSize : 0;
  _points.clear();
  for (int i = 0; i < screens; ++i) {
    // Virtual screens are spread evenly, as they may have no child to measure: five of them get 0,
    // 0.25, 0.5, 0.75 and 1, in reverse if vertical. The inner `std::max` avoids dividing by zero
    // for a single screen.
    const float part = static_cast<float>(i) / static_cast<float>(std::max(screens - 1, 1));
    const float even = axis == Axis::Horizontal ? part : 1 - part;
    Stretch points = HasVirtualScreens() ? Stretch{even, even} : StretchOf(*children[i]);
    for (float* const point : {&points.Start, &points.End}) {
      if (_tryMoveSnapToViewportCenter && *point < minimalStep) *point = 0;
      if (_tryMoveSnapToViewportCenter && *point > 1 - minimalStep) *point = 1;
      *point = std::clamp(*point, 0.0F, 1.0F);
    }
    _points.push_back(points);
  }
}

int ScrollRectSnap::FindNearest(float position) const {
  // The distance is 0 anywhere within a large screen's stretch, and the first screen wins a tie.
  // Without points the result is 0, which is not a valid index into `_points`.
  const auto nearest = std::ranges::min_element(_points, {}, [&](const Stretch& points) {
    return std::abs(points.Nearest(position) - position);
  });
  return nearest == _points.end() ? 0 : static_cast<int>(nearest - _points.begin());
}

bool ScrollRectSnap::SnapsOn(Axis axis) const {
  // Only one axis ever snaps. If both flags are set, `MainAxis` is horizontal, so vertical
  // snapping needs `_snapHorizontally` to be off.
  return axis == MainAxis() && (axis == Axis::Horizontal ? _snapHorizontally : _snapVertically);
}

// Returns -1 if the view doesn't snap to screens.
int ScrollRectSnap::FindNearestTarget() const {
  if (!_scroll) return -1;
  const Axis axis = MainAxis();
  const bool snaps = SnapsOn(axis) && _scroll->ScrollsOn(axis);
  return snaps ? FindNearest(_scroll->NormalizedPosition(axis)) : -1;
}

void ScrollRectSnap::SetCurrentTarget(int index) {
  if (std::exchange(_currentTarget, index) != index) TargetIndexChangedEvent(index);
}

void ScrollRectSnap::UpdateCurrentTarget(int index) {
  SetScreens();
  if (!_scroll) return;
  const int last = static_cast<int>(_points.size()) - 1;
  const Platform::Vector2 position = _scroll->NormalizedPosition();
  const bool isScreen = index >= 0 && index <= last;
  // The axis that doesn't snap keeps its present position, so a snap doesn't move the view
  // sideways to its screens. An index outside the list keeps both.
  _target = {isScreen && SnapsOn(Axis::Horizontal) ? _points[index].Start : position.X,
             isScreen && SnapsOn(Axis::Vertical) ? _points[index].Start : position.Y};
  SetCurrentTarget(std::clamp(index, 0, std::max(last, 0)));
}

void ScrollRectSnap::Snap(int index, bool isInstant) {
  _callAfterRectTransformUpdate = [this, index, isInstant] {
    UpdateCurrentTarget(index);
    if (_scroll) BeginSnap(isInstant);
  };
}

void ScrollRectSnap::Snap(Platform::GameObject* screen, bool isInstant) {
  if (!screen) return;
  _centeredObject = screen;
  const auto children = Children();
  const auto found =
      std::ranges::find(children, screen, [](auto* child) { return &child->Object(); });
  if (found != children.end()) Snap(static_cast<int>(found - children.begin()), isInstant);
}

void ScrollRectSnap::SnapHorizontal(float position, bool isInstant) {
  SetScreens();
  if (!_scroll) return;
  _target.X = position;
  BeginSnap(isInstant);
}

void ScrollRectSnap::SnapVertical(float position, bool isInstant) {
  SetScreens();
  if (!_scroll) return;
  _target.Y = position;
  BeginSnap(isInstant);
}

void ScrollRectSnap::NextTarget() {
  // `_currentTarget` changes only when the postponed snap runs, so two calls before the next late
  // update advance by one screen, not two.
  Snap(std::min(_currentTarget + 1, static_cast<int>(_points.size()) - 1), false);
}

void ScrollRectSnap::PreviousTarget() {
  Snap(std::max(_currentTarget - 1, 0), false);
}

void ScrollRectSnap::OverrideChildrenCount(int count) {
  _virtualChildrenCount = count;
  SetScreens();
}

void ScrollRectSnap::BeginSnap(bool isInstant) {
  // Inertia and leftover speed would otherwise move the view against the snap. Callers must have
  // checked `_scroll` and set `_target`.
  _scroll->SetInertia(false);
  _scroll->StopMovement();
  _lerp = !isInstant;
  CenterObject();
  OnSnapBeginEvent.Invoke({});
  if (!isInstant) return;
  MoveTo(_target);
  EndSnap();
}

// Moves the view without changing the current target. Otherwise each screen on the way would become
// the target.
void ScrollRectSnap::MoveTo(Platform::Vector2 position) {
  // `OnScrollValueChanged` does nothing while `_lerp` is set, so it is raised even for an instant
  // move and put back afterwards.
  const bool isAnimated = std::exchange(_lerp, true);
  _scroll->SetNormalizedPosition(position);
  _scroll->ReportChange();
  _lerp = isAnimated;
}

void ScrollRectSnap::CenterObject() {
  const auto children = Children();
  const int last = static_cast<int>(children.size()) - 1;
  if (_neglectSomeChildren && (_currentTarget < 0 || _currentTarget > last)) return;
  _centeredObject =
      children.empty() ? nullptr : &children[std::clamp(_currentTarget, 0, last)]->Object();
}

void ScrollRectSnap::EndSnap() {
  if (_scroll) _scroll->SetInertia(_cachedInertia);
  // Cleared before the events, since a handler may call `SnapHorizontal`, which sets it again;
  // clearing it later would cancel that new move.
  _lerp = false;
  OnSnapEndEvent();
  // Raised after each finished snap, including those that no drag has started. The object event
  // below needs a child at this index, which a list with virtual screens may lack.
  OnDragEndIndexEvent(_currentTarget);
  const auto children = Children();
  if (_currentTarget >= 0 && static_cast<size_t>(_currentTarget) < children.size()) {
    OnDragEndEvent(&children[_currentTarget]->Object());
  }
}

void ScrollRectSnap::OnLateUpdate() {
  // The slot is emptied before the call, so a `Snap` made by a handler during it is kept for the
  // next late update.
  if (const auto call = std::exchange(_callAfterRectTransformUpdate, {})) call();
  const auto passed = static_cast<float>(Platform::Runtime::Current().Time().DeltaTime);
  _swipeTimer += passed;
  if (!_lerp || !_scroll) return;
  _currentSnapTime += passed;
  const float progress = _snapTime > 0 ? Ostrel::Vantic::TweenEasing::EaseOut(
                                             std::min(_currentSnapTime / _snapTime, 1.0F), 0.8F)
                                       : 1;
  if (progress < 1) {
    // Each step starts from the present position, not from where the move began, so it covers
    // `progress` of the distance that is left.
    return MoveTo(Lerp(_scroll->NormalizedPosition(), _target, progress));
  }
  MoveTo(_target);
  _currentSnapTime = 0;
  EndSnap();
}

void ScrollRectSnap::OnBeginDrag(Platform::PointerEvent&) {
  if (!_useDrag) return;
  _isDragged = true;
  OnDragStartEvent();
  if (!_scroll || !_scroll->Content()) return;
  // Before the first snap there is no current target, so the nearest screen serves as the start of
  // a swipe.
  if (_currentTarget < 0) SetCurrentTarget(std::max(FindNearestTarget(), 0));
  _startTarget = _currentTarget;
  _startPosX = _scroll->Content()->LocalPosition().X;
  _swipeTimer = 0;
  _currentSnapTime = 0;
  if (GetScreensCount() != static_cast<int>(_points.size())) SetScreens();
}

void ScrollRectSnap::OnDrag(Platform::PointerEvent&) {
  if (!_useDrag) return;
  // Movement of the pointer takes over from a running snap, which had switched inertia off.
  _lerp = false;
  if (_scroll) _scroll->SetInertia(_cachedInertia);
}

void ScrollRectSnap::OnEndDrag(Platform::PointerEvent&) {
  if (!_useDrag) return;
  if (!std::exchange(_isDragged, false)) return;  // the object was hidden during the drag
  SetScreens();
  if (!_scroll || !_scroll->Content()) return;
  // If the content goes from 0 to -80, the offset is 80. That exceeds a threshold of 60, so a
  // quick swipe from screen 2 leads to screen 3. Counting from `_startTarget` matters, because the
  // drag itself may already have made screen 3 current, and one more would be screen 4.
  const float offset = _startPosX - _scroll->Content()->LocalPosition().X;
  if (_useSwipe && std::abs(offset) > static_cast<float>(_threshold) &&
      _swipeTimer < kLongestSwipe) {
    const int last = static_cast<int>(_points.size()) - 1;
    return Snap(std::clamp(_startTarget + (offset > 0 ? 1 : -1), 0, std::max(last, 0)), false);
  }
  const int nearest = FindNearestTarget();
  if (nearest < 0) return;
  const bool isPoint = _points.empty() || _points[nearest].Start == _points[nearest].End;
  if (isPoint) return Snap(nearest, false);
  SetCurrentTarget(nearest);
  const Axis axis = MainAxis();
  const float position = _scroll->NormalizedPosition(axis);
  // In a stretch from 0.2 to 0.5, a release at 0.35 returns exactly 0.35 and the view is left
  // alone, while a release at 0.52 snaps back to 0.5.
  const float rest = _points[nearest].Nearest(position);
  // A screen that is larger than the view can rest anywhere, so the view may keep gliding within
  // it.
  if (rest == position) return EndSnap();
  axis == Axis::Horizontal ? SnapHorizontal(rest, false) : SnapVertical(rest, false);
}

// During a drag, the nearest screen becomes the current target.
void ScrollRectSnap::OnScrollValueChanged(Platform::Vector2) {
  // A waiting snap blocks this too, since it sets the target itself.
  if (_lerp || _callAfterRectTransformUpdate) return;
  SetScreens();
  if (const int nearest = FindNearestTarget(); nearest >= 0) UpdateCurrentTarget(nearest);
}

void ScrollRectSnap::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.SameObject(FIELDS(_scroll));
  fields(FIELDS(_threshold, _useSwipe, _useDrag, _snapHorizontally, _snapVertically,
                _neglectSomeChildren, _tryMoveSnapToViewportCenter, _snapTime,
                _virtualChildrenCount));
  fields.Call("OnScrollValueChanged", &ScrollRectSnap::OnScrollValueChanged);
  fields.Call("NextTarget", &ScrollRectSnap::NextTarget);
  fields.Call("PreviousTarget", &ScrollRectSnap::PreviousTarget);
}

}  // namespace Brannick::Ui
