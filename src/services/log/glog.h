#pragma once

#include <exception>
#include <memory>
#include <string_view>

#include "framework/core/log/logger.h"

namespace Brannick {

// The log of all game code, to be used from any thread. It writes to the logger of the present run,
// and to the engine's console while there is none. What is logged as an exception restarts the
// game.
class GLog {
 public:
  using Logger = Ostrel::Core::IOstrelLogger;
  using Context = Logger::Context;
  using Lines = Logger::Lines;

  // The logger is not kept alive.
  static void SetLogger(const std::shared_ptr<Logger>& logger);
  // Null when there is none, or no longer.
  static std::shared_ptr<Logger> GetLogger();

  static void Info(std::string_view text, Context context = nullptr);
  static void Warning(std::string_view text, const Lines& additionalInfo = {}) {
    Warning(text, nullptr, additionalInfo);
  }
  static void Warning(std::string_view text, Context context, const Lines& additionalInfo = {});
  static void Error(std::string_view text, const Lines& additionalInfo = {}) {
    Error(text, nullptr, additionalInfo);
  }
  static void Error(std::string_view text, Context context, const Lines& additionalInfo = {});
  static void Exception(const std::exception_ptr& error, const Lines& additionalInfo = {}) {
    Exception(error, nullptr, additionalInfo);
  }
  static void Exception(const std::exception_ptr& error, Context context,
                        const Lines& additionalInfo = {});
};

}  // namespace Brannick
