#pragma once

#include "base/event.h"
#include "platform/ui/scroll_view.h"

namespace Brannick::Ui {

class ScrollRectSnap;

// A scroll view within others: a drag that mostly goes where this one can't scroll, or has nothing
// more to show, is theirs. It also tells when its content is pulled beyond the end.
class ScrollRectEx : public Platform::ScrollView {
 public:
  bool IsBeingDragged() const { return _isBeingDragged; }

  ScrollRectEx* GetParentScroll() const { return _parentScroll.Get(); }
  // From then on null means that nobody gets what this one has no use for.
  void SetParentScroll(ScrollRectEx* parent);
  void SetParentSnap(ScrollRectSnap* parent);

  // For those who move it in every frame: ways too short to be seen are left out.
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

  // At run time.
  bool _looksForParents = true;
  bool _isBeingDragged = false;
  bool _routeToParent = false;  // the drag at hand
  bool _pullInProgress = false;
};

}  // namespace Brannick::Ui
