/*
 * Implements how switches store a state and pass it on. `BasicMultiSwitch` records the new state
 * and lets its subclass apply it through `SetStateInternal`, while the broadcasts forward it to a
 * list of switches. Both start at -1, which stands for no state.
 */
#include "ui/toolkit/switches/multi_switch.h"

#include "framework/services/device/device_info.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/switches/multi_switches.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<MultiSwitch, MultiSwitchBroadcast, MultiSwitchPlatformBroadcast>
    registered;
const Platform::DefaultClass<MultiSwitch, MultiSwitchGameObjectActive> defaultSwitch;

}  // namespace

std::string MultiSwitch::Reading() const {
  // The name counts only while the state is still the one it was recorded for. If an enumerator
  // set state 2 and a plain number then sets 5, this returns "5".
  const bool hasName = State() == _namedState && !_stateName.empty();
  return hasName ? std::string(_stateName) : std::to_string(State());
}

void MultiSwitch::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields.Call<MultiSwitch, void, int>("SetState", &MultiSwitch::SetState);
}

void BasicMultiSwitch::SetState(int value, Mode animationMode) {
  // Stored first, so `State` already returns the new value while the subclass applies it. Equal
  // values are passed on too; ignoring them is up to the subclass.
  const int oldValue = std::exchange(_state, value);
  SetStateInternal(oldValue, value, animationMode);
}

void BasicMultiSwitch::CustomAwake() {
  MultiSwitch::CustomAwake();
  // -1 as the default means that there is none. A state set before awaking is kept.
  if (_defaultValueOnAwake != -1 && _state == -1) {
    SetState(_defaultValueOnAwake, Mode::ForceInstant);
  }
}

void BasicMultiSwitch::Describe(Platform::Fields& fields) {
  MultiSwitch::Describe(fields);
  fields(FIELDS(_defaultValueOnAwake));
}

void MultiSwitchBroadcast::SetState(int value, Mode animationMode) {
  for (const auto& each : _switches) {
    if (each) each->SetState(value, animationMode);
  }
  _state = value;
}

void MultiSwitchBroadcast::Describe(Platform::Fields& fields) {
  MultiSwitch::Describe(fields);
  fields(FIELDS(_switches));
}

void MultiSwitchPlatformBroadcast::CustomAwake() {
  MultiSwitchBroadcast::CustomAwake();
  // The platform's numbers start at 1 and the states at 0. Unlike the default of
  // `BasicMultiSwitch`, this replaces a state set earlier.
  SetState(static_cast<int>(Ostrel::Vantic::DeviceInfo::Platform) - 1);
}

}  // namespace Brannick::Ui
