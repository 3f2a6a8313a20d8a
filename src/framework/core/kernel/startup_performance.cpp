/*
 * Measures start-up steps and delivers their times to the cross-frame monitoring. A monitor object
 * reports when it is destroyed, and StartupPerformance passes the result on, or keeps it while no
 * monitoring is alive.
 */
#include "framework/core/kernel/startup_performance.h"

#include "framework/core/kernel/monitoring.h"
#include "platform/device/log.h"

namespace Ostrel::Core {
namespace {

void PassOn(ICrossFramesMonitoring& monitoring, const StartupPerformanceSingleResults& results) {
  // Without a receiver, the result is dropped, not cached.
  if (const auto receiver = monitoring.MonitoringReceiver()) {
    receiver->ReceiveResult(results.Section, results.ElapsedMilliseconds);
  }
}

}  // namespace

void StartupPerformance::MeasurementFinished(const StartupPerformanceSingleResults& results) {
  std::shared_ptr<ICrossFramesMonitoring> target;
  {
    const std::lock_guard lock(_lock);
    // The check and the caching share one lock with SetSingleFrameMonitoring, so a result can't be
    // cached unnoticed while a target is being set.
    target = _targetMonitoring.lock();
    if (!target) _cachedMonitors.push_back(results);
  }
  // Called without the lock, so that a receiver may report another measurement.
  if (target) PassOn(*target, results);
}

void StartupPerformance::SetSingleFrameMonitoring(
    std::weak_ptr<ICrossFramesMonitoring> monitoring) {
  const auto target = monitoring.lock();
  std::vector<StartupPerformanceSingleResults> waiting;
  {
    const std::lock_guard lock(_lock);
    _targetMonitoring = std::move(monitoring);
    // If the new monitoring is already gone, the results stay cached for the next one.
    if (target) waiting.swap(_cachedMonitors);
  }
  for (const auto& results : waiting)
    PassOn(*target, results);
}

std::unique_ptr<StartupPerformanceMonitor> StartupPerformanceMonitor::CreateMonitor(
    std::shared_ptr<IStartupPerformance> root, std::string_view sectionName,
    const StartupPerformanceMonitor* parentMonitor) {
  if (!root) return nullptr;
  // A parent "Boot" and the section "Load" give "Boot.Load". The name is copied, so the parent may
  // be destroyed first.
  std::string name = parentMonitor ? parentMonitor->_sectionName + "." : "";
  name += sectionName;
  return std::unique_ptr<StartupPerformanceMonitor>(
      new StartupPerformanceMonitor(std::move(root), std::move(name)));
}

StartupPerformanceMonitor::StartupPerformanceMonitor(std::shared_ptr<IStartupPerformance> root,
                                                     std::string sectionName)
    : _root(std::move(root)),
      _sectionName(std::move(sectionName)),
      _start(std::chrono::steady_clock::now()) {}

StartupPerformanceMonitor::~StartupPerformanceMonitor() {
  const std::chrono::duration<double, std::milli> elapsed =
      std::chrono::steady_clock::now() - _start;
  // An exception must not leave a destructor, so Guard catches it.
  Platform::Log::Guard([&] { _root->MeasurementFinished({_sectionName, elapsed.count()}); });
}

}  // namespace Ostrel::Core
