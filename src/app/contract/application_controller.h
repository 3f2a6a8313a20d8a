#pragma once

#include <string_view>

#include "framework/core/kernel/application_controller.h"

namespace Brannick {

// Reports events of the application, and restarts the game inside the process.
class IApplicationController : public Ostrel::Core::IApplicationController {
 public:
  // Can be called on any thread. Once the restart has begun, further calls are only logged.
  // Developers can disable restarts that aren't forced.
  virtual void ReloadGame(std::string_view message, bool isForced) = 0;
};

}  // namespace Brannick
