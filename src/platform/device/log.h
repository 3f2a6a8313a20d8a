#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

#include "platform/frame/subscription.h"

namespace Platform {

class EngineObject;

enum class LogType { Error, Assert, Warning, Log, Exception };

// The engine's log. It may be written to from any thread, and passes every message to its listeners
// at once. A listener that logs is not called for its own messages. Without listeners, messages go
// to standard error.
class Log {
 public:
  // `stack` lists the functions that were running when the message was logged. It is empty for
  // messages of the type Log.
  using Listener =
      std::function<void(std::string_view message, std::string_view stack, LogType type)>;

  // The object that a message is about. The terminal shows its path.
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

  // Shows every message in the terminal, even if there are listeners.
  static void ShowInTerminal(bool isShown);

  // Listens to messages of the main thread only.
  [[nodiscard]] static Subscription Listen(Listener listener);
  // Listens to every message, on the thread that logs it. A call may outlast the subscription, so
  // the listener owns what it uses: see Base::ConcurrentEvent.
  [[nodiscard]] static Subscription ListenOnAnyThread(Listener listener);

  // Calls a function. If it throws, logs the exception and returns false.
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

// Returns "ErrorType: message". A nested error follows after an arrow.
std::string DescribeException(const std::exception_ptr& error);

}  // namespace Platform
