/*
 * Times one section with the monitor's clock and reports to that monitor when it stops. Initialize
 * must come before the other calls, and resets everything, so that a used object can start again.
 */
#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/monitoring.h"
#include "platform/device/log.h"

namespace Ostrel::Core {

void MonitoringSection::Initialize(IMonitoring& monitoring,
                                   std::shared_ptr<ITimestampGenerator> timestampGenerator,
                                   std::string section) {
  _monitoring = &monitoring;
  _timestampGenerator = std::move(timestampGenerator);
  _section = std::move(section);
  _startTimestamp = _endTimestamp = _timestampGenerator->GetMillisecondsFromStartupDouble();
  _timerStopped = false;
}

void MonitoringSection::Dispose() {
  // The end time is fixed before the monitor is told, because the monitor may ask for the elapsed
  // time. A start at 100 and an end at 130 give 30 ms.
  _timerStopped = true;
  _endTimestamp = _timestampGenerator->GetMillisecondsFromStartupDouble();
  // This comes last, because the monitor may reuse the object from here on.
  _monitoring->StopSection(*this);
}

double MonitoringSection::GetElapsedTime() const {
  const double end =
      _timerStopped ? _endTimestamp : _timestampGenerator->GetMillisecondsFromStartupDouble();
  return end - _startTimestamp;
}

void StopAtScopeEnd::operator()(MonitoringSection* section) const {
  Platform::Log::Guard([section] { section->Dispose(); });
}

}  // namespace Ostrel::Core
