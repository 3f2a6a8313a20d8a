#pragma once

#include <vector>

#include "app/contract/extended_behaviour.h"
#include "base/callback.h"
#include "base/event.h"
#include "framework/core/events/weak_event.h"
#include "platform/math/vector.h"
#include "platform/scene/handle.h"
#include "platform/ui/axis.h"
#include "platform/ui/pointer_event.h"

namespace Platform {
class GameObject;
class RectTransform;
class ScrollView;
}  // namespace Platform

namespace Brannick::Ui {

// Makes a scroll view come to rest at one of its screens, which are the active children of its
// content. After a quick swipe that is the next screen, otherwise the nearest one. A screen that is
// larger than the view can also rest anywhere between its start and its end.
class ScrollRectSnap : public ExtendedBehaviour,
                       public Platform::IBeginDragHandler,
                       public Platform::IDragHandler,
                       public Platform::IEndDragHandler {
 public:
  // Takes effect after the layout of the frame. If there are several calls, the last one counts.
  void Snap(int index, bool isInstant);
  void Snap(Platform::GameObject* screen, bool isInstant);
  // Moves to a normalized position, without waiting for the layout.
  void SnapHorizontal(float position, bool isInstant);
  void SnapVertical(float position, bool isInstant);
  void NextTarget();
  void PreviousTarget();

  // Sets the number of screens, for a list that only creates the visible ones.
  void OverrideChildrenCount(int count);
  bool HasVirtualChildren() const { return _virtualChildrenCount > 0; }
  void EnableHorizontalSnap(bool isEnabled) { _snapHorizontally = isEnabled; }
  void EnableVerticalSnap(bool isEnabled) { _snapVertically = isEnabled; }

  int CurrentTarget() const { return _currentTarget; }  // -1 before the first snap or drag
  int GetScreensCount() const;
  Platform::GameObject* GetCenteredObject() const { return _centeredObject.Get(); }
  bool IsLerping() const { return _lerp; }
  // Whether the view is moving to a screen or being dragged.
  bool IsMoving() const { return _lerp || _isDragged || _callAfterRectTransformUpdate; }
  bool SnapsOn(Platform::Axis axis) const;

  void OnScrollValueChanged(Platform::Vector2 position);
  void OnBeginDrag(Platform::PointerEvent& event) override;
  void OnDrag(Platform::PointerEvent& event) override;
  void OnEndDrag(Platform::PointerEvent& event) override;
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  Base::Event<> OnDragStartEvent;
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> OnSnapBeginEvent;
  Base::Event<> OnSnapEndEvent;
  Base::Event<int> OnDragEndIndexEvent;
  Base::Event<Platform::GameObject*> OnDragEndEvent;
  Base::Event<int> TargetIndexChangedEvent;

 protected:
  void CustomAwake() override;
  void CustomStart() override;
  void CustomOnDisable() override;

 private:
  std::vector<Platform::RectTransform*> Children() const;
  bool HasVirtualScreens() const { return HasVirtualChildren() && !_neglectSomeChildren; }
  Platform::Axis MainAxis() const;
  void SetScreens();
  // The normalized positions at which the start of a screen is at the start of the view, and its
  // end at the end of the view.
  struct Stretch {
    float Start = 0;
    float End = 0;
    float Nearest(float position) const;
  };
  Stretch StretchOf(const Platform::RectTransform& screen) const;
  int FindNearest(float position) const;
  int FindNearestTarget() const;
  void SetCurrentTarget(int index);
  void UpdateCurrentTarget(int index);
  void BeginSnap(bool isInstant);
  void CenterObject();
  void MoveTo(Platform::Vector2 position);
  void EndSnap();

  Platform::Handle<Platform::ScrollView> _scroll;
  int _threshold = 60;
  bool _useSwipe = true;
  bool _useDrag = true;
  bool _snapHorizontally = true;
  bool _snapVertically = true;
  bool _neglectSomeChildren = false;  // ignores children whose names begin with "__"
  bool _tryMoveSnapToViewportCenter = false;
  float _snapTime = 0.25F;
  int _virtualChildrenCount = 0;

  // Set at run time, not by layouts.
  std::vector<Stretch> _points;  // one for each screen
  int _currentTarget = -1;
  Platform::Vector2 _target;  // the normalized position to move to
  bool _lerp = false;
  float _currentSnapTime = 0;
  bool _isDragged = false;
  int _startTarget = 0;  // the current target when the drag began
  float _swipeTimer = 0;
  float _startPosX = 0;
  bool _cachedInertia = false;
  Platform::Handle<Platform::GameObject> _centeredObject;
  Base::Callback<void()> _callAfterRectTransformUpdate;
};

}  // namespace Brannick::Ui
