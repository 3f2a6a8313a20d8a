#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "platform/frame/subscription.h"

namespace Platform {

class EngineObject;

enum class LogType { Error, Assert, Warning, Log, Exception };

// The engine's log. It may be written to from any thread, and hands every message to its listeners
// at once. A listener that logs is not called for its own messages. What nobody listens to goes to
// the standard error output.
class Log {
 public:
  // The stack text is empty for plain messages.
  using Listener =
      std::function<void(std::string_view message, std::string_view stack, LogType type)>;

  // The object is where the message comes from, for whoever reads it in the terminal.
  using Object = const EngineObject*;
  static void Info(std::string_view message, Object object = nullptr) {
    Write(LogType::Log, message, object);
  }
  static void Warning(std::string_view message, Object object = nullptr) {
    Write(LogType::Warning, message, object);
  }
  static void Error(std::string_view message, Object object = nullptr) {
    Write(LogType::Error, message, object);
  }
  static void Exception(const std::exception& error, Object object = nullptr);
  static void Exception(const std::exception_ptr& error, Object object = nullptr);

  static void Write(LogType type, std::string_view message, Object object = nullptr);

  // Shows every message in the terminal, whether or not somebody listens.
  static void ShowInTerminal(bool isShown);

  // For messages of the main thread only.
  [[nodiscard]] static Subscription Listen(Listener listener);
  // For every message, called on the thread that logs it. A call may outlast the subscription, so
  // the listener owns what it uses: see Base::ConcurrentEvent.
  [[nodiscard]] static Subscription ListenOnAnyThread(Listener listener);

  // Makes a call from which no exception escapes: it is logged, and false returned.
  template <class Call>
  static bool Guard(Call&& call, Object object = nullptr) {
    try {
      call();
      return true;
    } catch (...) {
      Exception(std::current_exception(), object);
      return false;
    }
  }
};

// "TypeOfTheError: its text", with the error nested in it after an arrow.
std::string DescribeException(const std::exception_ptr& error);

}  // namespace Platform
