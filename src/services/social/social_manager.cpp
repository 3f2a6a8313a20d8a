/*
 * Matches the platform's account with the current player. A login update leads to RequestAccount,
 * whose answer fills _platformAccount in OnAccountReceived. If the account holds another player's
 * token, the player is asked once whether to switch; otherwise ConnectPlayer links the account
 * and, on success, requests it again. Alongside, loaded screens drive the reminder to protect the
 * account and the pausing of the tutorial.
 */
#include "services/social/social_manager.h"

#include <algorithm>
#include <utility>

#include "app/contract/input_blocker.h"
#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_instance.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorial_state.h"
#include "app/contract/tutorials.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/player/current_player.h"
#include "model/texts/localization.h"
#include "net/requests/start_requests.h"
#include "ui/toolkit/popups/confirmation_popup.h"

namespace Brannick {
namespace {

using Ostrel::Vantic::ISocialLogin;

constexpr const char* GOOGLE_PLAY_TAG = "android_id";

// Returns the name that the server uses for this kind of account. Empty if the server doesn't know
// the kind.
std::string TagOf(const ISocialLogin& login) {
  const std::string type = login.Type();
  return type == "GooglePlay" || type == "Mock" ? GOOGLE_PLAY_TAG : "";
}

// Both parts are needed for a request: an account id, and a kind of account that has a tag.
bool HasIdentifier(const ISocialLogin& login) {
  return !login.GetIdentifier().empty() && !TagOf(login).empty();
}

}  // namespace

SocialManager::SocialManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger,
                             ServiceLocator& services)
    : _services(services), _logger(std::move(logger), "SOCIAL") {}

// Listens to screens even if no login was set, so the reminder also reaches players without one.
void SocialManager::Connect() {
  FollowPanels();
  if (_login) _login->TryLogin();
}

void SocialManager::SetWaiting(bool isWaiting) const {
  auto* const panels = _services.PanelsManager();
  auto* const blocker = panels ? panels->InputBlocker() : nullptr;
  if (blocker) isWaiting ? blocker->BlockNetwork(*this) : blocker->Unblock(*this);
}

void SocialManager::RequestAccount(ISocialLogin& login, bool isWaiting) {
  if (!HasIdentifier(login)) return;
  // Until the answer arrives the account counts as unknown, so IsOfOtherPlayer and
  // HasConnectedPlatformAccount both return false and nobody can switch to outdated data.
  _platformAccount.reset();
  if (isWaiting) SetWaiting(true);
  Send<Net::GetTokenForPlatformIdRequest>(_services, this, TagOf(login), login.GetIdentifier())
      .Finally([this, isWaiting] {
        if (isWaiting) SetWaiting(false);
      })
      .Then([this, type = login.Type()](const FlatBuffersNetworkResponse& answer) {
        // The login is looked up again by its type instead of keeping a reference to it during the
        // request. If it is gone by then, the answer is dropped.
        const auto known = _login ? _login->GetSocialLogin(type) : nullptr;
        if (known) OnAccountReceived(*known, answer);
      })
      // If the request fails, it stays unknown whether the account has a player.
      .Else([this] { OnDataChanged.Invoke({}); });
}

void SocialManager::OnAccountReceived(ISocialLogin& login,
                                      const FlatBuffersNetworkResponse& answer) {
  SocialAccountData account{.Id = login.GetIdentifier()};
  // Without a preview in the answer, the token stays empty. That means no player is linked to the
  // account yet, and the code below goes on to link the current one.
  if (answer.WasTypeUpdated<Tables::PlayerPreview>()) {
    const Tables::PlayerPreview& player = _services.DataRoot()->PlayerPreview();
    account.Name = player.Name().value_or("");
    account.Token = player.Token().value_or("");
    account.CampaignNo = player.CampaignNo();
    account.TeamLevel = player.TeamLevel();
  }
  _platformAccount = account;
  OnDataChanged.Invoke({});
  // Must come after _platformAccount is set, because it decides by that data whether to keep
  // listening.
  FollowPanels();
  if (IsOfOtherPlayer()) {
    if (!WasAsked(account.Id)) return AskToSwitchAccount();
    return _logger.Info("already asked about this id, skipping");  // the id itself is secret
  }
  // The account no longer belongs to another player, so its id is forgotten. If that changes
  // later, the question is asked again.
  auto& asked = _services.LocalData()->SocialLoginIdsAsked();
  auto ids = asked.Get();
  if (ids.erase(account.Id) > 0) asked.Set(ids);
  // The answer to ConnectPlayer calls this function again, so ConnectPlayer is only called once for
  // each account.
  const bool isFirst = _linkedAccounts.insert(account.Id).second;
  if (!isFirst || !ConnectPlayer(login, false)) _logger.Info("same login, no need to update");
}

bool SocialManager::IsOfOtherPlayer() const {
  return _platformAccount && !_platformAccount->Token.empty() &&
         _platformAccount->Token != _services.LoginManager()->Token();
}

bool SocialManager::WasAsked(const std::string& id) const {
  return _services.LocalData()->SocialLoginIdsAsked().Get().contains(id);
}

