#pragma once

#include <atomic>

#include "platform/device/log.h"

namespace Client {

// Shows the engine's log in the terminal and keeps in mind whether an error was among it.
class Console {
 public:
  Console();
  ~Console();

  bool HasSeenErrors() const { return _hasSeenErrors; }

 private:
  std::atomic<bool> _hasSeenErrors = false;
  const Platform::Subscription _log;
};

}  // namespace Client
