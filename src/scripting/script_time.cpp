/*
 * Keeps a budget of seconds that fills while no script runs and drains while one does; each
 * `Begin` needs an `End`, and only the outermost pair changes the budget.
 */
#include "scripting/script_time.h"

#include <algorithm>
#include <chrono>

namespace Brannick::Scripting {

namespace {

constexpr double kSecondsAtOnce = 2;
constexpr double kSecondsAhead = 10;
constexpr double kShare = 0.5;

}  // namespace

ScriptTime::ScriptTime(std::shared_ptr<const Platform::Clock> clock)
    : _clock(std::move(clock)), _left(kSecondsAhead), _changed(Now()) {}

double ScriptTime::Now() const {
  return std::chrono::duration<double>(_clock->Uptime()).count();
}

double ScriptTime::Begin() {
  const double now = Now();
  if (_depth++ == 0) {
    // Four idle seconds add two, but never beyond ten in all.
    _left = std::min(kSecondsAhead, _left + (now - _changed) * kShare);
    _changed = now;
  }
  return std::min(now + kSecondsAtOnce, _changed + _left);
}

void ScriptTime::End() {
  if (--_depth > 0) return;
  const double now = Now();
  _left = std::max(0.0, _left - (now - _changed));
  _changed = now;
}

}  // namespace Brannick::Scripting
