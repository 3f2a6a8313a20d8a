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

// Callbacks into services of higher layers.
struct LoginHooks {
  // Returns whether the last run ended in a crash that hasn't been reported yet. Returns true only
  // once.
  Base::Callback<bool()> TakeCrashFlag;
  // Returns the notification that opened the game, but only once.
  Base::Callback<std::string()> TakeStartNotification;
  // Called with each new token, so that the token can be kept out of error reports.
  Base::Callback<void(const std::string& token)> OnTokenKnown;
  // Called when the player is logged in.
  Base::Callback<void()> OnLoggedIn;
  // The drafts of static data that a developer has subscribed to.
  Base::Callback<std::vector<std::string>()> Drafts;
};

// Owns the player's token and logs him in at each start. The server identifies him only by the
// token.
class PlayerLoginManager final : public Net::ILogin, public Base::Living {
 public:
  PlayerLoginManager(ServiceLocator& services, LoginHooks hooks);

  // Creates a player if there is none yet, announces the client to the server, and calls `finished`
  // when all data is there.
  void StartLoginProcedure(Base::Callback<void()> finished);
  bool IsLoggedIn() const { return _isLoggedIn; }

  // Never to be logged or shown.
  std::string Token() const;
  bool HasToken() const { return !Token().empty(); }
  // Returns the token without reading the settings.
  const std::string& CachedToken() const { return _cachedToken; }
  Net::GenericData GetGenericData() const override;

  // Restarts the game as another player.
  void ChangeLogin(const std::string& token, ServerType serverType);

  // The links by which the player came to the game.
  void SetDeepLinkProvider(std::shared_ptr<Ostrel::Analytics::DeepLinkProvider> links) {
    _deepLinkProvider = std::move(links);
  }
  // The code of the friend who has invited the player, or an empty string.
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
