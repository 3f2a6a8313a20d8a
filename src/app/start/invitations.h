#pragma once

#include <string>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"

namespace Brannick {
class ServiceLocator;
}

namespace Brannick::App {

// Makes the player a friend of the one who invited him.
class Invitations : public Base::Living {
 public:
  using Texts = Base::OrderedMap<std::string, std::string>;

  explicit Invitations(ServiceLocator& services) : _services(services) {}

  // Sends the server the attribution service's id of this installation, and the invite code that
  // the player has used. If the player hasn't logged in yet, this only calls `completed` with
  // false.
  void SendInstallationId(const std::string& id, Base::Callback<void(bool success)> completed);
  // Uses the invite code among the values of a link.
  void HandleInviteCode(const Texts& values);

 private:
  bool IsLoggedIn() const;
  bool IsFromSomebodyElse(const std::string& code) const;
  void AddFriend(const std::string& code) const;

  ServiceLocator& _services;
};

}  // namespace Brannick::App
