#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "app/contract/forward.h"
#include "app/contract/panel_config.h"
#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "framework/core/events/weak_event.h"
#include "framework/core/log/logger.h"
#include "framework/services/device/social_login_manager.h"
#include "services/social/campaign_victory.h"

namespace Brannick {

// The player that the game server has linked to an account of the platform.
struct SocialAccountData {
  std::string Id;  // of the account
  std::string Name;
  std::string Token;  // logs the player in: never to be logged or shown
  uint16_t CampaignNo = 0;
  uint16_t TeamLevel = 0;
};

// Asks whether to continue as the player that is linked to the account.
struct PlayerRecoveryPopupConfig {
  static constexpr auto Screen = PanelType::PlayerRecoveryPopup;
  SocialAccountData AccountData;
  Base::Callback<void()> OnClose;
  Base::Callback<void(const SocialAccountData&)> OnRecover;
};

// Links the player to his account of the platform, and restores him from there on a new device.
class SocialManager final : public Ostrel::Vantic::ISocialLoginReceiver, public Base::Living {
 public:
  using SocialLoginManager = Ostrel::Vantic::SocialLoginManager;
  using ISocialLogin = Ostrel::Vantic::ISocialLogin;

  SocialManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger, ServiceLocator& services);
  void Initialize(SocialLoginManager& login) { _login = &login; }
  // Called when the first screen opens.
  void Connect();

  SocialLoginManager* Login() const { return _login; }
  // The data of the account that is signed in. Empty while it isn't known.
  const std::optional<SocialAccountData>& PlatformAccount() const { return _platformAccount; }
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> OnDataChanged;

  void SocialLoginUpdate(ISocialLogin& login) override { RequestAccount(login, false); }
  void ConnectCurrentPlayerToPlatformAccount();
  // Does nothing unless the platform's account belongs to another player.
  void AskToSwitchAccount();
  void LoadPlatformAssignedPlayer();
  void SwitchToPlayer(const SocialAccountData& account);

  bool HasConnectedPlatformAccount() const;
  // Suggests that the player should protect his account. `onAsked` is called in any case.
  void AskForAccountConnect(Base::Callback<void()> onAsked);

 private:
  void RequestAccount(ISocialLogin& login, bool isWaiting);
  void OnAccountReceived(ISocialLogin& login, const FlatBuffersNetworkResponse& answer);
  bool ConnectPlayer(ISocialLogin& login, bool isWaiting);
  void SetWaiting(bool isWaiting) const;
  bool IsOfOtherPlayer() const;
  bool WasAsked(const std::string& id) const;
  void FollowPanels();
  void HoldLesson() const;
  void OnPanelLoaded(const IPanelsManager::PanelLoadedEventArgs& args);

  ServiceLocator& _services;
  Ostrel::Core::OstrelLoggerWrapper _logger;
  SocialLoginManager* _login = nullptr;
  std::optional<SocialAccountData> _platformAccount;
  std::set<std::string> _linkedAccounts;  // ids; each account is linked automatically only once
  bool _isAsking = false;                 // the question about switching players is open
  CampaignVictory _victory;
};

}  // namespace Brannick
