#include "ui/toolkit/screen/panel_openers.h"

#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/player/current_player.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<AvailablePanelSwitch, PanelOpener, PanelsManagerPanelSetter,
                           NoEnergyPopup>
    registered;

}  // namespace

void AvailablePanelSwitch::CustomAwake() {
  SceneObject::CustomAwake();
  const auto& services = Services();
  const auto setup = [this](const auto&) { Setup(); };
  services.PanelsManager()->PanelsOpenGuard().FlagsUpdated.SubscribeOnceAsWeak({this, setup}, true);
  services.DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, setup}, true);
}

void AvailablePanelSwitch::CustomOnEnable() {
  SceneObject::CustomOnEnable();
  Setup();
}

void AvailablePanelSwitch::Setup() {
  if (_panel == PanelType::Unknown || _panel == PanelType::Other) return;
  IPanelsOpenGuard& guard = Services().PanelsManager()->PanelsOpenGuard();
  const bool isLocked = _panel == PanelType::MainScreen
                            ? guard.IsPanelTabLocked(_panel, _mainScreenType)
                            : guard.IsPanelLocked(_panel, false);
  _switch->SetState(!isLocked);
}

void AvailablePanelSwitch::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_switch, _panel, _mainScreenType));
}

void PanelOpener::OpenPanel() const {
  if (_panelToOpen != PanelType::MainScreen) return Open(_panelToOpen);
  Open(MainScreenTabToOpenSetupConfig{_mainScreenToOpen});
}

void PanelOpener::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_panelToOpen, _mainScreenToOpen));
  fields.Call("OpenPanel", &PanelOpener::OpenPanel);
}

void PanelsManagerPanelSetter::ShowPanel() const {
  Open(_panelToShow);
}

void PanelsManagerPanelSetter::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_panelToShow));
  fields.Call("ShowPanel", &PanelsManagerPanelSetter::ShowPanel);
}

void NoEnergyPopup::Show() {
  _noEnergyPopupActiveSwitch->SetState(1);
}

bool NoEnergyPopup::IsShown() const {
  return _noEnergyPopupActiveSwitch->State() == 1;
}

void NoEnergyPopup::OnRefillButtonPressed() {
  if (_navigateToShopBroadcast) _navigateToShopBroadcast->SetState(0);
  Open(MainScreenTabToOpenSetupConfig{MainScreenType::Shop});
}

void NoEnergyPopup::OnExitButtonPressed() {
  _noEnergyPopupActiveSwitch->SetState(0);
}

void NoEnergyPopup::Describe(Platform::Fields& fields) {
  SceneObject::Describe(fields);
  fields(FIELDS(_noEnergyPopupActiveSwitch));
  fields.Optional(FIELDS(_navigateToShopBroadcast));
  fields.Press("OnRefillButtonPressed", &NoEnergyPopup::OnRefillButtonPressed);
  fields.Press("OnExitButtonPressed", &NoEnergyPopup::OnExitButtonPressed);
}

}  // namespace Brannick::Ui
