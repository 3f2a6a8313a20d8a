#pragma once

#include <atomic>
#include <memory>

#include "platform/device/log.h"

namespace Client {

// Shows the engine's log in the terminal, and remembers whether it contained an error.
class Console {
 public:
  Console();
  ~Console();

  bool HasSeenErrors() const { return *_hasSeenErrors; }

 private:
  const std::shared_ptr<std::atomic<bool>> _hasSeenErrors;  // shared with the log's listener
  const Platform::Subscription _log;
};

}  // namespace Client
