#include "framework/services/ports/device_account.h"

#include <random>
#include <string_view>
#include <utility>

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

void DeviceAccount::Authenticate(SignedIn completed) {
  if (!Ask || IsAuthenticated()) {
    Begin();
    return CallLater([completed = std::move(completed)] { completed(true, ""); });
  }
  // When the game restarts behind the question, the next run hears the answer.
  const bool isAsking = static_cast<bool>(std::exchange(_completed, std::move(completed)));
  if (isAsking) return;
  Ask([this](bool isAgreed) {
    if (isAgreed) Begin();
    std::exchange(_completed, {})(isAgreed, isAgreed ? "" : "the player doesn't want to");
  });
}

void DeviceAccount::Begin() {
  if (!IsAuthenticated()) _files.SaveFile(File, MakeIdentifier(), Safety::PowerCut);
}

}  // namespace Ostrel::Vantic::Ports
