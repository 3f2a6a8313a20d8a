#pragma once

#include "platform/content/arrangement.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/axis.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/ui_component.h"

namespace Platform {

// What happens at the ends of the content.
enum class ScrollMovement : uint8_t {
  Unrestricted,
  Elastic,  // the content can be pulled beyond its ends, and springs back
  Clamped,
};
constexpr auto EnumNames(ScrollMovement) {
  using enum ScrollMovement;
  return std::to_array<Base::EnumEntry>(
      {{Unrestricted, "Unrestricted"}, {Elastic, "Elastic"}, {Clamped, "Clamped"}});
}

// Shows a part of larger content, which the player can drag. Outside the view, the content is
// invisible and can't be touched.
class ScrollView : public UiComponent,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler,
                   public IArranger {
 public:
  RectTransform* Content() const;
  void SetContent(RectTransform* content);
  // The view's own rectangle, unless another one was set.
  RectTransform& Viewport() const;

  bool ScrollsOn(Axis axis) const {
    return axis == Axis::Horizontal ? _scrollsHorizontally : _scrollsVertically;
  }
  bool ScrollsHorizontally() const { return _scrollsHorizontally; }
  void SetScrollsHorizontally(bool scrolls) { _scrollsHorizontally = scrolls; }
  bool ScrollsVertically() const { return _scrollsVertically; }
  void SetScrollsVertically(bool scrolls) { _scrollsVertically = scrolls; }
  void SetMovement(ScrollMovement movement) { _movement = movement; }
  // Whether the content keeps moving after the finger has left it.
  bool HasInertia() const { return _hasInertia; }
  void SetInertia(bool hasInertia) { _hasInertia = hasInertia; }
  // In units per second.
  Vector2 Velocity() const { return _velocity; }
  void SetVelocity(Vector2 velocity) { _velocity = velocity; }
  void StopMovement() { _velocity = {}; }

  // The scroll position, from 0 at the left and the bottom to 1 at the right and the top. It is 0
  // if the content isn't larger than the view.
  Vector2 NormalizedPosition() const;
  float NormalizedPosition(Axis axis) const;
  void SetNormalizedPosition(Vector2 position);
  virtual void SetNormalizedPosition(float position, Axis axis);

  // The bounds of the view and of the content, in the viewport's space. Content that is smaller
  // than the view counts as equally large.
  Rect ViewBounds() const;
  Rect ContentBounds() const;
  // Moves the content, but only on the axes that scroll.
  virtual void SetContentAnchoredPosition(Vector2 position);

  bool IsDragged() const { return _isDragged; }
  // Raised once for each frame in which the scroll position or a size has changed, whether by the
  // player or by code.
  SceneEvent<Vector2>& OnPositionChanged() { return _onPositionChanged; }
  // Raises OnPositionChanged at once if something has changed. For code that runs after
  // OnLateUpdate.
  void ReportChange();

  void OnPotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnAwake() override;
  void OnDisabled() override;
  void OnLateUpdate() override;
  void Arrange(UnplacedObjects& open) override;
  void Describe(Fields& fields) override;

 private:
  struct ScrollState {
    Vector2 Position;
    Rect Content;
    Rect View;

    bool operator==(const ScrollState&) const = default;
  };

  bool IsUsable() const;
  Vector2 PointIn(Vector2 screen) const;
  Vector2 Correction(const ScrollState& now, Vector2 delta) const;
  void Glide(float seconds);
  void FollowDrag(float seconds);
  ScrollState CurrentState() const;

  Handle<RectTransform> _content;
  Handle<RectTransform> _viewport;
  bool _scrollsHorizontally = true;
  bool _scrollsVertically = true;
  ScrollMovement _movement = ScrollMovement::Elastic;
  float _elasticity = 0.1F;  // approximate time to spring back, in seconds
  bool _hasInertia = true;
  float _decelerationRate = 0.135F;  // what is left of the velocity after a second
  SceneEvent<Vector2> _onPositionChanged;

  bool _isDragged = false;
  Vector2 _dragStart;     // of the pointer, in the viewport's space
  Vector2 _contentStart;  // position of the content when the drag began
  Vector2 _velocity;
  ScrollState _lastState;
};

}  // namespace Platform
