/*
 * Measures nested sections with a stack. MarkSection pushes a section, and StopSection expects the
 * same one on top, reports its time under the full path and returns it to the pool. Sections must
 * therefore stop in the reverse order of their start.
 */
#include "framework/core/kernel/single_frame_monitoring.h"

#include "framework/core/log/ostrel_logger.h"

namespace Ostrel::Core {

SingleFrameMonitoring::SingleFrameMonitoring(
    std::shared_ptr<IMonitoringReceiver> monitoringReceiver,
    std::shared_ptr<ITimestampGenerator> timestampGenerator, std::shared_ptr<OstrelLogger> logger,
    std::shared_ptr<IMonitoringConfiguration> monitoringConfiguration)
    : MonitoringReceiver(std::move(monitoringReceiver)),
      MonitoringConfiguration(std::move(monitoringConfiguration)),
      _timestampGenerator(std::move(timestampGenerator)),
      _logger(std::move(logger)),
      _sectionsPool(_logger) {}

OpenSection SingleFrameMonitoring::MarkSection(std::string_view sectionName,
                                               std::string_view subSectionName) {
  // A null result is valid for callers, as an empty OpenSection stops nothing when its scope ends.
  if (!MonitoringReceiver || !MonitoringConfiguration->ShouldMonitorSection(sectionName)) {
    return nullptr;
  }
  MonitoringSection* section =
      _sectionsPool.Start(*this, _timestampGenerator, sectionName, subSectionName);
  if (section) _sections.push_back(section);
  return OpenSection(section);
}

void SingleFrameMonitoring::StopSection(MonitoringSection& section) {
  if (_sections.empty()) {
    _logger->Error("Stopping section '" + section.Section() +
                   "' but there is no sections on stack.");
  } else if (_sections.back() != &section) {
    _logger->Error(
        "Stopping section, but this is not the last top-most section. Stopping section: '" +
        section.Section() + "'. Current sections stack: " + GetCurrentSections() +
        ". Clearing all sections.");
    // After a wrong order the stack can't be trusted. The sections that are still open will each
    // find it empty or mismatched when they stop, so their times aren't reported.
    _sections.clear();
  } else {
    // Read before the pop, so that the path includes this section. With "Frame" and "Physics"
    // open, stopping "Physics" reports "Frame.Physics".
    const std::string name = GetCurrentSections();
    _sections.pop_back();
    if (MonitoringReceiver) MonitoringReceiver->ReceiveResult(name, section.GetElapsedTime());
  }
  // Returned in all cases, even after an error, and only once its name and time have been read.
  _sectionsPool.Return(section);
}

std::string SingleFrameMonitoring::GetCurrentSections() const {
  std::string names;
  for (const MonitoringSection* section : _sections) {
    if (!names.empty()) names += '.';
    names += section->Section();
  }
  return names;
}

}  // namespace Ostrel::Core
