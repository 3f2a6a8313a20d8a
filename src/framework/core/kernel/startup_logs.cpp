/*
 * Collects log lines until a logger exists, then replays them into it, and separately forwards
 * trace messages to the log. Both Attach methods do nothing if already attached, so repeated calls
 * don't duplicate lines.
 */
#include "framework/core/kernel/startup_logs.h"

#include "framework/core/log/ostrel_logger.h"

namespace Ostrel::Vantic {
namespace {

class VanticTraceListenerInternal final : public Platform::TraceListener {
 public:
  // Each partial write becomes a log line of its own.
  void Write(std::string_view message) override { WriteLine(message); }
  void WriteLine(std::string_view message) override {
    Platform::Log::Info("[TRACE] " + std::string(message));
  }
};

}  // namespace

void VanticStartupLogsCache::Attach() {
  if (_capture) return;
  // Created before the listener, which copies this pointer. The list thus stays alive for a
  // listener call that is still running when caching stops.
  _delayedLogs = std::make_shared<DelayedLogs>();
  _capture = Platform::Log::ListenOnAnyThread(
      [logs = _delayedLogs](std::string_view message, std::string_view, Platform::LogType type) {
        logs->Add({Core::OstrelLogger::ConvertPriority(type), std::string(message)});
      });
  Platform::Log::Info("Attached VanticStartupLogsCache");
}

void VanticStartupLogsCache::StopCaching(Core::OstrelLogger& logger) {
  if (!_capture) return;
  // Listening ends before the replay, so lines that the logger prints aren't added to the cache
  // again.
  _capture = nullptr;
  for (const DelayedLog& log : std::exchange(_delayedLogs, nullptr)->Clone())
    logger.PrintStartupLog(log.Priority, log.Message);
}

VanticTraceListener::~VanticTraceListener() {
  Platform::Trace::RemoveListener(_attached);
}

void VanticTraceListener::Attach() {
  if (_attached) return;
  _attached = std::make_shared<VanticTraceListenerInternal>();
  Platform::Trace::AddListener(_attached);
  Platform::Trace::WriteLine("Attached trace to Vantic log");
}

}  // namespace Ostrel::Vantic
