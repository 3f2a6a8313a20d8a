#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>

namespace Platform {

// The clocks of the device. Code that needs the time gets a clock passed in, so that tests can set
// it. Clocks may be read from any thread.
class Clock {
 public:
  using Moment = std::chrono::system_clock::time_point;

  virtual ~Clock() = default;

  virtual Moment Now() const = 0;
  // How far the local time is ahead of UTC at that moment, daylight saving included.
  virtual std::chrono::seconds LocalOffset(Moment moment) const = 0;
  // Neither uptime ever jumps or goes back, even if the device's clock is changed. Uptime stands
  // still while the device sleeps, UptimeWithSleep goes on.
  virtual std::chrono::nanoseconds Uptime() const = 0;
  virtual std::chrono::nanoseconds UptimeWithSleep() const = 0;

  int64_t UnixSeconds() const;
};

class SystemClock final : public Clock {
 public:
  Moment Now() const override;
  std::chrono::seconds LocalOffset(Moment moment) const override;
  std::chrono::nanoseconds Uptime() const override;
  std::chrono::nanoseconds UptimeWithSleep() const override;
};

// A clock that stands still until it is advanced.
class ManualClock final : public Clock {
 public:
  explicit ManualClock(int64_t unixSeconds = 1'700'000'000);

  Moment Now() const override { return _now; }
  std::chrono::seconds LocalOffset(Moment) const override { return _localOffset; }
  std::chrono::nanoseconds Uptime() const override { return _uptime; }
  std::chrono::nanoseconds UptimeWithSleep() const override { return Uptime() + _slept.load(); }

  void Advance(std::chrono::nanoseconds time);
  void AdvanceSeconds(double seconds);
  // Advances the time as if the device had been asleep.
  void Sleep(std::chrono::nanoseconds time);
  // Changes the date, as a player may do, but not the uptime.
  void SetNow(Moment now) { _now = now; }
  void SetLocalOffset(std::chrono::seconds offset) { _localOffset = offset; }

 private:
  std::atomic<Moment> _now;
  std::atomic<std::chrono::nanoseconds> _uptime{std::chrono::nanoseconds(0)};
  std::atomic<std::chrono::nanoseconds> _slept{std::chrono::nanoseconds(0)};
  std::atomic<std::chrono::seconds> _localOffset{std::chrono::seconds(0)};
};

class Stopwatch {
 public:
  explicit Stopwatch(const Clock& clock) : _clock(&clock), _start(clock.Uptime()) {}

  void Restart() { _start = _clock->Uptime(); }
  std::chrono::nanoseconds Elapsed() const { return _clock->Uptime() - _start; }
  double ElapsedSeconds() const { return std::chrono::duration<double>(Elapsed()).count(); }

 private:
  const Clock* _clock;
  std::chrono::nanoseconds _start;
};

}  // namespace Platform
