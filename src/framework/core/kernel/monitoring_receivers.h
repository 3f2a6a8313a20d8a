/*
 * Defines the places where a monitor can send its results. They share one interface, so a monitor
 * can start with a cache and later be given another receiver, into which the cache is dumped. Only
 * the caching receiver holds results of its own.
 */
#pragma once

#include <mutex>
#include <vector>

#include "framework/core/kernel/container.h"
#include "framework/core/kernel/monitoring.h"

namespace Ostrel::Core {

class OstrelLogger;

// Stores monitoring results, so that they can be passed on to the receiver that replaces this one.
class CachedMonitoringReceiver final : public IMonitoringReceiver {
 public:
  void ReceiveResult(const std::string& section, double elapsedMilliseconds) override;
  void DumpCacheTo(IMonitoringReceiver& targetReceiver) override;

 private:
  struct PerformanceMonitoringResult {
    std::string Section;
    double ElapsedTime;
  };
  // Guards the cached results, as they may be added and dumped on different threads.
  std::mutex _lock;
  std::vector<PerformanceMonitoringResult> _cachedResults;
};

class LoggingMonitoringReceiver final : public IMonitoringReceiver {
 public:
  using Parameters = Core::Parameters<OstrelLogger>;

  explicit LoggingMonitoringReceiver(std::shared_ptr<OstrelLogger> log) : _log(std::move(log)) {}

  void ReceiveResult(const std::string& section, double elapsedMilliseconds) override;
  // Results are logged as they arrive, so there is nothing to pass on.
  void DumpCacheTo(IMonitoringReceiver&) override {}

 private:
  const std::shared_ptr<OstrelLogger> _log;
};

// Treats several receivers as one. The list is fixed at construction and must not contain null,
// because its entries are called without a check.
class AggregateMonitoringReceiver final : public IMonitoringReceiver {
 public:
  explicit AggregateMonitoringReceiver(std::vector<std::shared_ptr<IMonitoringReceiver>> receivers)
      : _receivers(std::move(receivers)) {}

  void ReceiveResult(const std::string& section, double elapsedMilliseconds) override;
  void DumpCacheTo(IMonitoringReceiver& targetReceiver) override;

 private:
  const std::vector<std::shared_ptr<IMonitoringReceiver>> _receivers;
};

// Discards all results, for places that need a receiver but no output.
class NullMonitoringReceiver final : public IMonitoringReceiver {
 public:
  void ReceiveResult(const std::string&, double) override {}
  void DumpCacheTo(IMonitoringReceiver&) override {}
};

}  // namespace Ostrel::Core
