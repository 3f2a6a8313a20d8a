#pragma once

#include <memory>

namespace Ostrel::Core {

class IContainer;
class IStartupPerformance;

// All that the framework keeps for one run of the kernel. A restart replaces it as a whole.
class OstrelCore {
 public:
  explicit OstrelCore(const std::shared_ptr<IStartupPerformance>& startupPerformance);
  OstrelCore(const OstrelCore&) = delete;
  OstrelCore& operator=(const OstrelCore&) = delete;
  ~OstrelCore();

  IContainer& DiContainer() const { return *_diContainer; }

 private:
  std::unique_ptr<IContainer> _diContainer;
};

}  // namespace Ostrel::Core
