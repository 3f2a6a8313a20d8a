/*
 * Forwards pause, focus and quit events from the platform, and carries out the restart of the
 * game. ReloadGame checks a request on the calling thread and hands it to the main thread, where
 * ReloadGameSafe starts a routine: it releases the assets, stops the thread pool, tells the reload
 * listeners, and reloads the application last. An atomic flag lets a single request through.
 * Logged failures take a longer way, through IGameMaster::Reload. The guard at the end sends a run
 * that began in another scene through the boot scene.
 */
#include "app/start/application_controller.h"

#include "app/contract/game_master.h"
#include "app/contract/service_locator.h"
#include "app/start/game_master.h"
#include "base/format.h"
#include "data/root/local_data_manager.h"
#include "data/root/trouble.h"
#include "framework/core/kernel/application_behaviour.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/assets/resource_cleaner.h"
#include "platform/device/application.h"
#include "platform/device/log.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/scene.h"
#include "platform/scene/scene_loader.h"
#include "services/log/glog.h"

namespace Brannick::App {
namespace {

using Ostrel::Kernel::ApplicationBehaviour;
using Ostrel::Kernel::GameMasterBase;

const Platform::Registered<BootSceneGuard> registered;

// Limits for the waits in ReleaseVanticAssets and StopThreads. When the time is up, the routine
// logs the problem and goes on, so an asset or a thread that hangs delays the restart but doesn't
// prevent it.
constexpr double kMaxSecondsForAssets = 5;
constexpr double kMaxSecondsForThreads = 2;
constexpr int kFramesPerSecond = 60;

// Decides which log entries restart the game. The listener drops all other types on the logging
// thread, before it queues anything.
bool IsFailure(Platform::LogType type) {
  return type == Platform::LogType::Exception || type == Platform::LogType::Assert;
}

}  // namespace

ApplicationController::ApplicationController(ServiceLocator& services, DispatcherPointer dispatcher,
                                             IGameMaster& gameMaster)
    : _services(services),
      _dispatcher(std::move(dispatcher)),
      _gameMaster(&gameMaster),
      _isReloadingEnabled(services.LocalData()->IsReloadingEnabled().Get()) {
  Platform::Runtime::Current().SetTargetFrameRate(kFramesPerSecond);
  // The request isn't forced, so a developer who has turned reloading off can go on after an
  // error.
  const Base::Callback<void(const std::string&)> onFailure(this, [this](const std::string& text) {
    IGameMaster::Reload(this, Data::Explain(_services, Data::Trouble::Game, text), false);
  });
  auto& application = Platform::Application::Current();
  _subscriptions = {
      application.Paused.Subscribe([this](bool isPaused) { NotifyApplicationPaused(isPaused); }),
      application.FocusChanged.Subscribe(
          [this](bool hasFocus) { NotifyApplicationFocus(hasFocus); }),
      application.LowMemory.Subscribe([] { GLog::Info("Low memory warning!"); }),
      application.Quitting.Subscribe([this] { _quitting.Invoke({}); }),
      // The listener runs on the thread that logs, so it passes failures on to the main thread.
      Platform::Log::ListenOnAnyThread(
          [onFailure, dispatcher = _dispatcher](auto message, auto, auto type) {
            if (!IsFailure(type)) return;
            // The text is copied, because the action runs later, when the listener's message may
            // be gone. The listener also has its own shared pointer to the dispatcher, so it
            // needn't read the controller's member on a foreign thread.
            dispatcher->TryExecuteOnMainThreadAsync(
                [onFailure, text = std::string(message)] { onFailure(text); });
          })};
}

bool ApplicationController::IsReloadingEnabled() const {
  // Without development tools the stored setting has no effect, and the result is true.
  return !Ostrel::Core::CodeStatics::EnableDevelopmentTools() || _isReloadingEnabled;
}

void ApplicationController::SetReloadingEnabled(bool isEnabled) {
  // Writes both the stored setting, which the next controller reads in its constructor, and the
  // atomic copy that this controller uses.
  _services.LocalData()->IsReloadingEnabled().Set(isEnabled);
  _isReloadingEnabled = isEnabled;
}

void ApplicationController::ReloadGame(std::string_view message, bool isForced) {
  // The action below may run after the caller's text is gone, so it captures a copy.
  const std::string text(message);
  if (GameMasterBase::IsExiting()) {
    return GLog::Info("Not reloading the game: Game is exiting. Message: " + text);
  }
  if (!IsReloadingEnabled() && !isForced) {
    return GLog::Info("Not reloading the game: Game reloading has been disabled. Message: " + text);
  }
  // Sets the flag and gets its old value in one step. If two threads arrive together, one gets
  // false and goes on, while the other gets true and just logs its message. The checks above must
  // come first, or a refused request would use up the flag and block a later forced one.
  if (_hasReloadingStarted.exchange(true)) {
    return GLog::Info("Reloading started, logging reload request as na info:\n" + text);
  }
  const Base::Callback<void()> reload(this, [this, text] { ReloadGameSafe(text); });
  if (!_dispatcher->TryExecuteOnMainThreadAsync(reload)) {
    GLog::Warning("Cannot start reloading: cannot perform action on a main thread.",
                  {"Reload message: " + text});
  }
}

void ApplicationController::ReloadGameSafe(const std::string& message) {
  // The game master may have been destroyed between the request and this action. It owns the
  // services, so they must not be used after that.
  if (!_gameMaster) {
    return GLog::Info(
        "Reloading started, but game master is dead so logging reload request as na info:\n" +
        message);
  }
  GLog::Info("Reloading game! Message: " + message);
  if (!ApplicationBehaviour::Instance()) {
    GLog::Error("Cannot perform reload: ApplicationBehaviour is not created or destroyed");
  }
  // The release takes several frames, so it runs as a routine.
  if (auto* const runner = _services.CoroutineRunner()) runner->Run(ReleaseResources());
}

// Each step is awaited before the next one begins. The listeners of the reload event therefore run
// after the waits for assets and threads, and the application is reloaded when they are done.
Platform::Routine ApplicationController::ReleaseResources() {
  Platform::Routine assets = ReleaseVanticAssets();
  co_await assets;
  GLog::Info("shutting down all threads");
  if (_services.ThreadPool()) {
    // StopThreads just waits and reports, so the pool must be told to shut down before it.
    _services.ThreadPool()->Shutdown();
    Platform::Routine threads = StopThreads();
    co_await threads;
  }
  GLog::Info("invoking on reload");
  Platform::Log::Guard([this] { _reloading.Invoke({}); });  // logs exceptions and goes on
  GLog::Info("check reloading");
  // Looks up the instance again, because many frames may have passed since ReloadGameSafe checked
  // it.
  if (auto* const application = ApplicationBehaviour::Instance()) {
    GLog::Info("reloading the app");
    application->Reload();
  }
}

Platform::Routine ApplicationController::ReleaseVanticAssets() {
  auto* const loader = _services.AssetsLoader();
  if (loader) {
    GLog::Info("sending shutdown to assets loader");
    loader->ShutDown();
    GLog::Info("waiting for all resources to release");
    // Unscaled time goes on even if the game's time scale is 0, so a paused game still reaches the
    // limit. A shutdown at second 100 waits until second 105 at the latest.
    const double end = Platform::Runtime::Current().Time().UnscaledTime + kMaxSecondsForAssets;
    while (!loader->AllAssetsAreReleased() &&
           Platform::Runtime::Current().Time().UnscaledTime < end) {
      co_await Platform::NextFrame();
    }
    // Asks the loader once more, because the loop ends in the same way for success and for the
    // time limit.
    if (loader->AllAssetsAreReleased()) {
      GLog::Info("all resources released");
    } else {
      GLog::Error("too long time to wait for assets release");
    }
  }
  // Gets the cleaner anew in each round, so the wait also ends if there is no cleaner any more.
  while (_services.ResourceCleaner() && _services.ResourceCleaner()->IsCleaning())
    co_await Platform::NextFrame();
}

Platform::Routine ApplicationController::StopThreads() {
  const double end = Platform::Runtime::Current().Time().UnscaledTime + kMaxSecondsForThreads;
  while (_services.ThreadPool()->IsRunning(false) &&
         Platform::Runtime::Current().Time().UnscaledTime < end) {
    co_await Platform::NextFrame();
  }
  // Threads that outlast the limit are listed in the log, to show which action held them up.
  if (_services.ThreadPool()->IsRunning(false)) {
    LogRunningThreads();
  } else {
    GLog::Info("all threads shut down");
  }
}

void ApplicationController::LogRunningThreads() const {
  const auto threads = _services.ThreadPool()->GetThreadsInfo();
  std::string report = "IN USE:\n";
  for (const auto& thread : threads.ThreadsInUse) {
    report += Base::Format("{0} (state:{1} status:{2} network_wait:{3} last_info:{4})\n",
                           thread->CurrentActionName(), thread->State(), thread->Status(),
                           thread->IsWaitingForNetwork(), thread->LastDebugInfo());
  }
  report += "FREE:\n";
  for (const auto& thread : threads.FreeThreads)
    report += thread->CurrentActionName() + "\n";
  const std::string text = Base::Format("thread not closed properly, in use: {0} free: {1}",
                                        threads.ThreadsInUse.size(), threads.FreeThreads.size());
  // Threads in use make this an error, idle ones just a warning. With 2 in use and 3 free it logs
  // an error, with 0 and 3 a warning.
  threads.ThreadsInUse.empty() ? GLog::Warning(text, {report}) : GLog::Error(text, {report});
}

bool BootSceneGuard::WasBootSceneLoaded() {
  // Takes the existence of ApplicationBehaviour as the sign that the boot scene has run.
  return ApplicationBehaviour::Instance() != nullptr;
}

void BootSceneGuard::OnAwake() {
  GLog::Info("BootSceneGuard: Checking...");
  if (WasBootSceneLoaded()) return;
  GLog::Info("BootSceneGuard: Loading boot scene.");
  const std::string& scene = Platform::Runtime::Current().ActiveScene().Name();
  // Leaves the scene's name in the process state, where GameMaster::COR_LoadMainScene finds it and
  // loads that scene instead of the configured one. A start in GameLoading leaves no name, so it
  // doesn't replace the main scene.
  if (scene != "GameLoading") {
    Ostrel::Kernel::ProcessState::Current().Slot<LeftForNextRun>().DevCustomMainSceneName = scene;
  }
  Platform::SceneLoader::Current().Load(_bootSceneName);
}

void BootSceneGuard::Describe(Platform::Fields& fields) {
  Component::Describe(fields);
  fields(FIELDS(_bootSceneName));
}

}  // namespace Brannick::App
