#include "framework/services/device/social_login.h"

#include "base/format.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/device/device_info.h"

namespace Ostrel::Vantic {

GooglePlaySocialLogin::GooglePlaySocialLogin(std::shared_ptr<Core::IOstrelLogger> logger,
                                             std::shared_ptr<Ports::IPlatformAccount> account)
    : _account(std::move(account)) {
  Core::OstrelLoggerWrapper log(std::move(logger), "GPG");
  if (!_account->IsAvailable()) {
    log.Info("Google play games services is not available on the device");
    return;
  }
  struct PlayGames {
    bool IsActive = false;
  };
  if (std::exchange(Kernel::ProcessState::Current().Slot<PlayGames>().IsActive, true)) return;
  log.Info("Initializing Google Play Games Platform...");
  _account->Activate(Core::CodeStatics::IsDevelopmentBuild());
  log.Info("Google Play Games Platform initialized");
}

void GooglePlaySocialLogin::SignIn(SignedIn completed) {
  if (!_account->IsAvailable()) return completed(false, "gpg is not available");
  _account->Authenticate(std::move(completed));
}

bool GooglePlaySocialLogin::IsAuthenticated() const {
  return _account->IsAvailable() && _account->IsAuthenticated();
}

std::string SocialLoginMock::GetIdentifier() const {
  return Base::Format("{0}_{1}", DeviceInfo::Platform, _deviceId);
}

}  // namespace Ostrel::Vantic
