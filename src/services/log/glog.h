#pragma once

#include <exception>
#include <memory>
#include <string_view>

#include "framework/core/log/logger.h"

namespace Brannick {

// The log of all game code, for use on any thread. It writes to the logger of the current run, or
// to the engine's console if there is none. Logging an exception restarts the game.
class GLog {
 public:
  using Logger = Ostrel::Core::IOstrelLogger;
  using Context = Logger::Context;
  using Lines = Logger::Lines;

  // Doesn't keep the logger alive.
  static void SetLogger(const std::shared_ptr<Logger>& logger);
  // Null if there is no logger, or if it has been destroyed.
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
