#pragma once

#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "server/request.h"

namespace Brannick::Server {

// What every client must keep. Tests ask for the complaints.
class ClientRules {
 public:
  // Around each request. The server says whether it knows the player's token.
  void OnBegin(const Request& request, bool isPlayerKnown);
  void OnEnd(const Request& request);
  void OnPlayerCreated(const Request& request) { _devices[request.DeviceId()].HasPlayer = true; }

  // The first ones only.
  const std::vector<std::string>& Complaints() const { return _complaints; }

 private:
  struct Device {
    bool HasPlayer = false;
    std::string Waiting;                 // the address of the request in flight
    std::map<int, std::size_t> Numbers;  // of the last requests since the login, and their hashes
  };

  void Complain(const Request& request, const std::string& what);
  void CheckToken(const Request& request, const Device& device);
  void CheckNumber(const Request& request, Device& device);

  std::map<std::string, Device> _devices;
  std::vector<std::string> _complaints;
};

}  // namespace Brannick::Server
