#include "platform/ui/scroll_view.h"

#include <algorithm>
#include <cmath>

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/graphic.h"
#include "platform/ui/layout.h"
#include "platform/ui/mask.h"

namespace Platform {
namespace {

const Registered<ScrollView> registered;

constexpr float kSmallestGap = 0.001F;
constexpr float kSlowest = 1;     // units per second; slower content stops
constexpr float kRubber = 0.55F;  // how far content follows the finger beyond the content's ends
constexpr float kCalming = 10;    // how fast the velocity adapts to the finger, per second
constexpr float kRestAt = 0.01F;  // units; a spring stops this close to its target

float& Start(Axis axis, Rect& rect) {
  return axis == Axis::Horizontal ? rect.X : rect.Y;
}
float Start(Axis axis, const Rect& rect) {
  return axis == Axis::Horizontal ? rect.X : rect.Y;
}
float& Length(Axis axis, Rect& rect) {
  return axis == Axis::Horizontal ? rect.Width : rect.Height;
}
float Length(Axis axis, const Rect& rect) {
  return axis == Axis::Horizontal ? rect.Width : rect.Height;
}

// Returns how far the content moves beyond its end. The further the finger pulls it, the less it
// follows, and it never moves by the whole size of the view.
float Stretch(float pull, float viewSize) {
  if (!(viewSize > 0)) return 0;
  const float size = (1 - 1 / (std::abs(pull) * kRubber / viewSize + 1)) * viewSize;
  return std::copysign(size, pull);
}

// A spring that doesn't oscillate. It comes to rest at the target in about `seconds`.
float SpringTo(float target, float position, float& velocity, float seconds, float step) {
  const float strength = 2 / std::max(seconds, 0.0001F);
  const float distance = position - target;
  const float pull = (velocity + strength * distance) * step;
  const float decay = std::exp(-strength * step);
  const float next = target + (distance + pull) * decay;
  velocity = (velocity - strength * pull) * decay;
  const bool isThere = std::abs(next - target) < kRestAt || (next > target) != (position > target);
  if (!isThere) return next;
  velocity = 0;
  return target;
}

}  // namespace

RectTransform* ScrollView::Content() const {
  return _content.Get();
}

void ScrollView::SetContent(RectTransform* content) {
  _content = content;
}

RectTransform& ScrollView::Viewport() const {
  RectTransform* const viewport = _viewport.Get();
  return viewport ? *viewport : Rectangle();
}

bool ScrollView::IsUsable() const {
  return _content && IsActiveAndEnabled();
}

Rect ScrollView::ViewBounds() const {
  return Viewport().Rect();
}

Rect ScrollView::ContentBounds() const {
  const Rect view = ViewBounds();
  if (!_content) return view;
  Rect content = _content->BoundsIn(Viewport());
  for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    const float missing = Length(axis, view) - Length(axis, content);
    if (!(missing > 0)) continue;
    Length(axis, content) += missing;
    Start(axis, content) -= missing * On(axis, _content->Pivot());
  }
  return content;
}

float ScrollView::NormalizedPosition(Axis axis) const {
  const Rect view = ViewBounds();
  const Rect content = ContentBounds();
  const float hidden = Length(axis, content) - Length(axis, view);
  return hidden > kSmallestGap ? (Start(axis, view) - Start(axis, content)) / hidden : 0;
}

Vector2 ScrollView::NormalizedPosition() const {
  return {NormalizedPosition(Axis::Horizontal), NormalizedPosition(Axis::Vertical)};
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
  SetNormalizedPosition(position.X, Axis::Horizontal);
  SetNormalizedPosition(position.Y, Axis::Vertical);
}

// Updates the layout first, since the content may just have changed.
void ScrollView::SetNormalizedPosition(float position, Axis axis) {
  if (!_content) return;
  if (!IsNumber(position)) {
    return Rectangle().Complain("The scroll position must be a finite number");
  }
  Layout::Current().Update();
  const Rect view = ViewBounds();
  const Rect content = ContentBounds();
  const float hidden = Length(axis, content) - Length(axis, view);
  const float offset = Start(axis, view) - position * hidden - Start(axis, content);
  if (std::abs(offset) <= kSmallestGap) return;
  Vector2 moved = _content->AnchoredPosition();
  On(axis, moved) += offset;
  _content->SetAnchoredPosition(moved);
  On(axis, _velocity) = 0;
}

void ScrollView::SetContentAnchoredPosition(Vector2 position) {
  if (!_content) return;
  const Vector2 present = _content->AnchoredPosition();
  if (!_scrollsHorizontally) position.X = present.X;
  if (!_scrollsVertically) position.Y = present.Y;
  if (position != present) _content->SetAnchoredPosition(position);
}

// Returns how far the content must move back to leave no gap after it has moved by `delta`.
Vector2 ScrollView::Correction(const ScrollState& now, Vector2 delta) const {
  Vector2 way;
  if (_movement == ScrollMovement::Unrestricted) return way;
  const Rect& view = now.View;
  const Rect& content = now.Content;
  for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    if (!ScrollsOn(axis)) continue;
    const float start = Start(axis, content) + On(axis, delta);
    const float gapBefore = start - Start(axis, view);
    const float gapAfter = Start(axis, view) + Length(axis, view) - start - Length(axis, content);
    if (gapBefore > kSmallestGap) {
      On(axis, way) = -gapBefore;
    } else if (gapAfter > kSmallestGap) {
      On(axis, way) = gapAfter;
    }
  }
  return way;
}

