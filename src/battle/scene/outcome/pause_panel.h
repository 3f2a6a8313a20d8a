#pragma once

#include "app/contract/panel_behaviour.h"
#include "battle/scene/screen/pause_config.h"

namespace Brannick::Ui {
class MultiSwitch;
class TextSetter;
}  // namespace Brannick::Ui

namespace Brannick::BattleScene {

// Stops the game's time, for a moment or for good.
class VanticPausePanel : public PanelOf<VanticPausePanelConfig> {
 public:
  VanticPausePanel() : PanelOf({.IsFullScreen = false}) {}

  void ToggleMusic();
  void ToggleSounds();
  void OnClickResume();
  void OnClickLeave();
  void OnSystemBackButtonPressed() override;
  void OnPanelHide() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(VanticPausePanelConfig& config) override;

 private:
  void RestoreTime();

  Platform::Handle<Ui::MultiSwitch> _sfxSwitch;
  Platform::Handle<Ui::MultiSwitch> _musicSwitch;
  Platform::Handle<Ui::MultiSwitch> _leaveSwitch;
  Platform::Handle<Ui::TextSetter> _levelLabel;

  // At run time.
  bool _clickedOnButton = false;
  bool _isTimePaused = false;
};

}  // namespace Brannick::BattleScene
