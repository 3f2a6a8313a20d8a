#pragma once

#include <functional>

namespace Ostrel::Vantic::Ports {

// Whether the player wants to be reminded and to get messages. The system asks him once, and then
// knows his answer.
class INotificationPermission {
 public:
  virtual ~INotificationPermission() = default;
  virtual void Request(std::function<void(bool isGranted)> answered) = 0;
};

}  // namespace Ostrel::Vantic::Ports
