#pragma once

#include <memory>
#include <string>

#include "framework/core/log/logger.h"
#include "framework/core/threading/concurrent_list.h"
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
  using DelayedLogs = Core::Threading::ConcurrentList<DelayedLog>;

  std::shared_ptr<DelayedLogs> _delayedLogs;  // the listener's too
  Platform::Subscription _capture;            // none while it is not caching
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
