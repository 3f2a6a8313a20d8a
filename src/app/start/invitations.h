#pragma once

#include <string>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"

namespace Brannick {
class ServiceLocator;
}

namespace Brannick::App {

// Makes friends of the player and whoever has invited him.
class Invitations : public Base::Living {
 public:
  using Texts = Base::OrderedMap<std::string, std::string>;

  explicit Invitations(ServiceLocator& services) : _services(services) {}

  // Tells the server the attribution service's id of this installation, and by whom the player was
  // invited. False as long as he hasn't logged in.
  void SendInstallationId(const std::string& id, Base::Callback<void(bool success)> completed);
  // Takes the code out of the values of a link.
  void HandleInviteCode(const Texts& values);

 private:
  bool IsLoggedIn() const;
  bool IsFromSomebodyElse(const std::string& code) const;
  void AddFriend(const std::string& code) const;

  ServiceLocator& _services;
};

}  // namespace Brannick::App
