#pragma once

#include <utility>

#include "base/callback.h"
#include "platform/device/clock.h"

namespace Ostrel::Vantic::Performance {

// A value that is recalculated at most once per interval.
template <class T>
class UpdateInterval {
 public:
  UpdateInterval(const Platform::Clock& clock, float intervalSeconds, Base::Callback<T()> calculate)
      : IntervalSeconds(intervalSeconds),
        _stopwatch(clock),
        _calculate(std::move(calculate)),
        _value(_calculate()) {}

  const T& GetValue() {
    if (_stopwatch.ElapsedSeconds() >= IntervalSeconds) Recalculate();
    return _value;
  }
  void Recalculate() {
    _value = _calculate();
    _stopwatch.Restart();
  }

  float IntervalSeconds;

 private:
  Platform::Stopwatch _stopwatch;
  Base::Callback<T()> _calculate;
  T _value;
};

}  // namespace Ostrel::Vantic::Performance
