/*
 * Turns log calls into timed lines and distributes them. Warnings, errors and exceptions first log
 * their circumstances as separate Info lines, so the line itself comes last. All of these lines
 * pass through PrintMessage, which gives the formatted line to the log writer and then either has
 * the bare message printed through the dispatcher or raises the message event with the formatted
 * line. The dispatcher can be replaced while other threads log, so it has its own lock.
 */
#include "framework/core/log/ostrel_logger.h"

#include <charconv>
#include <cmath>
#include <ctime>
#include <iterator>

#include "base/number_text.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/log/log_remover.h"
#include "platform/device/log.h"
#include "platform/device/stack_text.h"
#include "platform/scene/game_object.h"

namespace Ostrel::Core {
namespace {

constexpr std::string_view NameOf(Priority priority) {
  // The enum's value is the index, so the names must stay in the order of Priority.
  constexpr std::string_view names[] = {"DEBUG", "TRACE", "INFO", "WARNING", "ERROR", "EXCEPTION"};
  return names[static_cast<int>(priority)];
}

std::string LocalDateAndTime() {
  const std::time_t now = std::time(nullptr);
  std::tm local;
  localtime_r(&now, &local);
  char text[32];
  return {text, std::strftime(text, sizeof(text), "%m/%d/%Y %H:%M:%S", &local)};
}

// Appends the number with up to 15 significant digits. Whole nanoseconds, which clocks return, are
// written in a faster way.
void AppendSeconds(std::string& line, double seconds) {
  constexpr int64_t second = 1'000'000'000;
  // Below 1e6 seconds there are at most six digits before the point and nine after it, which keeps
  // to the 15 digits. For larger values the 0 fails the comparison below, which leads to the
  // general format.
  const int64_t nanoseconds = seconds < 1e6 ? std::llround(seconds * second) : 0;
  // Converting back shows whether the value is a whole number of nanoseconds: 12.05 becomes
  // 12050000000 and returns as 12.05, so it takes the fast way. Zero and negative values take the
  // general one.
  if (seconds < 0.0001 || static_cast<double>(nanoseconds) / second != seconds) {
    line += *Base::FormatNumber(seconds, "G15");
    return;
  }
  char text[24];
  char* end = std::to_chars(text, std::end(text), nanoseconds / second).ptr;
  if (int64_t rest = nanoseconds % second) {
    *end++ = '.';
    // Writes digits until nothing is left, so there are no trailing zeros. For 12.05 the rest is
    // 50000000: the first unit, 100000000, gives '0', the next gives '5', and the loop ends with
    // "12.05".
    for (int64_t unit = second / 10; rest > 0; rest %= unit, unit /= 10) {
      *end++ = static_cast<char>('0' + rest / unit);
    }
  }
  line.append(text, end);
}

void PrintOnConsole(Priority priority, const std::string& message,
                    const std::exception_ptr& exception, IOstrelLogger::Context context) {
  switch (priority) {
    case Priority::Warning:
      return Platform::Log::Warning(message, context);
    case Priority::Error:
      return Platform::Log::Error(message, context);
    case Priority::Exception:
      // The console gets the exception object itself if there is one. A startup line can have this
      // priority without an exception, and is then written as text.
      return exception ? Platform::Log::Exception(exception, context)
                       : Platform::Log::Write(Platform::LogType::Exception, message, context);
    default:
      return Platform::Log::Info(message, context);
  }
}

}  // namespace

OstrelLogger::OstrelLogger(std::shared_ptr<ITimestampGenerator> timestampGenerator,
                           std::shared_ptr<ILogWriter> logWriter,
                           std::shared_ptr<LogRemover> logRemover)
    : _timestampGenerator(std::move(timestampGenerator)),
      _logWriter(std::move(logWriter)),
      _logRemover(std::move(logRemover)) {
  // Goes straight to the writer, so this line has no seconds before it and raises no event.
  _logWriter->Add("LOG " + LocalDateAndTime());
}

OstrelLogger::~OstrelLogger() {
  // The writer is shared and may outlive the logger, so it is shut down explicitly.
  _logWriter->Shutdown();
}

void OstrelLogger::Info(std::string_view text, Context context) {
  PrintContext(context);
  PrintMessage(Priority::Info, text, context);
}

void OstrelLogger::Warning(std::string_view text, Context context, const Lines& additionalInfo) {
  PrintCircumstances("WARNING", context, additionalInfo);
  PrintMessage(Priority::Warning, text, context);
}

void OstrelLogger::Error(std::string_view text, Context context, const Lines& additionalInfo) {
  PrintCircumstances("ERROR", context, additionalInfo);
  PrintMessage(Priority::Error, text, context);
}

void OstrelLogger::Exception(const std::exception_ptr& e, Context context,
                             const Lines& additionalInfo) {
  PrintCircumstances("EXCEPTION", context, additionalInfo);
  PrintMessage(Priority::Exception, {}, context, e);
}

void OstrelLogger::PrintStartupLog(Priority priority, std::string_view message) {
  // Skips PrintCircumstances, so even a startup error gets no stack trace.
  PrintMessage(priority, "(startup log) " + std::string(message));
}

int OstrelLogger::CleanUp(int keepLogsAmount) {
  return _logRemover->CleanUp(keepLogsAmount);
}

void OstrelLogger::SetDispatcher(std::shared_ptr<Threading::IDispatcher> dispatcher) {
  const std::lock_guard lock(_dispatcherLock);
  // After the swap, the parameter holds the old dispatcher, which is therefore released only after
  // the lock.
  _dispatcher.swap(dispatcher);
}

std::string OstrelLogger::FormatMessage(Priority priority, std::string_view message,
                                        ITimestampGenerator& timestampGenerator) {
  std::string line = "[";
  // 32 is enough for the longest prefix made the fast way: "[999999.123456789] " has 19 characters
  // and "[EXCEPTION] " has 12.
  line.reserve(message.size() + 32);
  AppendSeconds(line, timestampGenerator.GetSecondsFromStartup());
  line += "] ";
  // Relies on the order of the enum. At 12.05 seconds, the warning "low" becomes "[12.05]
  // [WARNING] low", but an Info line is just "[12.05] low".
  if (priority >= Priority::Warning) line.append("[").append(NameOf(priority)).append("] ");
  return line.append(message);
}

Priority OstrelLogger::ConvertPriority(Platform::LogType type) {
  switch (type) {
    case Platform::LogType::Error:
    case Platform::LogType::Assert:
      return Priority::Error;
    case Platform::LogType::Log:
      return Priority::Info;
    case Platform::LogType::Exception:
      return Priority::Exception;
    default:
      return Priority::Warning;
  }
}

std::string OstrelLogger::GetHierarchy(Context target) {
  // A component stands for the object it belongs to. A null target, or one of another type, leaves
  // `object` null and gives an empty string.
  const auto* object = dynamic_cast<const Platform::GameObject*>(target);
  if (const auto* component = dynamic_cast<const Platform::Component*>(target)) {
    object = &component->Object();
  }
  std::string names;
  for (; object; object = object->Parent())
    names.insert(0, object->Name() + ".");
  // Cuts the dot after the last name: "Root.Child." becomes "Root.Child". If nothing but dots is
  // left, npos + 1 wraps around to 0 and the result is empty.
  names.resize(names.find_last_not_of('.') + 1);
  return names;
}

void OstrelLogger::PrintContext(Context context) {
  if (context) PrintMessage(Priority::Info, "Context: " + GetHierarchy(context));
}

void OstrelLogger::PrintAdditionalInfo(std::string_view source, const Lines& additionalInfo) {
  for (const std::string& line : additionalInfo) {
    PrintMessage(Priority::Info, std::string(source) + " INFO: " + line);
  }
}

// These lines have Info priority. Without verbose mode they go to the file and the event, while
// the warning or error that follows can still be printed on the console.
void OstrelLogger::PrintCircumstances(std::string_view source, Context context,
                                      const Lines& additionalInfo) {
  PrintContext(context);
  PrintAdditionalInfo(source, additionalInfo);
  PrintMessage(Priority::Info, "Stacktrace:\n" + Platform::StackText(2));
}

void OstrelLogger::PrintMessage(Priority priority, std::string_view message, Context context,
                                const std::exception_ptr& exception) {
  // Declared outside the block because `message` may point into it until the end of the method.
  std::string withException;
  if (exception) {
    withException.append(message).append(message.empty() ? "$" : "\n$");
    // The view is taken after the description is appended, since appending may move the string's
    // memory.
    message = withException += Platform::DescribeException(exception);
  }
  const std::string line = FormatMessage(priority, message, *_timestampGenerator);
  _logWriter->Add(line);
  if (const auto dispatcher = ConsoleFor(priority)) {
    // The action may run after this call has returned, so it owns a copy of the text instead of
    // the view. It doesn't capture the logger.
    dispatcher->TryExecuteOnMainThread(
        [=, text = std::string(message)] { PrintOnConsole(priority, text, exception, context); });
  } else {
    // The event's text points into `line`, so a listener that keeps it must copy it.
    LogMessageEvent({priority, line});
  }
}

// Returns the dispatcher for printing, or null if lines of this priority are not printed.
std::shared_ptr<Threading::IDispatcher> OstrelLogger::ConsoleFor(Priority priority) const {
  if (!IsVerboseMode && priority < Priority::Warning) return nullptr;
  const std::lock_guard lock(_dispatcherLock);
  // The returned copy keeps the dispatcher alive if it is replaced meanwhile. It also lets the
  // caller wait for the main thread without holding the lock, which the main thread may need for
  // its own logging.
  return _dispatcher;
}

}  // namespace Ostrel::Core
