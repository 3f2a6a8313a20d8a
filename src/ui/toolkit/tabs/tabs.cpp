#include "ui/toolkit/tabs/tabs.h"

#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<TabButton, TabButtonGeneric, TabInstance, TabInstanceGeneric,
                           TabsViewTabSet, TabsViewGenericTabSet, TabsViewButtonSet,
                           TabViewGenericButtonSet>
    registered;
const Platform::DefaultClass<TabInstance, TabInstanceGeneric> standardTab;
const Platform::DefaultClass<TabButton, TabButtonGeneric> standardButton;
const Platform::DefaultClass<TabsViewTabSet, TabsViewGenericTabSet> standardTabs;
const Platform::DefaultClass<TabsViewButtonSet, TabViewGenericButtonSet> standardButtons;

}  // namespace

void TabButton::SetIsSelected(bool isSelected) {
  _isSelected = isSelected;
  if (_isSelectedSwitch) _isSelectedSwitch->SetState(isSelected);
  if (isSelected) _buttonSelectedEvent();
}

void TabButton::OnButtonClicked() {
  ButtonClickedEvent.Invoke(Ostrel::Core::GenericEventArgs<TabButton*>(this));
}

void TabButton::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_isSelectedSwitch));
  fields(FIELDS(_buttonSelectedEvent));
  fields.SameObject(FIELDS(_button));
  fields.Press("OnButtonClicked", &TabButton::OnButtonClicked, _button);
}

void TabButtonGeneric::Describe(Platform::Fields& fields) {
  TabButton::Describe(fields);
  fields(FIELDS(_index));
}

void TabInstance::SetState(bool isVisible, bool isInstant) {
  using enum MultiSwitchAnimationMode;
  if (!_visibleSwitch) return TabRoot().SetActive(isVisible);
  _visibleSwitch->SetState(isVisible, isInstant ? ForceInstant : Default);
}

void TabInstance::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields.Optional(FIELDS(_visibleSwitch));
}

void TabInstanceGeneric::Describe(Platform::Fields& fields) {
  TabInstance::Describe(fields);
  fields(FIELDS(_index));
}

void TabsViewGenericTabSet::Describe(Platform::Fields& fields) {
  TabsViewTabSet::Describe(fields);
  fields.PerState(FIELDS(_tabs));
}

void TabViewGenericButtonSet::Describe(Platform::Fields& fields) {
  TabsViewButtonSet::Describe(fields);
  fields.PerState(FIELDS(_buttons));
}

}  // namespace Brannick::Ui
