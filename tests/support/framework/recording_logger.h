#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "framework/core/log/logger.h"

namespace Ostrel::Core {

// Records each log message as one line, such as "Error: no such file | its additional line".
class RecordingLogger final : public IOstrelLogger {
 public:
  using IOstrelLogger::Error;
  using IOstrelLogger::Exception;
  using IOstrelLogger::Warning;
  void Info(std::string_view text, Context = nullptr) override { Record("Info", text, {}); }
  void Warning(std::string_view text, Context, const Lines& lines) override {
    Record("Warning", text, lines);
  }
  void Error(std::string_view text, Context, const Lines& lines) override {
    Record("Error", text, lines);
  }
  void Exception(const std::exception_ptr& e, Context, const Lines& lines) override;

  // What was logged since the last call.
  Lines TakeLines();

 private:
  void Record(std::string_view kind, std::string_view text, const Lines& lines);

  std::mutex _lock;
  Lines _lines;
};

}  // namespace Ostrel::Core
