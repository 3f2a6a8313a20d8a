#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/services/ports/platform_account.h"
#include "framework/services/storage/file_storage.h"

namespace Ostrel::Vantic::Ports {

// The account of a machine that has no service for accounts. It begins when somebody first signs in
// and outlives the player's settings. Whoever names its identifier gets the player, so it is long,
// random and never logged.
class DeviceAccount final : public IPlatformAccount {
 public:
  explicit DeviceAccount(const std::filesystem::path& folder) : _files(folder) {}

  bool IsAvailable() override { return true; }
  void Activate(bool /*writesDebugLog*/) override {}
  void Authenticate(std::function<void(bool success, const std::string& error)> completed) override;
  bool IsAuthenticated() override { return !GetUserId().empty(); }
  std::string GetUserId() override;

 private:
  FileStorage _files;
};

}  // namespace Ostrel::Vantic::Ports
