#pragma once

#include <string_view>

#include "framework/core/kernel/application_controller.h"

namespace Brannick {

// Tells what happens to the application, and starts the game anew inside the process.
class IApplicationController : public Ostrel::Core::IApplicationController {
 public:
  // From any thread. One run restarts once; later requests are only logged. Unless forced,
  // developers can switch this off.
  virtual void ReloadGame(std::string_view message, bool isForced) = 0;
};

}  // namespace Brannick
