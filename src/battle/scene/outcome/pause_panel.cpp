/*
 * Opening the panel stops two clocks, the game's time scale and the battle's own timer, and the
 * resume and leave buttons set both going again before they close it. `_clickedOnButton` lets one
 * opening accept only one of these two buttons. `_isTimePaused` lets `RestoreTime` take effect
 * once per opening, although both the buttons and `OnPanelHide` call it. The sound buttons go to
 * the audio manager and touch neither clock.
 */
#include "app/contract/audio.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "app/contract/time_scale_wrapper.h"
#include "app/contract/tutorial_state.h"
#include "battle/scene/screen/level_name.h"
#include "battle/scene/screen/pause_config.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "framework/core/engine/gameplay_timer.h"
#include "model/levels/level.h"
#include "model/levels/levels.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "services/log/glog.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::BattleScene {
namespace {

// The pause screen of a battle. It stops the game's time until the player resumes or leaves the
// battle.
class VanticPausePanel : public PanelOf<VanticPausePanelConfig> {
 public:
  VanticPausePanel() : PanelOf({.IsFullScreen = false}) {}

  // These two functions also unmute the game, so that the player hears what the two settings allow.
  void ToggleMusic();
  void ToggleSounds();
  // Mutes the whole game, or unmutes it. The settings for music and sound effects stay as they are.
  void OnClickSound();
  void OnClickResume();
  void OnClickLeave();
  void OnSystemBackButtonPressed() override;
  void OnPanelHide() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void Setup(VanticPausePanelConfig& config) override;

 private:
  void RestoreTime();

  // `Setup` uses these four handles without a null check, so the layout must fill them all.
  Platform::Handle<Ui::MultiSwitch> _sfxSwitch;
  Platform::Handle<Ui::MultiSwitch> _musicSwitch;
  Platform::Handle<Ui::MultiSwitch> _leaveSwitch;
  Platform::Handle<Ui::TextSetter> _levelLabel;

  // Set at run time, not by layouts.
  bool _clickedOnButton = false;
  // True from `Setup` until the first `RestoreTime`.
  bool _isTimePaused = false;
};

const Platform::Registered<VanticPausePanel> registered;

}  // namespace

void VanticPausePanel::Setup(VanticPausePanelConfig& config) {
  auto& services = Services();
  _musicSwitch->SetState(services.LocalData()->MusicEnabled().Get());
  _sfxSwitch->SetState(services.LocalData()->SoundEffectsEnabled().Get());
  // Leaving is barred during the tutorial. `OnClickLeave` tests this again, so the switch only
  // shows it.
  _leaveSwitch->SetState(!IsTutorialActive(Services()));
  // The previous opening may have left this true, and resume and leave would then ignore every
  // click.
  _clickedOnButton = false;
  _isTimePaused = true;
  if (auto* const time = services.TimeScaleWrapper()) time->PauseTime();
  if (config.BattleTimer) config.BattleTimer->PauseTimer();
  const auto level = services.DataRoot()->Levels().TryGetLevel(config.LevelType, config.LevelNo);
  // The level is only needed for the label. By now the time is paused and the buttons are ready,
  // so the player can still resume or leave.
  if (!level) {
    GLog::Error("VanticPausePanel could not find level passed in config");
    return;
  }
  _levelLabel->SetText(NameOf(*level));
}

void VanticPausePanel::ToggleMusic() {
  // The new state comes from the stored setting, not from the switch. If music is stored as on,
  // `isOn` is false, the switch shows off and the audio manager receives false.
  const bool isOn = !Services().LocalData()->MusicEnabled().Get();
  _musicSwitch->SetState(isOn);
  auto* const audio = Services().AudioManager();
  if (!audio) return;
  audio->SetEnabled(true);
  audio->SetMusicEnabled(isOn);
}

void VanticPausePanel::OnClickSound() {
  // The two switches are not updated here, because they show the separate settings and not the
  // overall mute.
  if (auto* const audio = Services().AudioManager()) audio->SetEnabled(!audio->Enabled());
}

void VanticPausePanel::ToggleSounds() {
  const bool isOn = !Services().LocalData()->SoundEffectsEnabled().Get();
  _sfxSwitch->SetState(isOn);
  auto* const audio = Services().AudioManager();
  if (!audio) return;
  audio->SetEnabled(true);
  audio->SetSoundsEffectsEnabled(isOn);
}

void VanticPausePanel::RestoreTime() {
  auto* const time = Services().TimeScaleWrapper();
  // The exchange comes first, so the flag is cleared even without a time wrapper. After a click on
  // resume the flag goes from true to false, and the later call from `OnPanelHide` does nothing.
  if (std::exchange(_isTimePaused, false) && time) time->RestoreOriginalTimeScale();
}

void VanticPausePanel::OnClickResume() {
  // The exchange returns the old value: the first click gets false and goes on, a second one gets
  // true and stops here.
  if (std::exchange(_clickedOnButton, true)) return;
  RestoreTime();
  if (const auto& timer = OpenedWith().BattleTimer) timer->ResumeTimer();
  Close();
}

void VanticPausePanel::OnClickLeave() {
  // The tutorial test must come first. A refused leave then does not set the flag, and the resume
  // button still works.
  if (IsTutorialActive(Services()) || std::exchange(_clickedOnButton, true)) return;
  RestoreTime();
  // This is a copy, because the battle panel in it is still needed after this panel has closed.
  const auto config = OpenedWith();
  if (config.BattleTimer) {
    config.BattleTimer->ResumeTimer();
    config.BattleTimer->StopTimer();
  }
  Close();
  if (config.BattlePanel) config.BattlePanel->Close();
}

void VanticPausePanel::OnSystemBackButtonPressed() {
  // The back button counts as resume and shares its guard against double clicks. During the
  // tutorial it does nothing, while the resume button still works.
  if (!IsTutorialActive(Services())) OnClickResume();
}

// However the screen closes, the game's time must run again afterwards.
void VanticPausePanel::OnPanelHide() {
  PanelBehaviour::OnPanelHide();
  RestoreTime();
}

void VanticPausePanel::Describe(Platform::Fields& fields) {
  PanelOf::Describe(fields);
  fields(FIELDS(_sfxSwitch, _musicSwitch, _leaveSwitch, _levelLabel));
  fields.Press("ToggleMusic", &VanticPausePanel::ToggleMusic);
  fields.Press("ToggleSounds", &VanticPausePanel::ToggleSounds);
  fields.Press("OnClickSound", &VanticPausePanel::OnClickSound);
  fields.Press("OnClickResume", &VanticPausePanel::OnClickResume);
  fields.Press("OnClickLeave", &VanticPausePanel::OnClickLeave);
}

}  // namespace Brannick::BattleScene
