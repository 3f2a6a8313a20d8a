#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "framework/core/log/logger.h"
#include "platform/device/log.h"
#include "platform/device/trace.h"

namespace Ostrel::Core {
class OstrelLogger;
}

namespace Ostrel::Vantic {

// Keeps what reaches the engine's log until the run has a logger to write it to.
class VanticStartupLogsCache {
 public:
  void Attach();
  void StopCaching(Core::OstrelLogger& logger);

 private:
  struct DelayedLog {
    Core::Priority Priority;
    std::string Message;
  };
  std::mutex _lock;
  std::vector<DelayedLog> _delayedLogs;
  Platform::Subscription _capture;  // none while it is not caching
};

// Shows the trace channel in the engine's log.
class VanticTraceListener {
 public:
  VanticTraceListener() = default;
  VanticTraceListener(const VanticTraceListener&) = delete;
  VanticTraceListener& operator=(const VanticTraceListener&) = delete;
  ~VanticTraceListener();

  void Attach();

 private:
  std::shared_ptr<Platform::TraceListener> _attached;
};

}  // namespace Ostrel::Vantic
