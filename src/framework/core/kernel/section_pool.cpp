/*
 * Takes a section from the pool, names it and starts its timer. The pool only handles pointers,
 * while the deque owns the sections.
 */
#include "framework/core/kernel/section_pool.h"

#include "framework/core/log/ostrel_logger.h"

namespace Ostrel::Core {

// A deque doesn't move its elements when it grows at the end, so pointers that were handed out
// earlier stay valid.
SectionPool::SectionPool(std::shared_ptr<OstrelLogger> logger)
    : _logger(std::move(logger)), _pool(_logger, [this] { return &_sections.emplace_back(); }) {}

MonitoringSection* SectionPool::Start(IMonitoring& monitoring,
                                      std::shared_ptr<ITimestampGenerator> clock,
                                      std::string_view sectionName,
                                      std::string_view subSectionName) {
  MonitoringSection* section = _pool.GetOrCreate();
  if (!section) {
    _logger->Error("Cannot start section: cannot create MonitoringSection");
    return nullptr;
  }
  std::string name(sectionName);
  // For example, "Load" and "Textures" give "Load:Textures", and "Load" alone stays "Load".
  if (!subSectionName.empty()) name.append(":").append(subSectionName);
  section->Initialize(monitoring, std::move(clock), std::move(name));
  return section;
}

}  // namespace Ostrel::Core
