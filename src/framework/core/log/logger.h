#pragma once

#include <cstdint>
#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Platform {
class EngineObject;
}

namespace Ostrel::Core {

enum class Priority : int16_t { Debug, Trace, Info, Warning, Error, Exception };

// The framework's logger. It can be used from any thread, but never while holding a lock that the
// main thread may take: logging may wait until the main thread has printed the line.
//
// The context is the scene object or component that the line is about. Only the main thread may
// pass one. `additionalInfo` is logged before the line.
class IOstrelLogger {
 public:
  using Context = const Platform::EngineObject*;
  using Lines = std::vector<std::string>;

  virtual ~IOstrelLogger() = default;

  virtual void Info(std::string_view text, Context context = nullptr) = 0;
  virtual void Warning(std::string_view text, Context context, const Lines& additionalInfo) = 0;
  virtual void Error(std::string_view text, Context context, const Lines& additionalInfo) = 0;
  virtual void Exception(const std::exception_ptr& e, Context context,
                         const Lines& additionalInfo) = 0;

  // Classes that override the functions above must make these overloads visible by `using`.
  void Warning(std::string_view text, const Lines& additionalInfo = {}) {
    Warning(text, nullptr, additionalInfo);
  }
  void Error(std::string_view text, const Lines& additionalInfo = {}) {
    Error(text, nullptr, additionalInfo);
  }
  void Exception(const std::exception_ptr& e, const Lines& additionalInfo = {}) {
    Exception(e, nullptr, additionalInfo);
  }
};

// Puts a component's tag before each message. Without a logger, messages are dropped.
class OstrelLoggerWrapper final : public IOstrelLogger {
 public:
  OstrelLoggerWrapper(std::shared_ptr<IOstrelLogger> logger, std::string_view prefix);

  using IOstrelLogger::Error;
  using IOstrelLogger::Exception;
  using IOstrelLogger::Warning;
  void Info(std::string_view text, Context context = nullptr) override;
  void Warning(std::string_view text, Context context, const Lines& additionalInfo) override;
  void Error(std::string_view text, Context context, const Lines& additionalInfo) override;
  void Exception(const std::exception_ptr& e, Context context,
                 const Lines& additionalInfo) override;

 private:
  const std::shared_ptr<IOstrelLogger> _logger;
  const std::string _prefix;
};

}  // namespace Ostrel::Core
