/*
 * Declares the monitor that links sections, clocks and a receiver. A section goes out through
 * MarkSection as an OpenSection and comes back through StopSection. Only the pointer to the
 * receiver is guarded by a lock here.
 */
#pragma once

#include <mutex>

#include "framework/core/kernel/container.h"
#include "framework/core/kernel/section_pool.h"

namespace Ostrel::Core {

class ZeroTimestampGenerator;

class CrossFramesMonitoring final : public ICrossFramesMonitoring {
 public:
  using Parameters =
      Core::Parameters<IMonitoringReceiver, ITimestampGenerator, ZeroTimestampGenerator,
                       IMonitoringConfiguration, OstrelLogger>;

  CrossFramesMonitoring(std::shared_ptr<IMonitoringReceiver> monitoringReceiver,
                        std::shared_ptr<ITimestampGenerator> timestampGenerator,
                        std::shared_ptr<ZeroTimestampGenerator> zeroTimestampGenerator,
                        std::shared_ptr<IMonitoringConfiguration> configuration,
                        std::shared_ptr<OstrelLogger> logger);

  // Returns the object that receives the timings. Other threads can also send it timings directly,
  // without a MonitoringSection.
  std::shared_ptr<IMonitoringReceiver> MonitoringReceiver() const override;
  // The new receiver first gets the results that the old one has cached.
  void SetMonitoringReceiver(std::shared_ptr<IMonitoringReceiver> receiver) override;

  OpenSection MarkSection(std::string_view sectionName, std::string_view subSectionName) override {
    return MarkSection(sectionName, subSectionName, true);
  }
  // Returns null if there is no receiver or the configuration rejects the section name. Without
  // logDuration, the section runs on the zero clock.
  OpenSection MarkSection(std::string_view sectionName, std::string_view subSectionName,
                          bool logDuration) override;
  // The section goes back to the pool, so the caller must not use it afterwards.
  void StopSection(MonitoringSection& section) override;

  // Must not be null while there is a receiver, because MarkSection calls it without a check.
  std::shared_ptr<IMonitoringConfiguration> Configuration;

 private:
  // Mutable because the const MonitoringReceiver() locks it. It is held only to copy or replace
  // the pointer, not during calls to the receiver.
  mutable std::mutex _receiverLock;
  std::shared_ptr<IMonitoringReceiver> _monitoringReceiver;
  const std::shared_ptr<ITimestampGenerator> _timestampGenerator;
  const std::shared_ptr<ZeroTimestampGenerator> _zeroTimestampGenerator;
  SectionPool _sectionsPool;
};

}  // namespace Ostrel::Core
