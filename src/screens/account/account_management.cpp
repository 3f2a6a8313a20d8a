#include <utility>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "services/social/social_manager.h"
#include "ui/toolkit/heroes/hero_cards.h"
#include "ui/toolkit/labels/text_setter.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

// Links the player to his platform account, or loads the player who is linked to it. Each action is
// a button if it is possible, otherwise a text that says why not.
class AccountManagementPanel : public PanelBehaviour {
 public:
  AccountManagementPanel()
      : PanelBehaviour(Brannick::PanelType::AccountManagement, {.IsFullScreen = false}) {}

  void LoginToPlatform() {
    if (Social().Login()) Social().Login()->ForceLogin();
  }
  void AssignCurrentPlayerToPlatform() {
    auto& texts = *Services().Localization();
    Open(ConfirmationPopup::Config{
        .Title = texts.Translate("T_ASSIGN_PLAYER_CONFIRM"),
        .Text = texts.Translate("I_ASSIGN_PLAYER_CONFIRM"),
        .ResultCallback = ConfirmationPopup::IfRight(
            {this, [] { Social().ConnectCurrentPlayerToPlatformAccount(); }})});
  }
  void LoadAssignedPlayer() { Social().AskToSwitchAccount(); }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_loginPlatformButton, _loginPlatformInfo, _assignCurrentPlayerButton,
                  _assignCurrentPlayerInfo, _loadPlayerButton, _loadPlayerInfo));
    fields.Press("LoginToPlatform", &AccountManagementPanel::LoginToPlatform);
    fields.Press("AssignCurrentPlayerToPlatform",
                 &AccountManagementPanel::AssignCurrentPlayerToPlatform);
    fields.Press("LoadAssignedPlayer", &AccountManagementPanel::LoadAssignedPlayer);
  }

 protected:
  void Setup() override {
    SetupButtons();
    Social().OnDataChanged.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { SetupButtons(); }}, true);
  }

 private:
  static SocialManager& Social() { return *Services().SocialManager(); }

  void SetupButtons() {
    const auto login = Social().Login() ? Social().Login()->GetDefaultSocialLogin() : nullptr;
    const auto& account = Social().PlatformAccount();
    const bool isSignedIn = login && login->IsAuthenticated();
    const bool isOfOther = isSignedIn && account && !account->Token.empty() &&
                           account->Token != Services().LoginManager()->Token();
    const bool canAssign =
        isOfOther && !Services().DataRoot()->CurrentPlayer().IsAssignedToPlatformAccount();
    _loginPlatformButton->SetState(!isSignedIn);
    _loginPlatformInfo->SetState(isSignedIn);
    _assignCurrentPlayerButton->SetState(canAssign);
    _assignCurrentPlayerInfo->SetState(isSignedIn && !canAssign);
    _loadPlayerButton->SetState(isOfOther);
    _loadPlayerInfo->SetState(isSignedIn && !isOfOther);
  }

  Platform::Handle<MultiSwitch> _loginPlatformButton;
  Platform::Handle<MultiSwitch> _loginPlatformInfo;
  Platform::Handle<MultiSwitch> _assignCurrentPlayerButton;
  Platform::Handle<MultiSwitch> _assignCurrentPlayerInfo;
  Platform::Handle<MultiSwitch> _loadPlayerButton;
  Platform::Handle<MultiSwitch> _loadPlayerInfo;
};

// Asks whether to continue as the player who is linked to the platform account.
class PlayerRecoveryPopup : public PanelOf<PlayerRecoveryPopupConfig> {
 public:
  PlayerRecoveryPopup() : PanelOf({.IsFullScreen = false}) {}

  void RecoverPlayer() {
    const auto config = SetupConfig()->Find<PlayerRecoveryPopupConfig>();
    if (config && config->OnRecover) config->OnRecover(config->AccountData);
  }
  void Close() override {
    const auto config = SetupConfig()->Find<PlayerRecoveryPopupConfig>();
    const auto onClose = config ? std::exchange(config->OnClose, {}) : nullptr;
    PanelOf::Close();
    if (onClose) onClose();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_avatar, _stage, _question));
    fields.Press("RecoverPlayer", &PlayerRecoveryPopup::RecoverPlayer);
  }

 protected:
  void Setup(PlayerRecoveryPopupConfig& config) override {
    _avatar->Setup(config.AccountData.Name, 0);  // the account data has no avatar
    _stage->SetText({config.AccountData.CampaignNo});
    _question->SetText({config.AccountData.Name});
  }

 private:
  Platform::Handle<PlayerAvatarBehaviour> _avatar;
  Platform::Handle<TextSetter> _stage;
  Platform::Handle<TextSetter> _question;
};

const Platform::Registered<AccountManagementPanel, PlayerRecoveryPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
