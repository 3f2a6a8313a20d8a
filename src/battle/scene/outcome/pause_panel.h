#pragma once

#include "app/contract/panel_behaviour.h"
#include "battle/scene/screen/pause_config.h"

namespace Brannick::Model {
class Level;
}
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
  // Everything falls silent, or is heard again as the two others say.
  void OnClickSound();
  void OnClickResume();
  void OnClickLeave();
  void OnSystemBackButtonPressed() override;
  void OnPanelHide() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(VanticPausePanelConfig& config) override;

 private:
  void ShowLeaveCost(const Model::Level& level) const;
  void RestoreTime();
  void ShowSound() const;
  // Whoever switches music or sounds on wants to hear them.
  void LetSoundBeHeard() const;

  Platform::Handle<Ui::MultiSwitch> _sfxSwitch;
  Platform::Handle<Ui::MultiSwitch> _musicSwitch;
  Platform::Handle<Ui::MultiSwitch> _soundSwitch;
  Platform::Handle<Ui::MultiSwitch> _leaveSwitch;
  Platform::Handle<Ui::TextSetter> _levelLabel;
  Platform::Handle<Ui::TextSetter> _leaveCost;

  // At run time.
  bool _clickedOnButton = false;
  bool _isTimePaused = false;
};

}  // namespace Brannick::BattleScene
