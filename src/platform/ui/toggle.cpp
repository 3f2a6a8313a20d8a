#include "platform/ui/toggle.h"

#include <algorithm>

#include "platform/class_info.h"
#include "platform/ui/graphic.h"

namespace Platform {
namespace {

const Registered<ToggleGroup, Toggle> registered;

constexpr float kMarkFade = 0.1F;

}  // namespace

std::vector<Toggle*> ToggleGroup::Toggles() const {
  std::vector<Toggle*> toggles;
  for (const Handle<Toggle>& toggle : _toggles) {
    if (toggle) toggles.push_back(toggle.Get());
  }
  return toggles;
}

Toggle* ToggleGroup::ActiveToggle() const {
  for (Toggle* const toggle : Toggles()) {
    if (toggle->IsOn()) return toggle;
  }
  return nullptr;
}

bool ToggleGroup::HasAnotherOn(const Toggle& toggle) const {
  return std::ranges::any_of(
      Toggles(), [&](const Toggle* other) { return other != &toggle && other->IsOn(); });
}

void ToggleGroup::SetAllOff() {
  const bool allowed = std::exchange(_allowsNone, true);
  for (Toggle* const toggle : Toggles())
    toggle->SetIsOn(false);
  _allowsNone = allowed;
}

void ToggleGroup::Add(Toggle& toggle) {
  if (std::ranges::find(_toggles, &toggle) == _toggles.end()) _toggles.emplace_back(&toggle);
}

void ToggleGroup::Remove(Toggle& toggle) {
  std::erase(_toggles, &toggle);
}

void ToggleGroup::Describe(Fields& fields) {
  UiComponent::Describe(fields);
  fields(FIELDS(_allowsNone));
  fields.Call("SetAllOff", &ToggleGroup::SetAllOff);
}

ToggleGroup* Toggle::Group() const {
  return _group.Get();
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (_group) _group->Remove(*this);
  _group = group;
  if (!group || !IsActiveAndEnabled()) return;
  group->Add(*this);
  if (_isOn) TurnOthersOff();
}

Graphic* Toggle::Mark() const {
  return _mark.Get();
}

void Toggle::SetMark(Graphic* mark) {
  _mark = mark;
  ShowMark(true);
}

void Toggle::TurnOthersOff() {
  for (Toggle* const other : _group->Toggles()) {
    if (other != this) other->Set(false, true);
  }
}

void Toggle::Set(bool isOn, bool isReported) {
  if (_isOn == isOn) return;
  const bool isGrouped = _group && IsActiveAndEnabled();
  if (isGrouped && !isOn && !_group->AllowsNone() && !_group->HasAnotherOn(*this)) return;
  _isOn = isOn;
  if (isOn && isGrouped) TurnOthersOff();
  ShowMark(false);
  if (isReported) _onValueChanged(isOn);
}

void Toggle::ShowMark(bool isInstant) {
  if (_mark) _mark->CrossFadeAlpha(_isOn ? 1 : 0, isInstant ? 0 : kMarkFade, true);
}

void Toggle::OnPointerClick(PointerEvent&) {
  if (IsUsable()) SetIsOn(!_isOn);
}

void Toggle::OnEnabled() {
  Selectable::OnEnabled();
  SetGroup(Group());
  ShowMark(true);
}

void Toggle::OnDisabled() {
  if (_group) _group->Remove(*this);
  Selectable::OnDisabled();
}

void Toggle::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields(FIELDS(_isOn, _mark, _onValueChanged));
  fields.Optional(FIELDS(_group));
  fields.Call("SetIsOn", &Toggle::SetIsOn);
}

}  // namespace Platform
