#pragma once

#include <chrono>

namespace Platform {

// The clocks of the device. Whoever needs the time is handed one, so that tests can set it.
class Clock {
 public:
  using Moment = std::chrono::system_clock::time_point;

  virtual ~Clock() = default;

  virtual Moment Now() const = 0;
  // How far the local time is ahead of UTC at that moment, daylight saving included.
  virtual std::chrono::seconds LocalOffset(Moment moment) const = 0;
  // Never jumps and never goes back, whatever is done to the device's clock.
  virtual std::chrono::nanoseconds Uptime() const = 0;

  int64_t UnixSeconds() const;
};

class SystemClock final : public Clock {
 public:
  Moment Now() const override;
  std::chrono::seconds LocalOffset(Moment moment) const override;
  std::chrono::nanoseconds Uptime() const override;
};

// Stands still until it is moved.
class ManualClock final : public Clock {
 public:
  explicit ManualClock(int64_t unixSeconds = 1'700'000'000);

  Moment Now() const override { return _now; }
  std::chrono::seconds LocalOffset(Moment) const override { return _localOffset; }
  std::chrono::nanoseconds Uptime() const override { return _uptime; }

  void Advance(std::chrono::nanoseconds time);
  void AdvanceSeconds(double seconds);
  // Changes the date, as a player may do, but not the uptime.
  void SetNow(Moment now) { _now = now; }
  void SetLocalOffset(std::chrono::seconds offset) { _localOffset = offset; }

 private:
  Moment _now;
  std::chrono::nanoseconds _uptime{0};
  std::chrono::seconds _localOffset{0};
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
