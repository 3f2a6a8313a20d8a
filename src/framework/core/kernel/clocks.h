#pragma once

#include <chrono>
#include <cstdint>

namespace Ostrel::Core {

// The clock of one run of the game. It may be read from any thread.
class ITimestampGenerator {
 public:
  virtual ~ITimestampGenerator() = default;
  virtual double GetMillisecondsFromStartupDouble() = 0;
  virtual double GetSecondsFromStartup() = 0;
};

// Runs from its creation on.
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

// The device's own clock.
class UnixTimeProvider final : public IUnixTimeProvider {
 public:
  int64_t GetUnixTimeSeconds() override {
    using namespace std::chrono;
    return floor<seconds>(system_clock::now().time_since_epoch()).count();
  }
};

}  // namespace Ostrel::Core
