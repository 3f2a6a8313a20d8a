#pragma once

#include <memory>
#include <string>

#include "base/callback.h"
#include "framework/services/ports/platform_account.h"
#include "framework/services/storage/file_storage.h"

namespace Ostrel::Vantic::Ports {

// The player's account on a device without an account service. It is created when the player first
// agrees to sign in, and survives the deletion of his settings. Its identifier gives access to the
// player's data, so it is long, random and never logged.
class DeviceAccount final : public IPlatformAccount {
 public:
  using SignedIn = Base::Callback<void(bool success, const std::string& error)>;

  explicit DeviceAccount(const std::filesystem::path& folder) : _files(folder) {}

  bool IsAvailable() override { return true; }
  void Activate(bool /*writesDebugLog*/) override {}
  void Authenticate(SignedIn completed) override;
  bool IsAuthenticated() override { return !GetUserId().empty(); }
  std::string GetUserId() override;

  // Asks the player whether he wants to sign in. If this is null, he always agrees.
  Base::Callback<void(Base::Callback<void(bool isAgreed)> answered)> Ask;

 private:
  std::string Begin();  // returns an error message, or an empty string

  FileStorage _files;
  SignedIn _completed;  // null unless the player is being asked
};

}  // namespace Ostrel::Vantic::Ports
