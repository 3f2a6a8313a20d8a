#pragma once

#include "base/event.h"
#include "platform/ui/scroll_view.h"

namespace Brannick::Ui {

class ScrollRectSnap;

// A scroll view inside other scroll views. It passes on drags in a direction in which it doesn't
// scroll itself, and turns of the mouse wheel when it has reached its end. Also reports when the
// content is pulled beyond its upper end.
class ScrollRectEx : public Platform::ScrollView {
 public:
  bool IsBeingDragged() const { return _isBeingDragged; }

  ScrollRectEx* GetParentScroll() const { return _parentScroll.Get(); }
  // This function and the next one set the parents to which this view passes the drags that it
  // doesn't use. After the first call, even with null, the view no longer looks for such parents
  // itself.
  void SetParentScroll(ScrollRectEx* parent);
  void SetParentSnap(ScrollRectSnap* parent);

  // For callers that move the view in every frame. Movements that are too short to be visible are
  // ignored.
  void SetNormalizedPositionFast(Platform::Vector2 position);
  void SetNormalizedPositionOptimized(float position, Platform::Axis axis);

  void OnBeginDrag(Platform::PointerEvent& event) override;
  void OnDrag(Platform::PointerEvent& event) override;
  void OnEndDrag(Platform::PointerEvent& event) override;
  void OnScroll(Platform::PointerEvent& event) override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;
  void Describe(Platform::Fields& fields) override;

  // Raised when the player turns the mouse wheel over this view.
  Base::Event<> OnWheelTurnedEvent;
  Base::Event<> OnPullStart;
  Base::Event<> OnPullEnd;

 private:
  template <class Drag>
  void PassOn(const Drag& drag) const;
  float Pull() const;
  ScrollView* FindOuter(Platform::Axis axis) const;

  Platform::Handle<ScrollRectEx> _parentScroll;
  Platform::Handle<ScrollRectSnap> _parentSnap;
  Platform::Handle<Platform::ScrollView> _parentWithNormalScroll;
  bool _disablePullUpdate = false;
  int _pullToUpdateOffset = 100;

  // Set at run time, not by layouts.
  bool _looksForParents = true;
  bool _isBeingDragged = false;
  bool _routeToParent = false;  // whether the current drag goes to the parents
  bool _pullInProgress = false;
};

}  // namespace Brannick::Ui
