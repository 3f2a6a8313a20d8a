#include "platform/ui/toggle.h"

#include "platform/audio/audio.h"
#include "platform/fields/class_info.h"
#include "platform/theme/theme.h"
#include "platform/ui/graphic.h"

namespace Platform {
namespace {

const Registered<Toggle> registered;

constexpr float kMarkFade = 0.1F;

}  // namespace

void Toggle::Set(bool isOn, bool isReported) {
  if (_isOn == isOn) return;
  _isOn = isOn;
  ShowMark(false);
  if (isReported) _onValueChanged(isOn);
}

void Toggle::ShowMark(bool isInstant) {
  if (_mark) _mark->CrossFadeAlpha(_isOn ? 1 : 0, isInstant ? 0 : kMarkFade, true);
}

std::string Toggle::Reading() const {
  return IsInteractable() ? _isOn ? "on" : "off" : Selectable::Reading();
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (!IsUsable()) return;
  const Theme& theme = Theme::Current();
  PlayUnattended(_isOn ? theme.SwitchOffSound : theme.SwitchSound);
  SetIsOn(!_isOn);
}

void Toggle::OnEnabled() {
  Selectable::OnEnabled();
  ShowMark(true);
}

void Toggle::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_isOn, _mark, _onValueChanged));
  fields.Call("SetIsOn", &Toggle::SetIsOn);
}

}  // namespace Platform
