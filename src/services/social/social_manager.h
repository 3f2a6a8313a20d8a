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

// The player whom the game server knows by an account of the platform.
struct SocialAccountData {
  std::string Id;  // of the account
  std::string Name;
  std::string Token;  // logs the player in: never to be logged or shown
  uint16_t CampaignNo = 0;
  uint16_t TeamLevel = 0;
};

// Asks whether to go on as the player of the account.
struct PlayerRecoveryPopupConfig {
  static constexpr auto Screen = PanelType::PlayerRecoveryPopup;
  SocialAccountData AccountData;
  Base::Callback<void()> OnClose;
  Base::Callback<void(const SocialAccountData&)> OnRecover;
};

// Ties the player to his account of the platform, and brings him back from there on a new device.
class SocialManager final : public Ostrel::Vantic::ISocialLoginReceiver, public Base::Living {
 public:
  using SocialLoginManager = Ostrel::Vantic::SocialLoginManager;
  using ISocialLogin = Ostrel::Vantic::ISocialLogin;

  SocialManager(std::shared_ptr<Ostrel::Core::IOstrelLogger> logger, ServiceLocator& services);
  void Initialize(SocialLoginManager& login) { _login = &login; }
  // With the first screen.
  void Connect();

  SocialLoginManager* Login() const { return _login; }
  // Of whoever is signed in; nothing while that isn't known.
  const std::optional<SocialAccountData>& PlatformAccount() const { return _platformAccount; }
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> OnDataChanged;

  void SocialLoginUpdate(ISocialLogin& login) override { RequestAccount(login, false); }
  void ConnectCurrentPlayerToPlatformAccount();
  // When the account belongs to another player.
  void AskToSwitchAccount();
  void LoadPlatformAssignedPlayer();
  void SwitchToPlayer(const SocialAccountData& account);

  bool HasConnectedPlatformAccount() const;
  // Suggests to the player to protect what he has. The action follows in any case.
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
  std::set<std::string> _linkedAccounts;  // without being told to: once each
  bool _isAsking = false;                 // whether to go on as another player
  CampaignVictory _victory;
};

}  // namespace Brannick
