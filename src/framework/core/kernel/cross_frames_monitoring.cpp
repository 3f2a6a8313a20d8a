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

void CrossFramesMonitoring::SetMonitoringReceiver(std::shared_ptr<IMonitoringReceiver> receiver) {
  if (_monitoringReceiver && receiver) _monitoringReceiver->DumpCacheTo(*receiver);
  _monitoringReceiver = std::move(receiver);
}

OpenSection CrossFramesMonitoring::MarkSection(std::string_view sectionName,
                                               std::string_view subSectionName, bool logDuration) {
  if (!_monitoringReceiver || !Configuration->ShouldMonitorSection(sectionName)) return nullptr;
  std::shared_ptr<ITimestampGenerator> clock = _zeroTimestampGenerator;
  if (logDuration) clock = _timestampGenerator;
  return OpenSection(_sectionsPool.Start(*this, std::move(clock), sectionName, subSectionName));
}

void CrossFramesMonitoring::StopSection(MonitoringSection& section) {
  if (_monitoringReceiver) {
    _monitoringReceiver->ReceiveResult(section.Section(), section.GetElapsedTime());
  }
  _sectionsPool.Return(section);
}

}  // namespace Ostrel::Core
