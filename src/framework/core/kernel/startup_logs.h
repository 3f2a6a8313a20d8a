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

// Caches the lines of the engine's log until the current run has a logger that can write them.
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

  std::shared_ptr<DelayedLogs> _delayedLogs;  // shared with the log listener
  Platform::Subscription _capture;            // only set while lines are being cached
};

// Copies all messages that are written to Platform::Trace to the engine's log.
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
