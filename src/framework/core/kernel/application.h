#pragma once

#include <memory>

#include "framework/core/kernel/kernel.h"
#include "platform/scene/handle.h"

namespace Ostrel::Core {
class IStartupPerformance;
}

namespace Ostrel::Kernel {

class ApplicationConfig;

// The application that the boot component starts. After a shutdown, only the boot scene and the
// objects that survive a restart are left.
class Application final : public IApplication {
 public:
  Application(Platform::Handle<ApplicationConfig> applicationConfig,
              std::shared_ptr<Core::IStartupPerformance> startupPerformance);

  void InitializeAsync(Finished finished) override;
  void ShutDownAsync(Finished finished) override;

 private:
  const Platform::Handle<ApplicationConfig> _applicationConfig;
  const std::shared_ptr<Core::IStartupPerformance> _startupPerformance;
};

}  // namespace Ostrel::Kernel
