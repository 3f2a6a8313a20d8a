/*
 * Adds two things to the platform's buttons and toggles: a state display through OstrelTransition,
 * and long presses. Each state change goes first to the transition on the same object and then to
 * the platform's own handling. A press is timed from pointer down by OnUpdate, which emits the
 * begin event once; the release emits the matching end event. OnPointerClick then uses the same
 * time to decide whether the press was a tap.
 */
#include "framework/core/engine/ostrel_button.h"

#include <utility>

#include "framework/core/engine/ostrel_transition.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"

namespace Ostrel::Vantic {
namespace {

const Platform::Registered<OstrelButton, OstrelToggle, HoldableOstrelButton> registered;

void ShowOnTransition(const Platform::Selectable& control, Platform::SelectionState state,
                      bool isInstant) {
  auto* const transition = control.Object().Get<OstrelTransition>();
  if (!transition) return;
  transition->DoStateTransition(control.Colors(), control.AnimationTriggers(), state, isInstant);
}

}  // namespace

void OstrelButton::SetOnlyClickedAction(Platform::SceneEvent<>::Listener clickedCallback) {
  OnClick().RemoveAll();
  OnClick().Add(std::move(clickedCallback));
}

void OstrelButton::DoStateTransition(Platform::SelectionState state, bool isInstant) {
  ShowOnTransition(*this, state, isInstant);
  Button::DoStateTransition(state, isInstant);
}

// Enters Normal again if the group change leaves the button usable, so that it doesn't keep
// showing an earlier state.
void OstrelButton::OnGroupChanged() {
  Button::OnGroupChanged();
  if (IsUsable()) ChangeState(Platform::SelectionState::Normal);
}

void OstrelToggle::DoStateTransition(Platform::SelectionState state, bool isInstant) {
  ShowOnTransition(*this, state, isInstant);
  Toggle::DoStateTransition(state, isInstant);
}

void HoldableOstrelButton::Describe(Platform::Fields& fields) {
  OstrelButton::Describe(fields);
  fields(FIELDS(_tapTimeThreshold, _holdBeginEvent, _holdEndEvent));
}

// Resets the whole press, because the time and the emitted flag of the previous one are kept after
// its release.
void HoldableOstrelButton::OnPointerDown(Platform::PointerEvent& event) {
  OstrelButton::OnPointerDown(event);
  _timeHeld = 0;
  _isHeldDown = true;
  _emittedHoldBeginEvent = false;
}

void HoldableOstrelButton::OnUpdate() {
  if (!_isHeldDown) return;
  _timeHeld += Platform::Runtime::Current().Time().DeltaTime;
  // The limit itself belongs to neither side: with 0.5, a press of 0.4 is a click and 0.6 is a
  // hold, but exactly 0.5 is neither. If the button is unusable when the limit is passed, the
  // event waits until it is usable, provided that the press still lasts.
  if (_emittedHoldBeginEvent || _timeHeld <= _tapTimeThreshold || !IsUsable()) return;
  _emittedHoldBeginEvent = true;
  _holdBeginEvent();
}

void HoldableOstrelButton::OnPointerUp(Platform::PointerEvent& event) {
  OstrelButton::OnPointerUp(event);
  _isHeldDown = false;
  // An end event needs an earlier begin event, so short taps emit neither.
  if (_emittedHoldBeginEvent && IsUsable()) _holdEndEvent();
}

// Doesn't call the base handler, so that a long press can't get past the time check. `_timeHeld`
// must therefore survive OnPointerUp.
void HoldableOstrelButton::OnPointerClick(Platform::PointerEvent&) {
  if (IsUsable() && _timeHeld < _tapTimeThreshold) OnClick()();
}

// Ends the press, because a disabled button isn't told when the pointer is released.
void HoldableOstrelButton::OnDisabled() {
  OstrelButton::OnDisabled();
  _isHeldDown = false;
}

}  // namespace Ostrel::Vantic
