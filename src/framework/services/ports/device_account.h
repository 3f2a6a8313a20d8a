#pragma once

#include <memory>
#include <string>

#include "base/callback.h"
#include "framework/services/ports/platform_account.h"
#include "framework/services/storage/file_storage.h"

namespace Ostrel::Vantic::Ports {

// The account of a machine that has no service for accounts. It begins when the player first agrees
// to sign in, and outlives his settings. Whoever names its identifier gets the player, so it is
// long, random and never logged.
class DeviceAccount final : public IPlatformAccount {
 public:
  using SignedIn = Base::Callback<void(bool success, const std::string& error)>;

  explicit DeviceAccount(const std::filesystem::path& folder) : _files(folder) {}

  bool IsAvailable() override { return true; }
  void Activate(bool /*writesDebugLog*/) override {}
  void Authenticate(SignedIn completed) override;
  bool IsAuthenticated() override { return !GetUserId().empty(); }
  std::string GetUserId() override;

  // Asks the player. Without it he agrees.
  Base::Callback<void(Base::Callback<void(bool isAgreed)> answered)> Ask;

 private:
  std::string Begin();  // says what is wrong

  FileStorage _files;
  SignedIn _completed;  // while the player is asked
};

}  // namespace Ostrel::Vantic::Ports
