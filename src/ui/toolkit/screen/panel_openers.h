#pragma once

#include "app/contract/main_screen.h"
#include "app/contract/scene_object.h"
#include "platform/scene/handle.h"

// Components for buttons that lead to other screens.
namespace Brannick::Ui {

class MultiSwitch;
class MultiSwitchBroadcast;

// Shows whether the player has unlocked a screen.
class AvailablePanelSwitch : public SceneObject {
 public:
  void Setup();
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  Platform::Handle<MultiSwitch> _switch;
  PanelType _panel = PanelType::Unknown;
  // Only used if `_panel` is the main screen.
  MainScreenType _mainScreenType = MainScreenType::Home;
};

class PanelOpener : public SceneObject {
 public:
  void OpenPanel() const;
  void Describe(Platform::Fields& fields) override;

 private:
  PanelType _panelToOpen = PanelType::MainScreen;
  MainScreenType _mainScreenToOpen = MainScreenType::Home;
};

// Like `PanelOpener`, but can't choose a tab of the main screen.
class PanelsManagerPanelSetter : public SceneObject {
 public:
  void ShowPanel() const;
  void Describe(Platform::Fields& fields) override;

 private:
  PanelType _panelToShow = PanelType::Unknown;
};

// Tells the player that he has no energy left, with a button that leads to the energy in the shop.
class NoEnergyPopup : public SceneObject {
 public:
  void Show();
  bool IsShown() const;
  void OnRefillButtonPressed();
  void OnExitButtonPressed();
  void Describe(Platform::Fields& fields) override;

 private:
  Platform::Handle<MultiSwitch> _noEnergyPopupActiveSwitch;
  Platform::Handle<MultiSwitchBroadcast> _navigateToShopBroadcast;
};

}  // namespace Brannick::Ui
