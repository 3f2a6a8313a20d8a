/*
 * Starts the application and clears it away again for a restart. Initialization finishes within
 * the call, so its callback runs before InitializeAsync returns. A shutdown takes several frames:
 * a routine on the boot component loads the boot scene, deletes the remaining root objects,
 * unloads unused assets and only then reports the result. Each stage is timed as a child of one
 * monitor for the whole operation.
 */
#include "framework/core/kernel/application.h"

#include "framework/core/kernel/application_behaviour.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/kernel/startup_attachers.h"
#include "framework/core/kernel/startup_performance.h"
#include "platform/device/log.h"
#include "platform/frame/runtime.h"
#include "platform/scene/scene_loader.h"
#include "platform/scene/unused_assets.h"

namespace Ostrel::Kernel {
namespace {

using Core::StartupPerformanceMonitor;
using Platform::GameObject;

// Returns the root objects of the active scene, and those that outlive scenes, like the boot
// component. A restart deletes them, except objects with the component DoNotDestroyOnKernelReload.
std::vector<GameObject*> CollectRoots() {
  const auto& runtime = Platform::Runtime::Current();
  std::vector<GameObject*> roots;
  const auto add = [&](const Platform::Scene& scene) {
    for (const auto& root : scene.Roots())
      roots.push_back(root.get());
  };
  add(runtime.ActiveScene());
  const ApplicationBehaviour* const boot = ApplicationBehaviour::Instance();
  // If the boot component is in the active scene, its roots are already in the list, and adding
  // them again would destroy each of them twice.
  if (boot && &boot->Object().Scene() != &runtime.ActiveScene()) add(boot->Object().Scene());
  return roots;
}

void DeleteObjects() {
  std::vector<GameObject*> roots = CollectRoots();
  // Counted before the filter, so that the log shows both all the roots and those left to delete.
  const size_t found = roots.size();
  std::erase_if(roots, [](GameObject* root) { return root->Get<DoNotDestroyOnKernelReload>(); });
  Platform::Log::Info("Found " + std::to_string(found) + " GameObjects. " +
                      std::to_string(roots.size()) + " of them are visible on Hierarchy.");
  std::string names;
  for (auto root = roots.rbegin(); root != roots.rend(); ++root)
    names += (*root)->Name() + " \n";
  Platform::Log::Info("GameObjects that will be deleted (visible on hierarchy): " + names);
  for (GameObject* root : roots)
    Platform::Destroy(root);
}

// This routine runs on the boot component, which still exists after `finished` has destroyed the
// application.
Platform::Routine COR_Shutdown(Platform::Handle<ApplicationConfig> config,
                               std::shared_ptr<Core::IStartupPerformance> startupPerformance,
                               IApplication::Finished finished) {
  // The parameters are taken by value and so live in the routine itself. References into the
  // application would dangle once `finished` has destroyed it.
  const auto monitor =
      StartupPerformanceMonitor::CreateMonitor(startupPerformance, "Application.COR_Shutdown");
  const auto time = [&](std::string_view step) {
    return StartupPerformanceMonitor::CreateMonitor(startupPerformance, step, monitor.get());
  };

  auto step = time("Application.COR_Shutdown:load_scene");
  const auto loading = Platform::SceneLoader::Current().LoadAsync(config->GetBootSceneName());
  co_await loading;
  // Ends the timing of this step here. Otherwise the next assignment would create the new monitor
  // before it released the old one, and the two steps would overlap.
  step = nullptr;

  step = time("Application.COR_Shutdown:delete_objects");
  // A failure doesn't end the routine: the assets are still unloaded, and `finished` gets the
  // result afterwards.
  const bool isSuccess = Platform::Log::Guard([] { DeleteObjects(); });
  step = nullptr;
  // Destroyed objects exist until the end of the frame. Without this wait, the assets that they
  // use would still be in use during the unloading.
  co_await Platform::NextFrame();

  step = time("Application.COR_Shutdown:unload_unused_assets");
  const auto unloading = Platform::UnusedAssets::Current().UnloadAsync();
  co_await unloading;
  step = nullptr;

  step = time("Application.COR_Shutdown:finished_callback_call");
  finished(isSuccess);
  step = nullptr;
  Platform::Log::Info("Shutdown finished");
}

}  // namespace

Application::Application(Platform::Handle<ApplicationConfig> applicationConfig,
                         std::shared_ptr<Core::IStartupPerformance> startupPerformance)
    : _applicationConfig(std::move(applicationConfig)),
      _startupPerformance(std::move(startupPerformance)) {}

void Application::InitializeAsync(Finished finished) {
  const auto monitor =
      StartupPerformanceMonitor::CreateMonitor(_startupPerformance, "Application.InitializeAsync");
  Platform::Log::Info("Initialize called");
  Vantic::AttachStartupLogs();
  Vantic::AttachTrace();
  {
    // The inner scope ends this monitor as soon as the callback returns, so it measures nothing
    // else.
    const auto callback = StartupPerformanceMonitor::CreateMonitor(
        _startupPerformance, "Application.InitializeAsync:finished_callback", monitor.get());
    finished(true);
  }
  Platform::Log::Info("Initialization finished");
}

void Application::ShutDownAsync(Finished finished) {
  const auto monitor =
      StartupPerformanceMonitor::CreateMonitor(_startupPerformance, "Application.ShutDownAsync");
  Platform::Log::Info("Shutdown called");
  // The routine needs the boot component to run on. Without one, nothing is shut down and
  // `finished` isn't called.
  if (ApplicationBehaviour* const boot = ApplicationBehaviour::Instance()) {
    // The start sequence of the current run may still be waiting between two steps. If it went on,
    // it could load a scene or the game in the middle of the shutdown.
    boot->StopBooting();
    boot->StartRoutine(COR_Shutdown(_applicationConfig, _startupPerformance, std::move(finished)));
  }
}

}  // namespace Ostrel::Kernel
