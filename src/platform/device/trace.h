#pragma once

#include <memory>
#include <string_view>

namespace Platform {

class TraceListener {
 public:
  virtual ~TraceListener() = default;
  virtual void Write(std::string_view message) = 0;
  virtual void WriteLine(std::string_view message) = 0;
};

// The trace channel of the process: whatever is written to it goes to every listener, in the order
// in which they were added. It may be used from any thread.
class Trace {
 public:
  static void AddListener(std::shared_ptr<TraceListener> listener);
  static void RemoveListener(const std::shared_ptr<TraceListener>& listener);

  static void Write(std::string_view message);
  static void WriteLine(std::string_view message);
};

}  // namespace Platform
