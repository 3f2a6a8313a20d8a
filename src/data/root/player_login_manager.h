#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "app/contract/game_response.h"
#include "base/callback.h"
#include "base/liveness.h"
#include "data/root/network_settings.h"
#include "net/requests/api_request.h"

namespace Ostrel::Analytics {
class DeepLinkProvider;
}

namespace Brannick::Data {

class DataUpdatedEventArgs;

// What the login reads of services above it.
struct LoginHooks {
  // Whether the last run ended in a crash that nobody has reported yet, and what notification
  // opened the game; asking forgets both.
  Base::Callback<bool()> TakeCrashFlag;
  Base::Callback<std::string()> TakeStartNotification;
  // Whoever keeps the token out of what he writes.
  Base::Callback<void(const std::string& token)> OnTokenKnown;
  // Once the player is logged in.
  Base::Callback<void()> OnLoggedIn;
  // Static data that a developer tries out.
  Base::Callback<std::vector<std::string>()> Drafts;
};

// Owns the player's token, which is all that the server knows him by, and logs him in at each
// start.
class PlayerLoginManager final : public Net::ILogin, public Base::Living {
 public:
  PlayerLoginManager(ServiceLocator& services, LoginHooks hooks);

  // Creates a player when there is none yet, announces the client to the server, and calls back
  // when all data is there.
  void StartLoginProcedure(Base::Callback<void()> finished);
  bool IsLoggedIn() const { return _isLoggedIn; }

  // Never to be logged or shown.
  std::string Token() const;
  bool HasToken() const { return !Token().empty(); }
  // The same without a look at the device.
  const std::string& CachedToken() const { return _cachedToken; }
  Net::GenericData GetGenericData() const override;

  // Leaves the present player and starts the game anew as another one.
  void ChangeLogin(const std::string& token, ServerType serverType);

  // By which the player came to the game.
  void SetDeepLinkProvider(std::shared_ptr<Ostrel::Analytics::DeepLinkProvider> links) {
    _deepLinkProvider = std::move(links);
  }
  // Of the friend who has invited him; empty for none.
  const std::string& InviteCode() const { return _inviteCode; }
  void SetInviteCode(std::string inviteCode) { _inviteCode = std::move(inviteCode); }

 private:
  bool IsOffline() const;
  void InitializeClient(const Base::Callback<void()>& finished);
  bool ReloadIfRefused(const FlatBuffersNetworkResponse& response) const;
  void OnInitialized(const Base::Callback<void()>& finished);
  void RememberLogin() const;
  void SaveToken(const std::string& token);
  void DataUpdated();

  ServiceLocator& _services;
  const LoginHooks _hooks;
  std::string _cachedToken;
  std::string _inviteCode;
  std::shared_ptr<Ostrel::Analytics::DeepLinkProvider> _deepLinkProvider;
  bool _isLoggedIn = false;
};

}  // namespace Brannick::Data
