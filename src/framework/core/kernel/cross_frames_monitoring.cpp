/*
 * Times named sections and passes the results to a receiver that can be replaced at run time.
 * MarkSection starts a section from the pool, and StopSection reports its elapsed time and gives
 * it back. The receiver is looked up again at the stop, so a section can report to a newer
 * receiver than the one present at its start.
 */
#include "framework/core/kernel/cross_frames_monitoring.h"

#include "framework/core/kernel/clocks.h"

namespace Ostrel::Core {

CrossFramesMonitoring::CrossFramesMonitoring(
    std::shared_ptr<IMonitoringReceiver> monitoringReceiver,
    std::shared_ptr<ITimestampGenerator> timestampGenerator,
    std::shared_ptr<ZeroTimestampGenerator> zeroTimestampGenerator,
    std::shared_ptr<IMonitoringConfiguration> configuration, std::shared_ptr<OstrelLogger> logger)
    : Configuration(std::move(configuration)),
      _monitoringReceiver(std::move(monitoringReceiver)),
      _timestampGenerator(std::move(timestampGenerator)),
      _zeroTimestampGenerator(std::move(zeroTimestampGenerator)),
      _sectionsPool(std::move(logger)) {}

std::shared_ptr<IMonitoringReceiver> CrossFramesMonitoring::MonitoringReceiver() const {
  const std::lock_guard lock(_receiverLock);
  return _monitoringReceiver;
}

void CrossFramesMonitoring::SetMonitoringReceiver(std::shared_ptr<IMonitoringReceiver> receiver) {
  // MonitoringReceiver() locks _receiverLock itself, and a std::mutex can't be locked twice by one
  // thread, so this must come before the lock below.
  const auto before = MonitoringReceiver();
  if (before && receiver) before->DumpCacheTo(*receiver);
  const std::lock_guard lock(_receiverLock);
  _monitoringReceiver = std::move(receiver);
}

OpenSection CrossFramesMonitoring::MarkSection(std::string_view sectionName,
                                               std::string_view subSectionName, bool logDuration) {
  if (!MonitoringReceiver() || !Configuration->ShouldMonitorSection(sectionName)) return nullptr;
  // This clock reads 0 at every moment, so the section is still reported but nothing is measured.
  std::shared_ptr<ITimestampGenerator> clock = _zeroTimestampGenerator;
  if (logDuration) clock = _timestampGenerator;
  return OpenSection(_sectionsPool.Start(*this, std::move(clock), sectionName, subSectionName));
}

void CrossFramesMonitoring::StopSection(MonitoringSection& section) {
  // The local pointer keeps the receiver alive during the call, even if another thread replaces
  // it.
  if (const auto receiver = MonitoringReceiver()) {
    receiver->ReceiveResult(section.Section(), section.GetElapsedTime());
  }
  // Comes last because the report reads the section, and happens even without a receiver.
  _sectionsPool.Return(section);
}

}  // namespace Ostrel::Core
