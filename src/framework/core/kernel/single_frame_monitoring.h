/*
 * Declares the monitor for work that starts and ends in a strictly nested order. Its receiver and
 * configuration can be replaced while it is in use, whereas the clock and the logger are fixed.
 */
#pragma once

#include <vector>

#include "framework/core/kernel/container.h"
#include "framework/core/kernel/section_pool.h"

namespace Ostrel::Core {

class SingleFrameMonitoring final : public ISingleFrameMonitoring {
 public:
  using Parameters = Core::Parameters<IMonitoringReceiver, ITimestampGenerator, OstrelLogger,
                                      IMonitoringConfiguration>;

  SingleFrameMonitoring(std::shared_ptr<IMonitoringReceiver> monitoringReceiver,
                        std::shared_ptr<ITimestampGenerator> timestampGenerator,
                        std::shared_ptr<OstrelLogger> logger,
                        std::shared_ptr<IMonitoringConfiguration> monitoringConfiguration);

  OpenSection MarkSection(std::string_view sectionName, std::string_view subSectionName) override;
  void StopSection(MonitoringSection& section) override;

  // May be null, in which case new sections aren't measured and open ones stop without a report.
  std::shared_ptr<IMonitoringReceiver> MonitoringReceiver;
  // Must not be null while a receiver is set, because MarkSection asks it about each section.
  std::shared_ptr<IMonitoringConfiguration> MonitoringConfiguration;

 private:
  std::string GetCurrentSections() const;

  std::vector<MonitoringSection*> _sections;  // open sections, the innermost last
  const std::shared_ptr<ITimestampGenerator> _timestampGenerator;
  const std::shared_ptr<OstrelLogger> _logger;
  // Declared after the logger, from which it is constructed.
  SectionPool _sectionsPool;
};

}  // namespace Ostrel::Core
