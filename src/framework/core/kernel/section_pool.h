#pragma once

#include <deque>

#include "framework/core/kernel/monitoring.h"
#include "framework/core/threading/objects_pool.h"

namespace Ostrel::Core {

class OstrelLogger;

// Creates, names, starts and reuses the sections (timed pieces of work) of one monitor.
class SectionPool {
 public:
  explicit SectionPool(std::shared_ptr<OstrelLogger> logger);

  // Logs an error and returns null if no section can be created.
  MonitoringSection* Start(IMonitoring& monitoring, std::shared_ptr<ITimestampGenerator> clock,
                           std::string_view sectionName, std::string_view subSectionName);
  void Return(MonitoringSection& section) { _pool.Return(&section); }

 private:
  const std::shared_ptr<OstrelLogger> _logger;
  std::deque<MonitoringSection> _sections;
  Utils::ObjectsPool<MonitoringSection*> _pool;
};

}  // namespace Ostrel::Core
