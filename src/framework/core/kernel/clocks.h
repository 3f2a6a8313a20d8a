#pragma once

#include <chrono>
#include <cstdint>
#include <memory>

#include "platform/device/host.h"

namespace Ostrel::Core {

// The clock of one run of the game. Can be read from any thread.
class ITimestampGenerator {
 public:
  virtual ~ITimestampGenerator() = default;
  virtual double GetMillisecondsFromStartupDouble() = 0;
  virtual double GetSecondsFromStartup() = 0;
};

// Measures the real time since its creation. The clock of Platform::Host can't be used for this,
// because in tests it may stand still during a frame.
class TimestampGenerator final : public ITimestampGenerator {
 public:
  double GetMillisecondsFromStartupDouble() override { return GetSecondsFromStartup() * 1000; }
  double GetSecondsFromStartup() override {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
  }

 private:
  const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

class ZeroTimestampGenerator final : public ITimestampGenerator {
 public:
  double GetMillisecondsFromStartupDouble() override { return 0; }
  double GetSecondsFromStartup() override { return 0; }
};

class IUnixTimeProvider {
 public:
  virtual ~IUnixTimeProvider() = default;
  virtual int64_t GetUnixTimeSeconds() = 0;
};

// Reads the clock of Platform::Host, which tests can set, or the system's clock if there is no
// Platform::Runtime.
class UnixTimeProvider final : public IUnixTimeProvider {
 public:
  int64_t GetUnixTimeSeconds() override { return _clock->UnixSeconds(); }

 private:
  static std::shared_ptr<const Platform::Clock> FindClock() {
    if (Platform::Runtime::Exists()) return Platform::Host::Current().SharedClock();
    return std::make_shared<Platform::SystemClock>();
  }

  const std::shared_ptr<const Platform::Clock> _clock = FindClock();
};

}  // namespace Ostrel::Core
