/*
 * Takes the player from the start of the game to a finished login. Without a token, a player is
 * created first; then the client is announced, the login is recorded, and static data is loaded if
 * an update is required. The steps are chained through response callbacks, and `finished` is
 * handed along to the last of them. A failed login ends in a reload instead, without a call of
 * `finished`. Tokens from the server arrive separately, through updates of the PlayerLogin table.
 */
#include "data/root/player_login_manager.h"

#include "app/contract/game_master.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "data/root/follow_tables.h"
#include "data/root/language_codes.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/root/static_data_helper.h"
#include "data/root/trouble.h"
#include "data/tables/player/server_state.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/services/analytics/deep_link.h"
#include "framework/services/device/device_info.h"
#include "net/requests/start_requests.h"
#include "net/transport/web_client_request.h"
#include "services/log/glog.h"

namespace Brannick::Data {
namespace {

constexpr std::string_view kOfflineToken = "dummy-unplug-badge";

}  // namespace

PlayerLoginManager::PlayerLoginManager(ServiceLocator& services, LoginHooks hooks)
    : _services(services), _hooks(std::move(hooks)), _cachedToken(Token()) {
  // From here on, updates of the PlayerLogin table reach DataUpdated(). The hook then gets the
  // token from the settings, which is empty if no player exists yet.
  FollowTables<Tables::PlayerLogin>(*services.DataRoot(), *this, &PlayerLoginManager::DataUpdated);
  if (_hooks.OnTokenKnown) _hooks.OnTokenKnown(_cachedToken);
}

bool PlayerLoginManager::IsOffline() const {
  // Without a request factory, the client counts as online.
  const auto* const factory = _services.WebClientRequestFactory();
  return factory && factory->IsOffline();
}

// Offline, the fixed token makes HasToken() true, while the token in the settings stays as it is.
std::string PlayerLoginManager::Token() const {
  return IsOffline() ? std::string(kOfflineToken) : _services.LocalData()->Token().Get();
}

// Collects the values anew on each call, so a changed token or game language is used from the next
// call on. Deep links and drafts stay empty if nobody provides them.
Net::GenericData PlayerLoginManager::GetGenericData() const {
  Ostrel::Vantic::DeviceInfo& device = *_services.DeviceInfo();
  const auto timeZone = device.Locale().TimeZone();
  Net::GenericData data{
      .Token = Token(),
      .DeviceId = device.DeviceId(),
      .Platform = device.PlatformName(),
      .TimeZoneId = timeZone.Id,
      .TimeZoneName = timeZone.Name,
      .LanguageCode = device.Locale().LanguageCode(),
      .GameLanguageCode = std::string(CodeOf(_services.LocalData()->Language().Get())),
      .CountryCode = device.Locale().CountryCode()};
  if (_deepLinkProvider) data.DeepLinks = _deepLinkProvider->GetData();
  if (_hooks.Drafts) data.Drafts = _hooks.Drafts();
  return data;
}

void PlayerLoginManager::StartLoginProcedure(Base::Callback<void()> finished) {
  if (IsOffline()) {
    GLog::Info("Skipping logging in: offline mode");
    _isLoggedIn = true;
    if (finished) finished();
    return;
  }
  if (HasToken()) return InitializeClient(finished);
  // The response contains the player's token, which is stored before the callback below runs.
  Send<Net::CreatePlayerRequest>(_services, this, "", true)
      .Finally([this, finished](const FlatBuffersNetworkResponse& response) {
        // A stopped game gets neither a reload nor a call of `finished`.
        if (response.IsGameStopped()) return;
        // A token that has arrived counts more than a refusal. If there is neither a token nor a
        // reason to show, InitializeClient() notices the missing token and reloads with its own
        // message.
        if (HasToken() || !ReloadIfRefused(response)) InitializeClient(finished);
      });
}

// If the server has refused the login and given a reason, shows the reason to the player and
// restarts the game.
bool PlayerLoginManager::ReloadIfRefused(const FlatBuffersNetworkResponse& response) const {
  // Returns false for a refusal without a reason, so that the caller can react with a general
  // message.
  if (!response.AlertType() || !response.IsRefusal()) return false;
  const std::string reason(_services.DataRoot()->Alert().Msg().value_or(""));
  if (reason.empty()) return false;
  IGameMaster::Reload(_services.ApplicationController(), reason, true);
  return true;
}

void PlayerLoginManager::InitializeClient(const Base::Callback<void()>& finished) {
  if (!HasToken()) {
    return IGameMaster::Reload(
        _services.ApplicationController(),
        Explain(_services, Trouble::Server, "Cannot start login procedure: Token is empty"), false);
  }
  // These hooks give up their values only once, so they are called after the token check. An early
  // return above would otherwise lose the crash flag and the notification.
  const Net::ClientInitRequest::LaunchInfo launch{
      .IsAfterCrash = _hooks.TakeCrashFlag && _hooks.TakeCrashFlag(),
      .Notification = _hooks.TakeStartNotification ? _hooks.TakeStartNotification() : ""};
  Send<Net::ClientInitRequest>(_services, this, launch)
      .Finally([this, finished](const FlatBuffersNetworkResponse& response) {
        // A refusal with a reason is handled here; one without a reason falls through to the
        // general message below.
        if (response.IsGameStopped() || ReloadIfRefused(response)) return;
        if (!response.IsRefusal()) return OnInitialized(finished);
        IGameMaster::Reload(
            _services.ApplicationController(),
            Explain(_services, Trouble::Server, "The server has not logged the player in"), true);
      });
}

void PlayerLoginManager::OnInitialized(const Base::Callback<void()>& finished) {
  // Set before the hook runs, so that code called by it already sees the player as logged in.
  _isLoggedIn = true;
  RememberLogin();
  if (_hooks.OnLoggedIn) _hooks.OnLoggedIn();
  StaticDataHelper& staticData = *_services.StaticDataHelper();
  if (staticData.IsUpdateRequired()) return staticData.LoadStaticData(finished);
  if (finished) finished();
}

// The first login at 1000 sets both timestamps to 1000. A login at 5000 then moves 1000 to the
// previous timestamp and stores 5000 as the current one. The old value must therefore be read
// before it is overwritten.
void PlayerLoginManager::RememberLogin() const {
  LocalDataManager& settings = *_services.LocalData();
  const int64_t now = _services.ProjectedServerTime()->GetTimeSeconds();
  const int64_t last = settings.LoginTimestamp().Get();
  settings.PreviousLoginTimestamp().Set(last > 0 ? last : now);
  settings.LoginTimestamp().Set(now);
  if (!Ostrel::Core::CodeStatics::EnableDevelopmentTools()) return;
  const uint64_t player = _services.DataRoot()->PlayerLogin().Id();
  // Each account is listed once, in the order of its first login on this device.
  settings.AccountsPlayedLocally().Modify([player](std::vector<uint64_t>& accounts) {
    if (std::ranges::find(accounts, player) == accounts.end()) accounts.push_back(player);
  });
}

// Stores the new token if the server has replaced it. If the server sends no token, keeps the old
// one, since the player would lose his account without it.
void PlayerLoginManager::DataUpdated() {
  const std::string token = _services.DataRoot()->PlayerLogin().Token().value_or("");
  // The table can be updated without a new token, so an equal one is not stored again.
  if (token.empty() || token == Token()) return;
  GLog::Info("NEW PLAYER TOKEN RECEIVED!");
  SaveToken(token);
}

// The hook comes first, so that it knows the token before the token is stored anywhere.
void PlayerLoginManager::SaveToken(const std::string& token) {
  if (_hooks.OnTokenKnown) _hooks.OnTokenKnown(token);
  _services.LocalData()->Token().Set(token);
  _cachedToken = token;
}

// An empty token changes nothing. Otherwise the old player's data is cleared before the new server
// type and token are saved, since clearing afterwards could remove them.
void PlayerLoginManager::ChangeLogin(const std::string& token, ServerType serverType) {
  if (token.empty()) return;
  GLog::Info("changing login token");
  LocalDataManager& settings = *_services.LocalData();
  settings.ClearPlayerData();
  settings.ServerType().Set(serverType);
  SaveToken(token);
  IGameMaster::Reload(_services.ApplicationController(), "", true);
}

}  // namespace Brannick::Data
