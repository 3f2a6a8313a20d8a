#pragma once

#include <atomic>
#include <memory>

#include "platform/device/log.h"

namespace Client {

// Shows the engine's log in the terminal and keeps in mind whether an error was among it.
class Console {
 public:
  Console();
  ~Console();

  bool HasSeenErrors() const { return *_hasSeenErrors; }

 private:
  const std::shared_ptr<std::atomic<bool>> _hasSeenErrors;  // the listener's too
  const Platform::Subscription _log;
};

}  // namespace Client
