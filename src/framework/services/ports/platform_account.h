#pragma once

#include <string>

#include "base/callback.h"

namespace Ostrel::Vantic::Ports {

// The player's account with the platform's game service.
class IPlatformAccount {
 public:
  virtual ~IPlatformAccount() = default;
  // Not every device has the service.
  virtual bool IsAvailable() = 0;
  virtual void Activate(bool writesDebugLog) = 0;
  // Calls `completed` later, on the main thread.
  virtual void Authenticate(
      Base::Callback<void(bool success, const std::string& error)> completed) = 0;
  virtual bool IsAuthenticated() = 0;
  virtual std::string GetUserId() = 0;
};

}  // namespace Ostrel::Vantic::Ports
