#pragma once

#include "app/contract/panel_behaviour.h"
#include "platform/scene/handle.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {

class TextSetter;

// The player has no place left for a hero whom a battle may bring: four ways on.
class FullDeckPopup : public PanelOf<FullDeckPopupSetupConfig> {
 public:
  FullDeckPopup() : PanelOf({.IsFullScreen = false}) {}
  void OnUpgradeButtonClick();
  void OnAscendButtonClick();
  void OnIncreaseButtonClick();
  void OnFightAnywayButtonClick();
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(FullDeckPopupSetupConfig& config) override;

 private:
  void LeaveFor(PanelOpening opening);

  Platform::Handle<TextSetter> _capacity;
};

}  // namespace Brannick::Ui