Vector2 ScrollView::PointIn(Vector2 screen) const {
  return Camera::Main().ScreenPointToLocal(Viewport(), screen);
}

void ScrollView::OnPotentialDrag(PointerEvent&) {
  StopMovement();
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  if (!IsUsable()) return;
  _isDragged = true;
  _dragStart = PointIn(event.Position);
  _contentStart = _content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!_isDragged || !IsUsable()) return;
  Vector2 position = _contentStart + PointIn(event.Position) - _dragStart;
  const Vector2 back = Correction(CurrentState(), position - _content->AnchoredPosition());
  position += back;
  if (_movement == ScrollMovement::Elastic) {
    const Vector2 view = ViewBounds().Size();
    position -= Vector2{Stretch(back.X, view.X), Stretch(back.Y, view.Y)};
  }
  SetContentAnchoredPosition(position);
}

void ScrollView::OnEndDrag(PointerEvent&) {
  _isDragged = false;
}

// Scrolls with the mouse wheel, but not beyond the ends. A list that only scrolls horizontally also
// follows the vertical wheel.
void ScrollView::OnScroll(PointerEvent& event) {
  if (!IsUsable()) return;
  StopMovement();
  Vector2 way = PointIn(event.Position + event.Delta) - PointIn(event.Position);
  if (!_scrollsVertically && way.X == 0) way.X = -way.Y;
  way += Correction(CurrentState(), way);
  SetContentAnchoredPosition(_content->AnchoredPosition() + way);
}

// Moves content that isn't dragged: it springs back, or slows down until it stops.
void ScrollView::Glide(float seconds) {
  const Vector2 back = Correction(CurrentState(), {});
  if (back == Vector2{} && _velocity == Vector2{}) return;
  Vector2 position = _content->AnchoredPosition();
  for (const Axis axis : {Axis::Horizontal, Axis::Vertical}) {
    float& velocity = On(axis, _velocity);
    float& place = On(axis, position);
    if (_movement == ScrollMovement::Elastic && On(axis, back) != 0) {
      place = SpringTo(place + On(axis, back), place, velocity, _elasticity, seconds);
    } else if (_hasInertia) {
      velocity *= std::pow(_decelerationRate, seconds);
      if (std::abs(velocity) < kSlowest) velocity = 0;
      place += velocity * seconds;
    } else {
      velocity = 0;
    }
  }
  if (_movement == ScrollMovement::Clamped) {
    position += Correction(CurrentState(), position - _content->AnchoredPosition());
  }
  SetContentAnchoredPosition(position);
}

void ScrollView::FollowDrag(float seconds) {
  const Vector2 now = (_content->AnchoredPosition() - _lastState.Position) / seconds;
  _velocity = Lerp(_velocity, now, std::min(seconds * kCalming, 1.0F));
}

// Does nothing while the view is scaled to 0, since the distance to the ends is unknown then.
void ScrollView::OnLateUpdate() {
  const Vector3 scale = Transform().Scale();
  if (!_content || scale.X == 0 || scale.Y == 0) return;
  const ScrollState now = CurrentState();
  const bool rests =
      now == _lastState && _velocity == Vector2{} && Correction(now, {}) == Vector2{};
  if (rests) return;
  const float seconds = Runtime::Current().Time().UnscaledDeltaTime;
  if (seconds > 0 && !_isDragged) Glide(seconds);
  if (seconds > 0 && _isDragged && _hasInertia) FollowDrag(seconds);
  ReportChange();
}

ScrollView::ScrollState ScrollView::CurrentState() const {
  return {_content ? _content->AnchoredPosition() : Vector2{}, ContentBounds(), ViewBounds()};
}

void ScrollView::ReportChange() {
  const ScrollState now = CurrentState();
  if (now == _lastState) return;
  _lastState = now;
  _onPositionChanged(NormalizedPosition());
}

// Adds an invisible graphic if the view has none, so that the player can also drag the view between
// its items.
void ScrollView::OnAwake() {
  UiComponent::OnAwake();
  if (!Object().Get<Graphic>()) Object().Add<InvisibleGraphic>();
  Viewport().Object().GetOrAdd<RectMask>();
}

void ScrollView::OnDisabled() {
  _isDragged = false;
  StopMovement();
}

// At first, the content is as large as the view, and at its upper left corner.
void ScrollView::Arrange(UnplacedObjects& open) {
  if (!_content || !open.erase(&_content->Object())) return;
  _content->Object().SetParent(&Viewport().Object(), false);
  const Vector2 size = ViewBounds().Size();
  _content->SetAnchors({0, 1}, {0, 1});
  _content->SetPivot({0, 1});
  _content->SetAnchoredPosition({});
  _content->SetSize(size);
}

void ScrollView::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_content, _scrollsHorizontally, _scrollsVertically, _movement, _elasticity,
                _hasInertia, _decelerationRate, _onPositionChanged));
  fields.Optional(FIELDS(_viewport));
  fields.Call("StopMovement", &ScrollView::StopMovement);
}

}  // namespace Platform
