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

// Has a scroll view come to rest at one of its screens, which are the active children of its
// content: after a quick swipe the next one, otherwise the nearest. One that is larger than the
// view may also rest anywhere between its start and its end.
class ScrollRectSnap : public ExtendedBehaviour,
                       public Platform::IBeginDragHandler,
                       public Platform::IDragHandler,
                       public Platform::IEndDragHandler,
                       public Platform::IScrollHandler {
 public:
  // Takes effect after the frame's layout; the last call counts.
  void Snap(int index, bool isInstant);
  void Snap(Platform::GameObject* screen, bool isInstant);
  // To a normalized position, at once.
  void SnapHorizontal(float position, bool isInstant);
  void SnapVertical(float position, bool isInstant);
  void NextTarget();
  void PreviousTarget();

  // Of a list that makes only what is seen.
  void OverrideChildrenCount(int count);
  bool HasVirtualChildren() const { return _virtualChildrenCount > 0; }
  void EnableHorizontalSnap(bool isEnabled) { _snapHorizontally = isEnabled; }
  void EnableVerticalSnap(bool isEnabled) { _snapVertically = isEnabled; }

  int CurrentTarget() const { return _currentTarget; }  // -1 before the first snap or drag
  int GetScreensCount() const;
  Platform::GameObject* GetCenteredObject() const { return _centeredObject.Get(); }
  bool IsLerping() const { return _lerp; }
  // On its way to a screen, or held by a finger.
  bool IsMoving() const { return _lerp || _isDragged || _callAfterRectTransformUpdate; }
  bool SnapsOn(Platform::Axis axis) const;

  void OnScrollValueChanged(Platform::Vector2 position);
  void OnBeginDrag(Platform::PointerEvent& event) override;
  void OnDrag(Platform::PointerEvent& event) override;
  void OnEndDrag(Platform::PointerEvent& event) override;
  void OnScroll(Platform::PointerEvent&) override { OnWheelTurnedEvent(); }
  void OnLateUpdate() override;
  void Describe(Platform::Fields& fields) override;

  Base::Event<> OnDragStartEvent;
  Base::Event<> OnWheelTurnedEvent;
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
  // Where its start is at that of the view, and where its end is at the other one.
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
  bool _neglectSomeChildren = false;  // those whose names begin with "__"
  bool _tryMoveSnapToViewportCenter = false;
  float _snapTime = 0.25F;
  int _virtualChildrenCount = 0;

  // At run time.
  std::vector<Stretch> _points;  // of the screens
  int _currentTarget = -1;
  Platform::Vector2 _target;  // normalized
  bool _lerp = false;
  float _currentSnapTime = 0;
  bool _isDragged = false;
  int _startTarget = 0;  // when the drag began
  float _swipeTimer = 0;
  float _startPosX = 0;
  bool _cachedInertia = false;
  Platform::Handle<Platform::GameObject> _centeredObject;
  Base::Callback<void()> _callAfterRectTransformUpdate;
};

}  // namespace Brannick::Ui
