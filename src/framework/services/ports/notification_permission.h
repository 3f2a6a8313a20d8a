#pragma once

#include "base/callback.h"

namespace Ostrel::Vantic::Ports {

// Whether the player wants to be reminded and to get messages. The system asks him once, and then
// knows his answer.
class INotificationPermission {
 public:
  virtual ~INotificationPermission() = default;
  virtual void Request(Base::Callback<void(bool isGranted)> answered) = 0;
};

}  // namespace Ostrel::Vantic::Ports
