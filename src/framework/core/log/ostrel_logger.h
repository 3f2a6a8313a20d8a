#pragma once

#include <atomic>
#include <mutex>

#include "base/concurrent_event.h"
#include "framework/core/kernel/container.h"
#include "framework/core/log/log_interfaces.h"
#include "framework/core/log/logger.h"

namespace Platform {
enum class LogType;
}

namespace Ostrel::Core {

namespace Threading {
class IDispatcher;
}

class ITimestampGenerator;
class LogRemover;

struct GLogMessageArgs {
  Core::Priority Priority;
  std::string_view FormattedMessage;  // as it is written to the log file
};

// Raised for each line that is not printed, on the thread that logs it.
using LogMessageEvent = Base::ConcurrentEvent<const GLogMessageArgs&>;

// The logger of one run. Every line goes to the run's log file, and then either to the engine's
// console, printed on the main thread, or to the listeners of the message event.
class OstrelLogger final : public IOstrelLogger, public IOstrelLoggerCleaner {
 public:
  using Parameters = Core::Parameters<ITimestampGenerator, ILogWriter, LogRemover>;

  OstrelLogger(std::shared_ptr<ITimestampGenerator> timestampGenerator,
               std::shared_ptr<ILogWriter> logWriter, std::shared_ptr<LogRemover> logRemover);
  ~OstrelLogger() override;

  using IOstrelLogger::Error;
  using IOstrelLogger::Exception;
  using IOstrelLogger::Warning;
  void Info(std::string_view text, Context context = nullptr) override;
  void Warning(std::string_view text, Context context, const Lines& additionalInfo) override;
  void Error(std::string_view text, Context context, const Lines& additionalInfo) override;
  void Exception(const std::exception_ptr& e, Context context,
                 const Lines& additionalInfo) override;

  void PrintStartupLog(Priority priority, std::string_view message);
  int CleanUp(int keepLogsAmount) override;
  // Nothing is printed until a dispatcher is set.
  void SetDispatcher(std::shared_ptr<Threading::IDispatcher> dispatcher);

  static std::string FormatMessage(Priority priority, std::string_view message,
                                   ITimestampGenerator& timestampGenerator);
  static Priority ConvertPriority(Platform::LogType type);
  // Returns the names from the root of the scene down to the object, joined by dots.
  static std::string GetHierarchy(Context target);

  // Whether to print all lines, or only warnings and worse.
  std::atomic<bool> IsVerboseMode = true;
  Core::LogMessageEvent LogMessageEvent;

 private:
  void PrintContext(Context context);
  void PrintAdditionalInfo(std::string_view source, const Lines& additionalInfo);
  void PrintCircumstances(std::string_view source, Context context, const Lines& additionalInfo);
  void PrintMessage(Priority priority, std::string_view message, Context context = nullptr,
                    const std::exception_ptr& exception = nullptr);
  std::shared_ptr<Threading::IDispatcher> ConsoleFor(Priority priority) const;

  const std::shared_ptr<ITimestampGenerator> _timestampGenerator;
  const std::shared_ptr<ILogWriter> _logWriter;
  const std::shared_ptr<LogRemover> _logRemover;
  mutable std::mutex _dispatcherLock;
  std::shared_ptr<Threading::IDispatcher> _dispatcher;
};

}  // namespace Ostrel::Core
