#include "app/contract/audio.h"
#include "app/contract/opening_configs.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_profile.h"
#include "data/tables/player/player.h"
#include "data/tables/static/game_settings.h"
#include "model/player/seen_badges.h"
#include "model/texts/language_manager.h"
#include "net/contract/network_communicator.h"
#include "net/requests/behaviour_requests.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/support/support_desk.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/badges/collect_badge.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/screen/follow_tables.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// The player's name and avatar, audio, language, help and account.
class SettingsPanel : public PanelBehaviour {
 public:
  SettingsPanel() : PanelBehaviour(Brannick::PanelType::Settings, {.IsFullScreen = false}) {}

  // Both switches also turn audio on as a whole, since the pause menu of a battle may have muted
  // it.
  void ToggleMusic() {
    const bool isOn = !Services().LocalData()->MusicEnabled().Get();
    Services().AudioManager()->SetEnabled(true);
    Services().AudioManager()->SetMusicEnabled(isOn);
    _settingsMusicSwitch->SetState(isOn);
    Report("music", isOn);
  }
  void ToggleSounds() {
    const bool isOn = !Services().LocalData()->SoundEffectsEnabled().Get();
    Services().AudioManager()->SetEnabled(true);
    Services().AudioManager()->SetSoundsEffectsEnabled(isOn);
    _settingsSfxSwitch->SetState(isOn);
    Report("audio", isOn);
  }
  void ChooseLanguage() {
    if (!MayChooseLanguage()) return Toast("T_COMING_SOON");
    Open(Brannick::PanelType::ChooseLanguage);
  }
  void OnClickHelp() {
    if (Services().HelpshiftService()) Services().HelpshiftService()->ShowFAQ();
  }
  void ShowAccountManagement() { Open(Brannick::PanelType::AccountManagement); }
  void OnNameEditButtonPressed() { Open(HeroProfileCreationConfig{.CanBeCanceled = true}); }
  void EditAvatar() { Open(Brannick::PanelType::EditPlayerAvatar); }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_playerAvatar, _playerName, _playerIdText, _newAvatarBadge, _settingsMusicSwitch,
                  _settingsSfxSwitch, _languageChoiceEnabled));
    fields.Press("ToggleMusic", &SettingsPanel::ToggleMusic);
    fields.Press("ToggleSounds", &SettingsPanel::ToggleSounds);
    fields.Press("ChooseLanguage", &SettingsPanel::ChooseLanguage);
    fields.Press("OnClickHelp", &SettingsPanel::OnClickHelp);
    fields.Press("ShowAccountManagement", &SettingsPanel::ShowAccountManagement);
    fields.Press("OnNameEditButtonPressed", &SettingsPanel::OnNameEditButtonPressed);
    fields.Press("EditAvatar", &SettingsPanel::EditAvatar);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    FollowTables<Tables::GameSettings, Tables::Player>(*this, &SettingsPanel::Refresh);
  }
  void CustomStart() override {
    PanelBehaviour::CustomStart();
    const auto& services = Services();
    _settingsMusicSwitch->SetState(services.LocalData()->MusicEnabled().Get());
    _settingsSfxSwitch->SetState(services.LocalData()->SoundEffectsEnabled().Get());
    _playerIdText->SetText("#" + std::to_string(services.PlayerProfile()->PlayerID()));
    if (const BadgeActions* const actions = services.BadgeActions()) {
      const Model::SeenBadges* const seen = services.SeenBadges();
      _newAvatarBadge->Setup(CollectBadge::Config{
          .Events = actions->CollectionTabEvents(),
          .ExclamationDelegate = {seen, [seen] { return !seen->NewHeroesAvatars().empty(); }}});
    }
    Refresh();
  }

 private:
  static bool MayChooseLanguage() {
    return Services().DataRoot()->GameSettings().LanguageChoiceEnabled() != 0;
  }
  void Report(std::string_view setting, bool isOn) const {
    Services().NetworkCommunicatorBI()->SendRequest(
        std::make_shared<Net::ChangeSettingRequest>(LoginOf(Services()), setting, isOn));
  }
  void Refresh() const {
    _playerAvatar->Setup("");
    _playerName->SetText(Services().PlayerProfile()->DisplayName());
    _languageChoiceEnabled->SetState(MayChooseLanguage());
  }

  Platform::Handle<PlayerAvatarBehaviour> _playerAvatar;
  Platform::Handle<Platform::Label> _playerName;
  Platform::Handle<Platform::Label> _playerIdText;
  Platform::Handle<CollectBadge> _newAvatarBadge;
  Platform::Handle<MultiSwitch> _settingsMusicSwitch;
  Platform::Handle<MultiSwitch> _settingsSfxSwitch;
  Platform::Handle<MultiSwitch> _languageChoiceEnabled;
};

const Platform::Registered<SettingsPanel> registered;

}  // namespace
}  // namespace Brannick::Ui
