#pragma once

#include <atomic>
#include <cstdint>

namespace Ostrel::Core::Threading {

class ThreadSafeBool {
 public:
  bool Value() const { return _value; }
  void SetValue(bool value) { _value = value; }

 private:
  std::atomic<bool> _value = false;
};

class ThreadSafeLong {
 public:
  int64_t Value() const { return _value; }
  void SetValue(int64_t value) { _value = value; }
  // Returns the new value.
  int64_t Add(int64_t value) { return _value += value; }

 private:
  std::atomic<int64_t> _value = 0;
};

}  // namespace Ostrel::Core::Threading
