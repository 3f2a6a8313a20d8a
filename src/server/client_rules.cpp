#include "server/client_rules.h"

#include <functional>

namespace Brannick::Server {
namespace {

constexpr std::size_t kMaxComplaints = 100;
constexpr std::size_t kMaxNumbers = 1000;

bool IsOfPlayer(const Request& request) {
  return request.Path.starts_with("api/");
}

// Files may come from another host, which must not see the player's token.
bool IsForFile(const Request& request) {
  return request.Path.starts_with("unlogged/getstaticdata/") || request.Path.starts_with("assets/");
}

// Whether clients send this request only after the previous one was answered. Data, pictures and
// reports don't wait for others.
bool IsQueued(const Request& request) {
  return IsOfPlayer(request) || (request.Path.starts_with("unlogged/") && !IsForFile(request));
}

}  // namespace

void ClientRules::Complain(const Request& request, const std::string& what) {
  if (_complaints.size() < kMaxComplaints) _complaints.push_back(request.Path + ": " + what);
}

void ClientRules::OnBegin(const Request& request, bool isPlayerKnown) {
  if (IsForFile(request) && !request.Token().empty()) {
    Complain(request, "must not contain the player's token");
  }
  if (!IsQueued(request)) return;
  for (const char* const header : {"device_id", "platform", "version"}) {
    if (!request.Headers.contains(header)) Complain(request, std::string("no ") + header);
  }
  Device& device = _devices[request.DeviceId()];
  device.HasPlayer |= isPlayerKnown;
  CheckToken(request, device);
  if (IsOfPlayer(request)) CheckNumber(request, device);
  // A request that the client has given up may still be running when the client repeats it or
  // restarts.
  const bool isAlone = device.Waiting.empty() || device.Waiting == request.Address ||
                       request.Path == "unlogged/geturls";
  if (!isAlone) Complain(request, "another request is in flight: " + device.Waiting);
  device.Waiting = request.Address;
}

void ClientRules::OnEnd(const Request& request) {
  Device& device = _devices[request.DeviceId()];
  if (device.Waiting == request.Address) device.Waiting.clear();
}

void ClientRules::CheckToken(const Request& request, const Device& device) {
  const bool hasToken = request.Headers.contains("qz-token");
  if (device.HasPlayer && request.Token().empty())
    Complain(request, "the player's token is missing");
  if (!device.HasPlayer && hasToken) Complain(request, "token sent before a player was created");
}

void ClientRules::CheckNumber(const Request& request, Device& device) {
  if (!request.Parameters.contains("request_id")) return;
  const int number = request.Get<int>("request_id");
  auto& numbers = device.Numbers;
  if (request.Path == "api/player/init") {
    if (number != 1) Complain(request, "request_id is " + std::to_string(number) + " instead of 1");
    numbers.clear();
  }
  const std::size_t hash = std::hash<std::string>()(request.Address);
  const bool isOld = numbers.size() == kMaxNumbers && number < numbers.begin()->first;
  if (isOld || numbers.try_emplace(number, hash).first->second != hash) {
    Complain(request, "request_id " + std::to_string(number) + " was used twice");
  }
  if (numbers.size() > kMaxNumbers) numbers.erase(numbers.begin());
}

}  // namespace Brannick::Server
