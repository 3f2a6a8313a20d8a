/*
 * Passes messages from any thread to the current listeners, and prints them if there are none or
 * if terminal output is on. All logging ends in Log::Write, and exceptions are turned into text
 * first. Each listener is wrapped in a Listening, which filters by thread, keeps the listener from
 * hearing itself and catches its failures. All threads share the listeners and the terminal
 * switch, but each has its own list of running listeners.
 */
#include "platform/device/log.h"

#include <cxxabi.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <vector>

#include "base/concurrent_event.h"
#include "platform/device/stack_text.h"
#include "platform/frame/main_thread.h"
#include "platform/scene/game_object.h"

namespace Platform {
namespace {

using Listeners = Base::ConcurrentEvent<std::string_view, std::string_view, LogType>;

// Never destroyed: threads may log until the very end of the process.
Listeners& GetListeners() {
  static Listeners* const listeners = new Listeners;
  return *listeners;
}

std::atomic<bool> isShownInTerminal = false;

void Print(std::string_view message) {
  // A string_view needn't end with a null character, so its length is passed as the precision.
  std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
}

// Adds the path of the object, if there is one.
void Print(LogType type, std::string_view message, const EngineObject* object) {
  // Indexed by the value of LogType, so the order must match that of the enum.
  static constexpr std::string_view prefixes[] = {"error: ", "assertion: ", "warning: ", "",
                                                  "exception: "};
  const auto* component = dynamic_cast<const Component*>(object);
  const auto* node = component ? &component->Object() : dynamic_cast<const GameObject*>(object);
  std::string line(prefixes[static_cast<size_t>(type)]);
  line += message;
  if (node) line.append(" (").append(node->Path()).append(")");
  Print(line);
}

// Calls a log listener, but not for messages that it logs itself. If the listener fails, the error
// is only printed.
class Listening {
 public:
  Listening(Log::Listener listener, bool isForMainThreadOnly)
      : _listener(std::move(listener)), _isForMainThreadOnly(isForMainThreadOnly) {}

  void operator()(std::string_view message, std::string_view stack, LogType type) const {
    if (_isForMainThreadOnly && !IsMainThread()) return;
    // If listener A logs, B still hears it. If B then logs too, neither is called, since both are
    // still running on this thread.
    if (std::ranges::find(_calledHere, this) != _calledHere.end()) return;
    _calledHere.push_back(this);
    try {
      _listener(message, stack, type);
    } catch (...) {
      // Printing directly keeps the failure away from the listeners, which might fail again. Since
      // nothing escapes from here, the entry in _calledHere is always removed.
      Print("A log listener failed: " + DescribeException(std::current_exception()));
    }
    _calledHere.pop_back();
  }

 private:
  // The listeners that are being called on this thread, innermost last.
  static thread_local std::vector<const Listening*> _calledHere;

  const Log::Listener _listener;
  const bool _isForMainThreadOnly;
};

thread_local std::vector<const Listening*> Listening::_calledHere;

std::string TypeName(const std::type_info* type) {
  if (!type) return "exception";
  const std::string name = Demangle(type->name());
  // Searching backwards from the first "<" ignores scopes inside template arguments: "A::B<C::D>"
  // becomes "B<C::D>". Without a "<", the whole name is searched.
  const size_t scope = name.rfind("::", name.find('<'));
  return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace

void Log::Exception(const std::exception& error, Object object) {
  // Unlike the overload for exception_ptr, this one doesn't add nested errors.
  Write(LogType::Exception, TypeName(&typeid(error)) + ": " + error.what(), object);
}

void Log::Exception(const std::exception_ptr& error, Object object) {
  Write(LogType::Exception, DescribeException(error), object);
}

void Log::ShowInTerminal(bool isShown) {
  isShownInTerminal = isShown;
}

void Log::Write(LogType type, std::string_view message, Object object) {
  const Listeners& listeners = GetListeners();
  const bool isHeard = static_cast<bool>(listeners);
  if (isShownInTerminal || !isHeard) Print(type, message, object);
  if (isHeard) listeners(message, type == LogType::Log ? std::string() : StackText(1), type);
}

Subscription Log::Listen(Listener listener) {
  return GetListeners().Subscribe(Listening(std::move(listener), true));
}

Subscription Log::ListenOnAnyThread(Listener listener) {
  return GetListeners().Subscribe(Listening(std::move(listener), false));
}

std::string DescribeException(const std::exception_ptr& error) try {
  if (!error) return "exception";
  // The type of a stored exception shows only when it is caught, so it is thrown again for the
  // handlers below. Nested errors go through the same steps recursively.
  std::rethrow_exception(error);
} catch (const std::exception& known) {
  std::string text = TypeName(&typeid(known)) + ": " + known.what();
  const auto* const outer = dynamic_cast<const std::nested_exception*>(&known);
  if (outer && outer->nested_ptr()) text += " ---> " + DescribeException(outer->nested_ptr());
  return text;
} catch (...) {
  return TypeName(abi::__cxa_current_exception_type());
}

}  // namespace Platform
