#include "net/transport/dynamic_timeout.h"

#include "base/format.h"

namespace Brannick::Net {

int32_t NetworkDynamicTimeout::CurrentTimestampMilliseconds() const {
  const std::lock_guard lock(_lock);
  return After(_increments);
}

// Logs after releasing the lock, since the main thread may be waiting for the lock.
void NetworkDynamicTimeout::Increment() {
  std::unique_lock lock(_lock);
  if (_steps.InitialMilliseconds == 0 || _increments >= _steps.MaxIncrements) return;
  const int32_t current = After(++_increments);
  lock.unlock();
  _logger->Info(Base::Format("network timeout incremented, current: {0} [ms]", current));
}

void NetworkDynamicTimeout::Decrement(int64_t lastDurationMilliseconds) {
  std::unique_lock lock(_lock);
  if (_increments < 1 || lastDurationMilliseconds > After(_increments - 1)) return;
  const int32_t current = After(--_increments);
  lock.unlock();
  _logger->Info(Base::Format("network timeout decremented, current: {0} [ms]", current));
}

}  // namespace Brannick::Net
