#include "framework/core/kernel/startup_logs.h"

#include "framework/core/log/ostrel_logger.h"

namespace Ostrel::Vantic {
namespace {

class VanticTraceListenerInternal final : public Platform::TraceListener {
 public:
  void Write(std::string_view message) override { WriteLine(message); }
  void WriteLine(std::string_view message) override {
    Platform::Log::Info("[TRACE] " + std::string(message));
  }
};

}  // namespace

void VanticStartupLogsCache::Attach() {
  if (_capture) return;
  _capture = Platform::Log::ListenOnAnyThread(
      [this](std::string_view message, std::string_view, Platform::LogType type) {
        const std::lock_guard lock(_lock);
        _delayedLogs.push_back({Core::OstrelLogger::ConvertPriority(type), std::string(message)});
      });
  Platform::Log::Info("Attached VanticStartupLogsCache");
}

void VanticStartupLogsCache::StopCaching(Core::OstrelLogger& logger) {
  _capture = nullptr;
  std::vector<DelayedLog> delayed;
  {
    const std::lock_guard lock(_lock);
    delayed.swap(_delayedLogs);
  }
  for (const DelayedLog& log : delayed)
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
