#include "platform/device/clock.h"

#include <ctime>

namespace Platform {

int64_t Clock::UnixSeconds() const {
  return std::chrono::floor<std::chrono::seconds>(Now()).time_since_epoch().count();
}

Clock::Moment SystemClock::Now() const {
  return std::chrono::system_clock::now();
}

std::chrono::seconds SystemClock::LocalOffset(Moment moment) const {
  const std::time_t time = std::chrono::system_clock::to_time_t(moment);
  std::tm local{};
  localtime_r(&time, &local);
  return std::chrono::seconds(local.tm_gmtoff);
}

std::chrono::nanoseconds SystemClock::Uptime() const {
  return std::chrono::steady_clock::now().time_since_epoch();
}

std::chrono::nanoseconds SystemClock::UptimeWithSleep() const {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

ManualClock::ManualClock(int64_t unixSeconds) : _now(Moment(std::chrono::seconds(unixSeconds))) {}

void ManualClock::Advance(std::chrono::nanoseconds time) {
  _now = _now.load() + std::chrono::duration_cast<Moment::duration>(time);
  _uptime = _uptime.load() + time;
}

void ManualClock::Sleep(std::chrono::nanoseconds time) {
  _now = _now.load() + std::chrono::duration_cast<Moment::duration>(time);
  _slept = _slept.load() + time;
}

void ManualClock::AdvanceSeconds(double seconds) {
  Advance(std::chrono::round<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds)));
}

}  // namespace Platform
