/*
 * Shows the time left until a server timestamp and calls an action when it runs out. `SetTimer`
 * shows the label and starts a routine that calls `Update` about once a second. Each update
 * computes the time anew from the server clock, so late ticks don't add up to an error. A normal
 * timer finishes in `OnTimerEnded`; one that may be negative calls its action and goes on ticking.
 */
#include "ui/toolkit/labels/generic_timer_behaviour.h"

#include <algorithm>
#include <cmath>

#include "app/contract/service_locator.h"
#include "data/root/projected_server_time.h"
#include "framework/core/threading/coroutine_runner.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<GenericTimerBehaviour> registered;

constexpr int32_t kShownUnits = 2;
// In seconds. Makes any time from the server fit into an integer.
constexpr double kLongestTime = 1e15;

}  // namespace

int64_t GenericTimerBehaviour::GetSecondsLeft() const {
  const auto* const services = ServiceLocator();
  if (!services || !services->ProjectedServerTime()) return 0;
  // Rounds up, so that 0.2 seconds left still count as 1 and the result reaches 0 only when the
  // end has come.
  const double left = std::ceil(_endTimestamp - services->ProjectedServerTime()->Now());
  // `std::clamp` would let a NaN through, and its conversion to an integer is undefined.
  if (std::isnan(left)) return 0;
  return static_cast<int64_t>(std::clamp(left, _canBeNegative ? -kLongestTime : 0, kLongestTime));
}

std::string GenericTimerBehaviour::GetTimerText() const {
  const auto* const services = ServiceLocator();
  if (!services || !services->StringFormatter()) return "";
  return services->StringFormatter()->FormatToHumanReadable(std::chrono::seconds(GetSecondsLeft()),
                                                            kShownUnits, _timerFormats);
}

void GenericTimerBehaviour::SetTimer(double endTimestamp, Action timerEndedAction) {
  _endTimestamp = endTimestamp;
  _wasSet = true;
  // Replaced before the check below, so a time that has already passed calls the new action. An
  // old action that is still waiting is dropped without a call.
  _timerEndedAction = std::move(timerEndedAction);
  const bool isOver = GetSecondsLeft() < 1;
  if (isOver && !_canBeNegative) return OnTimerEnded();
  ShowTimer();
  if (isOver) CallEndAction();
  StartTicking();
}

// Uses the game's coroutine runner, because a screen's own routines stop while it is hidden.
void GenericTimerBehaviour::StartTicking() {
  const auto* const services = ServiceLocator();
  // A routine that is already running is kept, since its next update reads the new
  // `_endTimestamp`.
  if (_ticking.IsRunning() || !services || !services->CoroutineRunner()) return;
  _ticking = services->CoroutineRunner()->Run(Tick(this));
}

Platform::Routine GenericTimerBehaviour::Tick(Handle timer) {
  // The handle is tested before each update because the routine belongs to the game's runner, not
  // to this component.
  while (timer && timer->Update())
    co_await Platform::WaitRealSeconds(1);
}

// Returns false if the timer has ended, so that `Tick` ends, too.
bool GenericTimerBehaviour::Update() {
  const bool isOver = GetSecondsLeft() <= 0;
  if (isOver && !_canBeNegative) {
    OnTimerEnded();
    return false;
  }
  UpdateTimerText();
  if (isOver) CallEndAction();
  return true;
}

void GenericTimerBehaviour::OnTimerEnded() {
  HideTimer();
  // All state is cleared before the action is called. If the action sets the timer again, the new
  // state isn't overwritten, and `StartTicking` finds no running routine.
  _wasSet = false;
  std::exchange(_ticking, {}).Stop();
  CallEndAction();
}

// Calls the action only once. It may set the timer again, with a new action, or destroy this
// component.
void GenericTimerBehaviour::CallEndAction() {
  if (const Action action = std::exchange(_timerEndedAction, {})) action();
}

void GenericTimerBehaviour::ShowTimer() {
  _isShown = true;
  // State 0 stands for a visible timer, state 1 for a hidden one.
  if (_timerLabelMultiSwitch) _timerLabelMultiSwitch->SetState(0);
  UpdateTimerText();
}

void GenericTimerBehaviour::HideTimer() {
  _isShown = false;
  if (_timerLabelMultiSwitch) _timerLabelMultiSwitch->SetState(1);
  if (_timerText) _timerText->SetText("");
  if (_timerTextSetter) _timerTextSetter->SetText("");
}

void GenericTimerBehaviour::UpdateTimerText() const {
  // The routine goes on after `HideTimer`, so without this check the next tick would bring the
  // text back.
  if (!_isShown) return;
  const std::string text = GetTimerText();
  if (_timerText) _timerText->SetText(text);
  if (_timerTextSetter) _timerTextSetter->SetText(text);
}

void GenericTimerBehaviour::CustomAwake() {
  SceneObject::CustomAwake();
  // `SetTimer` may have been called before this, and its text must then stay.
  if (!_wasSet) HideTimer();
}

void GenericTimerBehaviour::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  if (!_wasSet) return;
  GetSecondsLeft() < 1 ? OnTimerEnded() : StartTicking();
}

void GenericTimerBehaviour::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.SameObject(FIELDS(_timerText));
  fields.Optional(FIELDS(_timerLabelMultiSwitch, _timerTextSetter));
  fields(FIELDS(_canBeNegative, _timerFormats));
}

}  // namespace Brannick::Ui
