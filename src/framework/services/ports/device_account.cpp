#include "framework/services/ports/device_account.h"

#include <random>
#include <string_view>

#include "framework/services/ports/recording_services.h"

namespace Ostrel::Vantic::Ports {
namespace {

constexpr std::string_view File = "account/identifier";
constexpr int kLetters = 40;

std::string MakeIdentifier() {
  static constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyz012345";
  std::random_device random;
  std::string identifier;
  for (int i = 0; i < kLetters; ++i)
    identifier += letters[random() % letters.size()];
  return identifier;
}

}  // namespace

std::string DeviceAccount::GetUserId() {
  return _files.FileExists(File) ? _files.LoadText(File).value_or("") : "";
}

void DeviceAccount::Authenticate(
    std::function<void(bool success, const std::string& error)> completed) {
  if (!IsAuthenticated()) _files.SaveFile(File, MakeIdentifier(), Safety::PowerCut);
  CallLater([completed = std::move(completed)] { completed(true, ""); });
}

}  // namespace Ostrel::Vantic::Ports