// Returns whether a request was sent, not whether the link succeeded. The new link only becomes
// visible here through the account request that follows a success.
bool SocialManager::ConnectPlayer(ISocialLogin& login, bool isWaiting) {
  if (!HasIdentifier(login) || _services.DataRoot()->CurrentPlayer().Get().IsAndroidId()) {
    return false;
  }
  if (isWaiting) SetWaiting(true);
  Send<Net::PlayerSetPlatformIdRequest>(_services, this, TagOf(login), login.GetIdentifier())
      .Finally([this, isWaiting] {
        if (isWaiting) SetWaiting(false);
      })
      .Then([this, isWaiting, type = login.Type()] {
        const auto known = _login ? _login->GetSocialLogin(type) : nullptr;
        if (known) RequestAccount(*known, isWaiting);
      });
  return true;
}

void SocialManager::ConnectCurrentPlayerToPlatformAccount() {
  const auto login = _login ? _login->GetDefaultSocialLogin() : nullptr;
  // Ignores _linkedAccounts, so the player can try again after an automatic attempt, and blocks
  // the input while waiting.
  if (login) ConnectPlayer(*login, true);
}

void SocialManager::AskToSwitchAccount() {
  if (!IsOfOtherPlayer() || !_services.PanelsManager()) return;
  if (_services.TutorialManager()) _services.TutorialManager()->Pause();
  _isAsking = true;
  // The id is copied into the callback, because a new account request may reset _platformAccount
  // while the popup is open.
  const Base::Callback<void()> remember(this, [this, id = _platformAccount->Id] {
    auto& asked = _services.LocalData()->SocialLoginIdsAsked();
    auto ids = asked.Get();
    ids.insert(id);
    asked.Set(ids);
    _isAsking = false;
    if (_services.TutorialManager()) _services.TutorialManager()->Resume();
  });
  const Base::Callback<void(const SocialAccountData& account)> change(
      this, [this](const SocialAccountData& account) { SwitchToPlayer(account); });
  _services.PanelsManager()->Open(PlayerRecoveryPopupConfig{
      .AccountData = *_platformAccount, .OnClose = remember, .OnRecover = change});
}

// Pauses the tutorial while the player sees the question whether to switch to another player. If
// another screen covers the question, the tutorial continues there.
void SocialManager::HoldLesson() const {
  auto* const lessons = _services.TutorialManager();
  if (!_isAsking || !lessons) return;
  const bool isSeen = _services.PanelsManager()->IsVisible(PanelType::PlayerRecoveryPopup);
  isSeen ? lessons->Pause() : lessons->Resume();
}

void SocialManager::LoadPlatformAssignedPlayer() {
  if (IsOfOtherPlayer()) SwitchToPlayer(*_platformAccount);
}

void SocialManager::SwitchToPlayer(const SocialAccountData& account) {
  // The current player's own token changes nothing, so no new login is started.
  if (account.Token == _services.LoginManager()->Token()) return;
  _services.LoginManager()->ChangeLogin(account.Token, _services.LocalData()->ServerType().Get());
}

// A login alone isn't enough: the account's token must also be the current player's, and the
// player's own data must show the link.
bool SocialManager::HasConnectedPlatformAccount() const {
  const auto login = _login ? _login->GetDefaultSocialLogin() : nullptr;
  return login && login->IsAuthenticated() && _platformAccount &&
         !_platformAccount->Token.empty() && !IsOfOtherPlayer() &&
         _services.DataRoot()->CurrentPlayer().IsAssignedToPlatformAccount();
}

// Listens for opened screens, in order to remind the player to protect his account. Stops this once
// the account is connected.
void SocialManager::FollowPanels() {
  if (!_services.PanelsManager()) return;
  auto& loaded = _services.PanelsManager()->PanelLoaded;
  if (HasConnectedPlatformAccount()) {
    loaded.Unsubscribe({this, &SocialManager::OnPanelLoaded});
  } else {
    loaded.SubscribeOnceAsWeak({this, &SocialManager::OnPanelLoaded});
  }
}

// After some victories, reminds the player that his account isn't protected.
void SocialManager::OnPanelLoaded(const IPanelsManager::PanelLoadedEventArgs& args) {
  HoldLesson();
  _victory.Follow(*args.LoadedPanel);
  if (args.LoadedPanel->Type() != PanelType::MainScreen) return;
  // Takes the victory and clears it in one step, so a later return to the main screen doesn't
  // remind again for the same win.
  const auto level = std::exchange(_victory, {}).Level();
  const int every =
      std::max<int>(5, _services.DataRoot()->GameSettings().AccountConnectCampaignNo());
  if (level && *level % every == 0 && !IsTutorialActive(_services) &&
      !HasConnectedPlatformAccount()) {
    AskForAccountConnect({});
  }
}

void SocialManager::AskForAccountConnect(Base::Callback<void()> onAsked) {
  // Without a screen manager nothing can be asked, but the caller still has to go on, so the
  // callback runs at once.
  if (!_services.PanelsManager()) return onAsked();
  using Ui::ConfirmationPopup;
  auto& texts = *_services.Localization();
  _services.PanelsManager()->Open(ConfirmationPopup::Config{
      .Title = texts.Translate("T_PROTECT_ACCOUNT"),
      .Text = texts.Translate("I_PROTECT_ACCOUNT"),
      .ResultCallback = {this,
                         [this, onAsked = std::move(onAsked)](ConfirmationPopup::Result result) {
                           // Only the right button leads to the account screen. The callback runs
                           // after either answer, and by then that screen has already been
                           // requested.
                           if (result == ConfirmationPopup::Result::RightButtonClicked) {
                             _services.PanelsManager()->Open(PanelType::AccountManagement);
                           }
                           onAsked();
                         }}});
}

}  // namespace Brannick
