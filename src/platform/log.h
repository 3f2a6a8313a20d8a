#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "platform/subscription.h"

namespace Platform {

enum class LogType { Error, Assert, Warning, Log, Exception };

// The engine's log. It may be written to from any thread, and hands every message to its listeners
// at once. A listener that logs is not called for its own messages. What nobody listens to goes to
// the standard error output.
class Log {
 public:
  // The stack text is empty for plain messages.
  using Listener =
      std::function<void(std::string_view message, std::string_view stack, LogType type)>;

  static void Info(std::string_view message) { Write(LogType::Log, message); }
  static void Warning(std::string_view message) { Write(LogType::Warning, message); }
  static void Error(std::string_view message) { Write(LogType::Error, message); }
  static void Assertion(std::string_view message) { Write(LogType::Assert, message); }
  static void Exception(const std::exception& error);
  static void Exception(const std::exception_ptr& error);

  static void Write(LogType type, std::string_view message);

  // For messages of the main thread only.
  [[nodiscard]] static Subscription Listen(Listener listener);
  // For every message, called on the thread that logs it. Once the subscription is gone, no thread
  // is inside the listener any more.
  [[nodiscard]] static Subscription ListenOnAnyThread(Listener listener);

  // Makes a call from which no exception escapes: it is logged, and false returned.
  template <class Call>
  static bool Guard(Call&& call) {
    try {
      call();
      return true;
    } catch (...) {
      Exception(std::current_exception());
      return false;
    }
  }
};

// "TypeOfTheError: its text".
std::string DescribeException(const std::exception_ptr& error);

}  // namespace Platform
