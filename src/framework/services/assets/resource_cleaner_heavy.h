#pragma once

#include <cstdint>
#include <memory>

#include "base/event.h"
#include "base/weak.h"
#include "framework/core/events/event_args.h"
#include "framework/core/log/logger.h"
#include "framework/services/assets/resource_cleaner.h"
#include "platform/frame/routine.h"

namespace Ostrel::Core {
class IApplicationController;
class ITimestampGenerator;
namespace Threading {
class IBackgroundWorker;
class IDispatcher;
}  // namespace Threading
}  // namespace Ostrel::Core
namespace Ostrel::Vantic::Wrappers {
class ICoroutineRunner;
}

namespace Ostrel::Vantic::Assets {

class AssetsLoader;

// Waits until running requests have loaded, pauses further loading, and then unloads unused assets.
class ResourceCleanerHeavy final : public IResourceCleaner, public Base::Living {
 public:
  static constexpr double MAX_RESOURCE_CLEAN_WAIT_TIME_SEC = 5;
  static constexpr double SUPPRESS_CLEANING_TIMEOUT = 5;

  struct Services {
    std::shared_ptr<Core::IOstrelLogger> Logger;
    Base::Weak<Wrappers::ICoroutineRunner> CoroutineRunner;
    std::shared_ptr<Core::Threading::IDispatcher> Dispatcher;
    std::shared_ptr<Core::Threading::IBackgroundWorker> BackgroundWorker;
    std::shared_ptr<Core::ITimestampGenerator> TimestampGenerator;
    Base::Weak<Assets::AssetsLoader> AssetsLoader;
    // The number of cleanings after which unused assets are unloaded even if that isn't forced. 0
    // means that each cleaning unloads them. Cleanings before a restart of the game also count.
    uint32_t UnloadAssetsFrequency = 0;
  };

  ResourceCleanerHeavy(Services services, Core::IApplicationController& applicationController);

  using IResourceCleaner::Clean;
  void Clean(Base::Callback<void()> onFinished, Options options) override;
  void PauseCleaning() override;
  void ResumeCleaning() override { _isSuppressed = false; }
  void ResetWaitTime() override { _resetWaitTime = true; }
  bool IsCleaning() const override { return _isCleaning; }

 private:
  void OnApplicationReload(const Core::EventArgs&) { _appIsShuttingDown = true; }
  void OnApplicationPause(const Core::GenericEventArgs<bool>& isPaused);
  bool IsShuttingDown() const;
  bool IsCleaningSuppressed();
  void Begin(const Base::Callback<void()>& onFinished, Options options);
  Platform::Routine CleanResources(bool forceUnload);
  Platform::Routine WaitForLoading();
  Platform::Routine TrimMemory();
  Platform::Routine UnloadUnusedAssets(bool isForced);
  void Finish();

  const Services _services;
  const std::shared_ptr<Core::IOstrelLogger> _logger;
  Base::Event<> _onCleanFinishedOnce;
  bool _isCleaning = false;
  bool _isExecutingCleanFinished = false;
  bool _isSuppressed = false;
  double _suppressedAt = 0;
  bool _resetWaitTime = false;
  bool _appIsShuttingDown = false;
};

}  // namespace Ostrel::Vantic::Assets
