#include "framework/services/device/social_login_manager.h"

#include <algorithm>

#include "base/callback.h"
#include "base/format.h"

namespace Ostrel::Vantic {

SocialLoginManager::SocialLoginManager(std::shared_ptr<Core::IOstrelLogger> logger,
                                       ISocialLoginStorage& storage,
                                       std::shared_ptr<Core::IUnixTimeProvider> unixTimeProvider,
                                       ISocialLoginReceiver& receiver, Settings settings)
    : _logger(std::move(logger), "SOCIAL_LOGIN"),
      _storage(storage),
      _unixTimeProvider(std::move(unixTimeProvider)),
      _socialLoginReceiver(receiver),
      _settings(std::move(settings)) {}

std::shared_ptr<ISocialLogin> SocialLoginManager::GetSocialLogin(std::string_view type) const {
  const auto found = std::ranges::find(_settings.SocialLogins, type, &ISocialLogin::Type);
  return found == _settings.SocialLogins.end() ? nullptr : *found;
}

std::shared_ptr<ISocialLogin> SocialLoginManager::Begin(std::string_view type) {
  if (_loginInProgress) {
    _logger.Info("login already in progress, skipping");
    return nullptr;
  }
  std::shared_ptr<ISocialLogin> login = GetSocialLogin(type);
  if (!login) _logger.Error("unable to find social login type: " + std::string(type));
  return login;
}

void SocialLoginManager::Login(std::string_view type, bool isForced) {
  _logger.Info("begin login");
  const std::shared_ptr<ISocialLogin> login = Begin(type);
  if (!login || !(isForced || ShouldLogin(*login))) return;
  if (login->IsAuthenticated()) {
    _logger.Info("already authenticated");
    return UpdateSocialData(*login);
  }
  _loginInProgress = true;
  login->SignIn(Base::Callback<void(bool, const std::string&)>(
      this, [this, login](bool success, const std::string& error) {
        OnSignedIn(*login, success, error);
      }));
}

void SocialLoginManager::OnSignedIn(ISocialLogin& login, bool success, const std::string& error) {
  _loginInProgress = false;
  if (success) {
    SetDelayTimestamp(login, 0);
    return UpdateSocialData(login);
  }
  _logger.Info("auth failed: " + error);
  if (login.ShouldDelayLogin()) PostponeSocialLogin(login);
}

void SocialLoginManager::TryLogOut(std::string_view type) {
  _logger.Info("begin logout");
  if (const std::shared_ptr<ISocialLogin> login = Begin(type)) {
    login->SignOut(Base::Callback<void()>(this, [this, login] { UpdateSocialData(*login); }));
  }
}

bool SocialLoginManager::ShouldLogin(const ISocialLogin& login) {
  if (!login.ShouldDelayLogin()) return true;
  const auto timestamps = _storage.SocialLoginCheckTimestamp().Get();
  const int64_t* const next = timestamps.Find(login.Type());
  const int64_t now = _unixTimeProvider->GetUnixTimeSeconds();
  if (!next || now >= *next) return true;
  _logger.Info(Base::Format("rejected => timestamp\ncurrent: {0}\nnext: {1}", now, *next));
  return false;
}

void SocialLoginManager::UpdateSocialData(ISocialLogin& login) {
  if (!login.IsAuthenticated()) return;
  _logger.Info("updating social login data: " + login.Type());
  _socialLoginReceiver.SocialLoginUpdate(login);
}

void SocialLoginManager::PostponeSocialLogin(const ISocialLogin& login) {
  const int32_t days = _settings.PostponeAutoLoginDays ? _settings.PostponeAutoLoginDays() : 1;
  SetDelayTimestamp(login,
                    _unixTimeProvider->GetUnixTimeSeconds() + std::max(days, 1) * SECONDS_IN_A_DAY);
}

void SocialLoginManager::SetDelayTimestamp(const ISocialLogin& login, int64_t timestamp) {
  _storage.SocialLoginCheckTimestamp().Modify([&](ISocialLoginStorage::Timestamps& timestamps) {
    timestamps.Set(login.Type(), timestamp);
  });
  _logger.Info(Base::Format("setting timestamp for {0} : {1}", login.Type(), timestamp));
}

}  // namespace Ostrel::Vantic
