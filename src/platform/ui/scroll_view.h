#pragma once

#include "platform/content/arrangement.h"
#include "platform/scene/scene_event.h"
#include "platform/ui/axis.h"
#include "platform/ui/pointer_event.h"
#include "platform/ui/ui_component.h"

namespace Platform {

class ScrollBar;

// What happens at the ends of the content.
enum class ScrollMovement : uint8_t {
  Unrestricted,
  Elastic,  // it can be pulled further, and springs back
  Clamped,
};
constexpr auto EnumNames(ScrollMovement) {
  using enum ScrollMovement;
  return std::to_array<Base::EnumEntry>(
      {{Unrestricted, "Unrestricted"}, {Elastic, "Elastic"}, {Clamped, "Clamped"}});
}

// Shows a part of something larger, which the player drags about. Outside of the view the content
// is neither seen nor touched.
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
  // Its own rectangle unless it was given another one.
  RectTransform& Viewport() const;

  bool ScrollsOn(Axis axis) const {
    return axis == Axis::Horizontal ? _scrollsHorizontally : _scrollsVertically;
  }
  bool ScrollsHorizontally() const { return _scrollsHorizontally; }
  void SetScrollsHorizontally(bool scrolls) { _scrollsHorizontally = scrolls; }
  bool ScrollsVertically() const { return _scrollsVertically; }
  void SetScrollsVertically(bool scrolls) { _scrollsVertically = scrolls; }
  void SetMovement(ScrollMovement movement) { _movement = movement; }
  // Whether it goes on after the finger has left it.
  bool HasInertia() const { return _hasInertia; }
  void SetInertia(bool hasInertia) { _hasInertia = hasInertia; }
  // In units a second.
  Vector2 Velocity() const { return _velocity; }
  void SetVelocity(Vector2 velocity) { _velocity = velocity; }
  void StopMovement() { _velocity = {}; }

  // From 0 at the left and at the bottom to 1 at the right and at the top; 0 as long as the content
  // is not larger than the view.
  Vector2 NormalizedPosition() const;
  float NormalizedPosition(Axis axis) const;
  void SetNormalizedPosition(Vector2 position);
  virtual void SetNormalizedPosition(float position, Axis axis);

  // In the viewport's space. The content's are at least as large as the view's.
  Rect ViewBounds() const;
  Rect ContentBounds() const;
  // Only moves it on the axes that scroll.
  virtual void SetContentAnchoredPosition(Vector2 position);

  bool IsDragged() const { return _isDragged; }
  // Raised once a frame, also when code has moved the content.
  SceneEvent<Vector2>& OnPositionChanged() { return _onPositionChanged; }
  // At once, for those who move it after its own turn in the frame.
  void ReportChange();

  void OnPotentialDrag(PointerEvent& event) override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnScroll(PointerEvent& event) override;
  void OnAwake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;
  void Arrange(UnplacedObjects& open) override;
  void Describe(Fields& fields) override;

 private:
  struct Seen {
    Vector2 Position;
    Rect Content;
    Rect View;

    bool operator==(const Seen&) const = default;
  };

  bool IsUsable() const;
  Vector2 PointIn(Vector2 screen) const;
  Vector2 WayBack(const Seen& now, Vector2 delta) const;
  void Glide(float seconds);
  void FollowDrag(float seconds);
  Seen Look() const;
  void ListenToBars(bool listens);
  void ShowOnBars();
  void MoveByHorizontalBar(float value) { SetNormalizedPosition(value, Axis::Horizontal); }
  void MoveByVerticalBar(float value) { SetNormalizedPosition(value, Axis::Vertical); }

  Handle<RectTransform> _content;
  Handle<RectTransform> _viewport;
  bool _scrollsHorizontally = true;
  bool _scrollsVertically = true;
  ScrollMovement _movement = ScrollMovement::Elastic;
  float _elasticity = 0.1F;  // about the seconds that it takes to spring back
  bool _hasInertia = true;
  float _decelerationRate = 0.135F;  // what is left of the velocity after a second
  Handle<ScrollBar> _horizontalScrollBar;
  Handle<ScrollBar> _verticalScrollBar;
  SceneEvent<Vector2> _onPositionChanged;

  bool _isDragged = false;
  Vector2 _dragStart;     // of the pointer, in the viewport's space
  Vector2 _contentStart;  // when the drag began
  Vector2 _velocity;
  Seen _seen;
};

}  // namespace Platform
