/*
 * Stores, logs or distributes measured times. The caching receiver keeps results in order of
 * arrival until they are replayed into another receiver, while the aggregate forwards both results
 * and replays to its members in list order.
 */
#include "framework/core/kernel/monitoring_receivers.h"

#include "base/number_text.h"
#include "framework/core/log/ostrel_logger.h"

namespace Ostrel::Core {

void CachedMonitoringReceiver::ReceiveResult(const std::string& section,
                                             double elapsedMilliseconds) {
  const std::lock_guard lock(_lock);
  _cachedResults.push_back({section, elapsedMilliseconds});
}

void CachedMonitoringReceiver::DumpCacheTo(IMonitoringReceiver& targetReceiver) {
  std::unique_lock lock(_lock);
  // The results are copied so that the lock isn't held while the target runs. The target may
  // therefore report back to this receiver without a deadlock. The cache isn't emptied, so a
  // second dump passes on the same results again.
  const std::vector<PerformanceMonitoringResult> results = _cachedResults;
  lock.unlock();
  for (const auto& result : results) {
    targetReceiver.ReceiveResult(result.Section, result.ElapsedTime);
  }
}

void LoggingMonitoringReceiver::ReceiveResult(const std::string& section,
                                              double elapsedMilliseconds) {
  _log->Info("Section '" + section + "' took '" + *Base::FormatNumber(elapsedMilliseconds, "G15") +
             "'ms");
}

void AggregateMonitoringReceiver::ReceiveResult(const std::string& section,
                                                double elapsedMilliseconds) {
  for (const auto& receiver : _receivers)
    receiver->ReceiveResult(section, elapsedMilliseconds);
}

void AggregateMonitoringReceiver::DumpCacheTo(IMonitoringReceiver& targetReceiver) {
  for (const auto& receiver : _receivers)
    receiver->DumpCacheTo(targetReceiver);
}

}  // namespace Ostrel::Core
