#pragma once

#include <memory>

namespace Ostrel::Core {

class IContainer;
class IStartupPerformance;

// All objects that the framework keeps for one run of the game. A restart replaces them all.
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
