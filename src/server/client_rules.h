#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "server/request.h"

namespace Brannick::Server {

// Checks the rules that every client must follow. Tests read the complaints.
class ClientRules {
 public:
  // Called before and after each request. `isPlayerKnown` is whether the server knows the player's
  // token.
  void OnBegin(const Request& request, bool isPlayerKnown);
  void OnEnd(const Request& request);
  void OnPlayerCreated(const Request& request) { _devices[request.DeviceId()].HasPlayer = true; }

  // Returns the first complaints; later ones aren't stored.
  const std::vector<std::string>& Complaints() const { return _complaints; }

 private:
  struct Device {
    bool HasPlayer = false;
    std::string Waiting;                 // the address of the request in flight
    std::map<int, std::size_t> Numbers;  // hashes of the last requests, by their numbers
  };

  void Complain(const Request& request, const std::string& what);
  void CheckToken(const Request& request, const Device& device);
  void CheckNumber(const Request& request, Device& device);

  std::map<std::string, Device> _devices;
  std::vector<std::string> _complaints;
};

}  // namespace Brannick::Server
