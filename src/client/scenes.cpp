/*
 * Builds the client's two scenes in code, and registers them under the names by which the loader
 * finds them. The boot scene's configuration refers to both by these same names, so the constants
 * keep the two sides in step.
 */
#include "client/scenes.h"

#include "client/game_master.h"
#include "framework/core/kernel/application_behaviour.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/reload_markers.h"
#include "framework/core/kernel/startup_attachers.h"
#include "platform/set_field.h"

namespace Client {
namespace {

constexpr const char* LoadingSceneName = "Loading";

void BuildBootScene(Platform::Scene& scene) {
  Platform::GameObject& logs = scene.CreateRoot("Logs");
  logs.Add<Ostrel::Vantic::TraceAutoAttacher>();
  logs.Add<Ostrel::Vantic::VanticStartupLogsAttacher>();
  Platform::GameObject& boot = scene.CreateRoot("Boot");
  boot.Add<Ostrel::Kernel::DoNotDestroyOnLoad>();
  boot.Add<Ostrel::Kernel::DoNotDestroyOnKernelReload>();
  auto& config = boot.Add<Ostrel::Kernel::ApplicationConfig>();
  // The fields are given as text, so if one is renamed in its class, the text here has to change
  // too.
  SetField(config, "_bootSceneName", BootSceneName);
  SetField(config, "_loadingSceneName", LoadingSceneName);
  // Needs the finished configuration, so this component is added last.
  SetField(boot.Add<Ostrel::Kernel::ApplicationBehaviour>(), "_applicationConfig", config);
}

}  // namespace

void RegisterScenes(Platform::SceneLoader& scenes) {
  scenes.Register(BootSceneName, BuildBootScene);
  scenes.Register(LoadingSceneName,
                  [](Platform::Scene& scene) { scene.CreateRoot("GameMaster").Add<GameMaster>(); });
}

}  // namespace Client
