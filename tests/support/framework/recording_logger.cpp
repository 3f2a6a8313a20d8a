#include "tests/support/framework/recording_logger.h"

#include <utility>

namespace Ostrel::Core {

void RecordingLogger::Exception(const std::exception_ptr& e, Context, const Lines& lines) {
  try {
    std::rethrow_exception(e);
  } catch (const std::exception& error) {
    Record("Exception", error.what(), lines);
  } catch (...) {
    Record("Exception", "of an unknown type", lines);
  }
}

IOstrelLogger::Lines RecordingLogger::TakeLines() {
  const std::lock_guard lock(_lock);
  return std::exchange(_lines, {});
}

void RecordingLogger::Record(std::string_view kind, std::string_view text, const Lines& lines) {
  std::string line = std::string(kind) + ": " + std::string(text);
  for (const std::string& more : lines)
    line += " | " + more;
  const std::lock_guard lock(_lock);
  _lines.push_back(std::move(line));
}

}  // namespace Ostrel::Core
