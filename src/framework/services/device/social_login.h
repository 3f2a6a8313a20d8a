#pragma once

#include <memory>
#include <string>

#include "base/callback.h"
#include "framework/core/log/logger.h"
#include "framework/services/ports/platform_account.h"

namespace Ostrel::Vantic {

// An account on the platform that can be linked to the player's account in the game.
class ISocialLogin {
 public:
  using SignedIn = Base::Callback<void(bool success, const std::string& error)>;

  virtual ~ISocialLogin() = default;
  // For example "GooglePlay".
  virtual std::string Type() const = 0;
  // Calls `completed` on the main thread, either during the call or later.
  virtual void SignIn(SignedIn completed) = 0;
  virtual void SignOut(Base::Callback<void()> completed) = 0;
  virtual bool IsAuthenticated() const = 0;
  virtual std::string GetIdentifier() const = 0;
  // Whether a player who has declined is not asked again for some days.
  virtual bool ShouldDelayLogin() const = 0;
};

class GooglePlaySocialLogin final : public ISocialLogin {
 public:
  GooglePlaySocialLogin(std::shared_ptr<Core::IOstrelLogger> logger,
                        std::shared_ptr<Ports::IPlatformAccount> account);

  std::string Type() const override { return "GooglePlay"; }
  void SignIn(SignedIn completed) override;
  // The platform has no function for signing out.
  void SignOut(Base::Callback<void()> completed) override { completed(); }
  bool IsAuthenticated() const override;
  std::string GetIdentifier() const override { return _account->GetUserId(); }
  bool ShouldDelayLogin() const override { return true; }

 private:
  const std::shared_ptr<Ports::IPlatformAccount> _account;
};

// For runs in the scene editor. Signs in at once.
class SocialLoginMock final : public ISocialLogin {
 public:
  explicit SocialLoginMock(std::string deviceId) : _deviceId(std::move(deviceId)) {}

  std::string Type() const override { return "Mock"; }
  void SignIn(SignedIn completed) override { completed(ForceAuthenticated, ""); }
  void SignOut(Base::Callback<void()> completed) override { completed(); }
  bool IsAuthenticated() const override { return ForceAuthenticated; }
  std::string GetIdentifier() const override;
  bool ShouldDelayLogin() const override { return false; }

  bool ForceAuthenticated = true;

 private:
  const std::string _deviceId;
};

}  // namespace Ostrel::Vantic
