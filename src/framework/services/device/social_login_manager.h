#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "framework/core/kernel/clocks.h"
#include "framework/services/device/social_login.h"
#include "framework/services/storage/local_data.h"

namespace Ostrel::Vantic {

class ISocialLoginStorage {
 public:
  using Timestamps = Base::OrderedMap<std::string, int64_t>;

  virtual ~ISocialLoginStorage() = default;
  // For each login type, the Unix time before which the player isn't asked automatically to sign
  // in.
  virtual LocalDataSetting<Timestamps>& SocialLoginCheckTimestamp() = 0;
  virtual LocalDataSetting<std::set<std::string>>& SocialLoginIdsAsked() = 0;
};

class ISocialLoginReceiver {
 public:
  virtual ~ISocialLoginReceiver() = default;
  virtual void SocialLoginUpdate(ISocialLogin& login) = 0;
};

// Signs the player in to the platform's account and notifies the game. A player who has declined is
// only asked again after some days, unless he starts the login himself. For the main thread only.
class SocialLoginManager : public Base::Living {
 public:
  using Logins = std::vector<std::shared_ptr<ISocialLogin>>;

  struct Settings {
    Logins SocialLogins;
    std::string DefaultSocialLoginType;
    Base::Callback<int32_t()> PostponeAutoLoginDays;  // one day if this is null
  };

  SocialLoginManager(std::shared_ptr<Core::IOstrelLogger> logger, ISocialLoginStorage& storage,
                     std::shared_ptr<Core::IUnixTimeProvider> unixTimeProvider,
                     ISocialLoginReceiver& receiver, Settings settings);

  // The functions without a type use the default one.
  void TryLogin() { TryLogin(_settings.DefaultSocialLoginType); }
  void TryLogin(std::string_view type) { Login(type, false); }
  void ForceLogin() { ForceLogin(_settings.DefaultSocialLoginType); }
  void ForceLogin(std::string_view type) { Login(type, true); }
  void TryLogOut() { TryLogOut(_settings.DefaultSocialLoginType); }
  void TryLogOut(std::string_view type);

  // Returns null if there is no login of this type.
  std::shared_ptr<ISocialLogin> GetSocialLogin(std::string_view type) const;
  std::shared_ptr<ISocialLogin> GetDefaultSocialLogin() const {
    return GetSocialLogin(_settings.DefaultSocialLoginType);
  }
  // Whether the player may be asked to sign in without having requested it.
  bool ShouldLogin(const ISocialLogin& login);

 private:
  void Login(std::string_view type, bool isForced);
  // Returns null if there is no login of this type, or if another login is in progress.
  std::shared_ptr<ISocialLogin> Begin(std::string_view type);
  void OnSignedIn(ISocialLogin& login, bool success, const std::string& error);
  void UpdateSocialData(ISocialLogin& login);
  void PostponeSocialLogin(const ISocialLogin& login);
  void SetDelayTimestamp(const ISocialLogin& login, int64_t timestamp);

  static constexpr int64_t SECONDS_IN_A_DAY = 86400;

  Core::OstrelLoggerWrapper _logger;
  ISocialLoginStorage& _storage;
  const std::shared_ptr<Core::IUnixTimeProvider> _unixTimeProvider;
  ISocialLoginReceiver& _socialLoginReceiver;
  const Settings _settings;
  bool _loginInProgress = false;
};

}  // namespace Ostrel::Vantic
