/*
 * Advances a snapping scroll view on a timer. `CustomStart` subscribes to the panel's events and
 * chooses the direction and the first screen. The panel events only change `_canAnimate`;
 * `OnUpdate` checks it, counts the time and calls `Move` when the interval is over. `Move` relies
 * on `OnUpdate` having checked `_snap`.
 */
#include "ui/toolkit/scrolling/scroll_snap_animation.h"

#include "app/contract/panel_instance.h"
#include "app/contract/service_locator.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/scrolling/scroll_rect_ex.h"
#include "ui/toolkit/scrolling/scroll_rect_snap.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ScrollSnapAnimation> registered;

}  // namespace

void ScrollSnapAnimation::CustomStart() {
  SceneObject::CustomStart();
  FollowPanel();
  Platform::Random& random = Platform::Host::Current().Random();
  _forwardDirection = !_randomiseDirection || random.Range(0.0F, 1.0F) > 0.5F;
  const int screens = _snap ? _snap->GetScreensCount() : 0;
  // With fewer than two screens, the upper bound would be below the lower bound of 1.
  if (screens > 1 && _randomiseInitialItem) _snap->Snap(random.Range(1, screens - 1), true);
}

void ScrollSnapAnimation::FollowPanel() {
  // Without a panel nothing changes `_canAnimate`, so it stays true and the view keeps moving.
  if (!_panel) return;
  _panel->PanelHideEvent.SubscribeOnceAsWeak({this, &ScrollSnapAnimation::OnPanelHide});
  _panel->PanelShowEvent.SubscribeOnceAsWeak({this, &ScrollSnapAnimation::OnPanelShow});
  Services().PanelsManager()->PanelLoaded.SubscribeOnceAsWeak(
      {this, &ScrollSnapAnimation::OnPanelLoaded}, true);
}

void ScrollSnapAnimation::OnPanelLoaded(const IPanelsManager::PanelLoadedEventArgs& args) {
  // This is called for other panels too: when one of them is loaded, the animation stops until
  // this panel is shown or loaded again.
  _canAnimate = args.LoadedPanel && _panel == args.LoadedPanel->PanelBehaviour();
}

void ScrollSnapAnimation::OnUpdate() {
  if (!_canAnimate || !_snap) return;
  _timer += static_cast<float>(Platform::Runtime::Current().Time().DeltaTime);
  // Starts the interval again in each frame of a drag, so the player gets the full time after
  // letting go.
  if (_scroll && _scroll->IsBeingDragged()) _timer = 0;
  if (_timer < _secondsPerItem) return;
  // Drops the excess instead of carrying it over, so a long frame causes one move and not several.
  _timer = 0;
  Move();
}

void ScrollSnapAnimation::Move() {
  const int last = _snap->GetScreensCount() - 1;
  if (last < 1) return;
  const int current = _snap->CurrentTarget();
  // Content that isn't looped goes back to the other end: four screens run 0, 1, 2, 3, 0 forwards
  // and 3, 2, 1, 0, 3 backwards. For looped content, going past the end is left to `_snap`.
  if (!_loopedContent && current == (_forwardDirection ? last : 0)) {
    _snap->Snap(_forwardDirection ? 0 : last, true);
  } else if (_forwardDirection) {
    _snap->NextTarget();
  } else {
    _snap->PreviousTarget();
  }
}

void ScrollSnapAnimation::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_secondsPerItem, _randomiseDirection, _loopedContent, _randomiseInitialItem));
  fields.SameObject(FIELDS(_scroll, _snap));
  fields.Above(FIELDS(_panel));
}

}  // namespace Brannick::Ui
