#include "framework/services/ports/device_account.h"

#include <filesystem>
#include <random>
#include <string_view>
#include <utility>

#include "framework/services/ports/recording_services.h"

namespace Ostrel::Vantic::Ports {
namespace {

constexpr std::string_view kFile = "account/identifier";
constexpr int kLetterCount = 40;

std::string MakeIdentifier() {
  static constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyz012345";
  std::random_device random;
  std::string identifier;
  for (int i = 0; i < kLetterCount; ++i)
    identifier += letters[random() % letters.size()];
  return identifier;
}

}  // namespace

std::string DeviceAccount::GetUserId() {
  return _files.FileExists(kFile) ? _files.LoadText(kFile).value_or("") : "";
}

void DeviceAccount::Authenticate(SignedIn completed) {
  if (!Ask || IsAuthenticated()) {
    return CallLater(
        [completed = std::move(completed), error = Begin()] { completed(error.empty(), error); });
  }
  // If the game restarts while the player is being asked, the new run's callback replaces the old
  // one.
  const bool isAsking = std::exchange(_completed, std::move(completed)) != nullptr;
  if (isAsking) return;
  Ask([this](bool isAgreed) {
    const std::string error = isAgreed ? Begin() : "the player declined";
    std::exchange(_completed, {})(error.empty(), error);
  });
}

// Creates an account if there is none. If the device can't store it, returns an error message.
std::string DeviceAccount::Begin() {
  try {
    if (!IsAuthenticated()) _files.SaveFile(kFile, MakeIdentifier(), Safety::PowerCut);
    return "";
  } catch (const std::filesystem::filesystem_error& error) {
    return error.what();
  }
}

}  // namespace Ostrel::Vantic::Ports
