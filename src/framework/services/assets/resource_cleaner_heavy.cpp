/*
 * Cleans memory in a coroutine that is spread over several frames. `Clean` posts `Begin` to the
 * main thread, which registers the callback and starts `CleanResources` unless a clean is already
 * running. That routine waits for suppression and loading to end, pauses the loader, trims the
 * heap, unloads unused assets and calls the callbacks. The flags that connect these steps are
 * plain members without locks.
 */
#include "framework/services/assets/resource_cleaner_heavy.h"

#include <malloc.h>

#include <atomic>

#include "base/format.h"
#include "framework/core/kernel/application_controller.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/background_worker.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/assets/assets_loader.h"
#include "platform/device/log.h"
#include "platform/frame/finally.h"
#include "platform/scene/unused_assets.h"

namespace Ostrel::Vantic::Assets {
namespace {

// Survives restarts of the game.
struct CleanCounter {
  // With a frequency of 3, the first clean raises this to 2 and the second to 3, which unloads.
  // After the reset to 0, it takes three cleans again.
  uint32_t SinceUnload = 1;
};

}  // namespace

ResourceCleanerHeavy::ResourceCleanerHeavy(Services services,
                                           Core::IApplicationController& applicationController)
    : _services(std::move(services)),
      _logger(std::make_shared<Core::OstrelLoggerWrapper>(_services.Logger, "CLEANER")) {
  applicationController.AddOnApplicationReload({this, &ResourceCleanerHeavy::OnApplicationReload});
  applicationController.AddOnApplicationPause({this, &ResourceCleanerHeavy::OnApplicationPause});
}

void ResourceCleanerHeavy::OnApplicationPause(const Core::GenericEventArgs<bool>& isPaused) {
  // Time spent in the background shouldn't use up the limit for waiting.
  if (!isPaused.Data()) ResetWaitTime();
}

bool ResourceCleanerHeavy::IsShuttingDown() const {
  return _appIsShuttingDown || _services.Dispatcher->IsAppShuttingDown();
}

void ResourceCleanerHeavy::PauseCleaning() {
  // Keeps the first time stamp, so that repeated calls can't prolong a running delay.
  if (_isSuppressed) return;
  _isSuppressed = true;
  _suppressedAt = _services.TimestampGenerator->GetSecondsFromStartup();
}

bool ResourceCleanerHeavy::IsCleaningSuppressed() {
  const double seconds = _services.TimestampGenerator->GetSecondsFromStartup() - _suppressedAt;
  // This query also ends the delay: at exactly 5 seconds cleaning is still suppressed, just after
  // that the flag is cleared.
  if (seconds > SUPPRESS_CLEANING_TIMEOUT) _isSuppressed = false;
  return _isSuppressed;
}

void ResourceCleanerHeavy::Clean(Base::Callback<void()> onFinished, Options options) {
  if (IsShuttingDown()) return;
  _logger->Info("clean request");
  const Base::Callback<void()> begin(this, [this, onFinished, options] {
    // Checked again, because shutdown may have begun since the request was posted.
    if (!IsShuttingDown()) Begin(onFinished, options);
  });
  _services.Dispatcher->TryExecuteOnMainThreadAsync(begin);
}

void ResourceCleanerHeavy::Begin(const Base::Callback<void()>& onFinished, Options options) {
  if (!options.Force && !options.ForceUnload) return onFinished();
  // A request made by a handler during `Finish` comes too late for the list being called, so its
  // callback runs at once. `_isCleaning` is still true then, so no second clean starts.
  if (onFinished && _isExecutingCleanFinished) {
    _logger->Info("during finished execution, call action right away");
    onFinished();
  } else if (onFinished) {
    _logger->Info("adding action to on finished event");
    _onCleanFinishedOnce.Add(onFinished);
  }
  // The new callback waits for the running clean, which keeps its own `forceUnload`.
  if (_isCleaning) return _logger->Info("in progress... not starting again");
  _logger->Info("cleaning resources");
  _services.CoroutineRunner->Run(CleanResources(options.ForceUnload));
}

Platform::Routine ResourceCleanerHeavy::CleanResources(bool forceUnload) {
  _isCleaning = true;
  // If the flag stayed set, `Begin` would refuse all later cleans.
  const Platform::Finally end({this, [this] { _isCleaning = false; }});
  _logger->Info("clean coroutine started");
  // Callers don't have to wait for the delay: their callbacks run now, and the cleaning follows
  // later. Callbacks added in the meantime are called by the second `Finish`.
  if (IsCleaningSuppressed()) {
    Finish();
    _logger->Info("Cleaning suppressed, calling 'finished' and waiting...");
  }
  do {
    co_await Platform::NextFrame();
  } while (IsCleaningSuppressed());
  Platform::Routine loading = WaitForLoading();
  co_await loading;
  {
    _services.AssetsLoader->PauseLoading();
    // Loading resumes at the end of this block, before `Finish` calls the handlers.
    const Platform::Finally resume({_services.AssetsLoader.Get(), &AssetsLoader::ResumeLoading});
    Platform::Routine trimming = TrimMemory();
    co_await trimming;
    Platform::Routine unloading = UnloadUnusedAssets(forceUnload);
    co_await unloading;
  }
  Finish();
  _logger->Info("clean coroutine finished");
}

Platform::Routine ResourceCleanerHeavy::WaitForLoading() {
  auto& clock = *_services.TimestampGenerator;
  // Makes the first pass set `start`. Otherwise a clean that begins 60 seconds after startup would
  // measure 60 - 0 seconds and give up immediately.
  _resetWaitTime = true;
  double start = 0;
  while (_services.AssetsLoader->IsCurrentlyLoadingAsset()) {
    if (std::exchange(_resetWaitTime, false)) {
      start = clock.GetSecondsFromStartup();
      _logger->Info("wait bundles to load");
    }
    const double seconds = clock.GetSecondsFromStartup() - start;
    // Gives up only the waiting: the caller goes on with the clean even though assets are still
    // loading.
    if (seconds > MAX_RESOURCE_CLEAN_WAIT_TIME_SEC) {
      _logger->Info(Base::Format("waiting too long for bundle load...\nwait time: {0}", seconds));
      co_return;
    }
    co_await Platform::NextFrame();
  }
  _logger->Info("all bundles loaded");
}

// Makes the allocator return unused memory to the system.
Platform::Routine ResourceCleanerHeavy::TrimMemory() {
  _logger->Info("gc start");
  // Shared with the job, which may still write to the flag after this coroutine is gone.
  const auto isTrimmed = std::make_shared<std::atomic<bool>>(false);
  const auto run = _services.BackgroundWorker->TryExecuteOnBackgroundThread(
      [isTrimmed](auto&, auto&) {
        malloc_trim(0);
        *isTrimmed = true;
      },
      "Brannick GC Clean");
  // If no job was started, nothing would ever set the flag, so there is no waiting.
  while (run && !*isTrimmed)
    co_await Platform::NextFrame();
}

Platform::Routine ResourceCleanerHeavy::UnloadUnusedAssets(bool isForced) {
  uint32_t& counter = Kernel::ProcessState::Current().Slot<CleanCounter>().SinceUnload;
  ++counter;
  const uint32_t frequency = _services.UnloadAssetsFrequency;
  // The test for 0 also protects the modulo from a division by zero. A skipped unload keeps the
  // count.
  if (!isForced && frequency != 0 && counter % frequency != 0) co_return;
  if (isForced) _logger->Info("unloading unused assets by force");
  _logger->Info("gc finished, starting unload unused assets");
  const auto unloading = Platform::UnusedAssets::Current().UnloadAsync();
  co_await unloading;
  _logger->Info("unload unused finished");
  counter = 0;
}

void ResourceCleanerHeavy::Finish() {
  _isExecutingCleanFinished = true;
  // Empties the event before the calls, so that each handler runs once and one added meanwhile
  // goes into the new list.
  std::exchange(_onCleanFinishedOnce, {}).ForEach([](const auto& handler) {
    Platform::Log::Guard(handler);
  });
  _isExecutingCleanFinished = false;
}

}  // namespace Ostrel::Vantic::Assets
