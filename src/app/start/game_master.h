#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "app/contract/game_master.h"
#include "framework/core/kernel/container.h"
#include "platform/device/clock.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"

namespace Ostrel::Core {
class ILogReader;
class OstrelLogger;
}  // namespace Ostrel::Core
namespace Ostrel::Analytics {
class IAnalyticsContainer;
class IAnalyticsService;
}  // namespace Ostrel::Analytics
namespace Ostrel::Kernel {
class ApplicationConfig;
}

namespace Brannick::App {

class GameServices;

// What one run of the game leaves for the next one.
struct LeftForNextRun {
  // Why the game had to restart; the player reads and confirms it before anything else happens.
  std::string ReloadMessage;
  // The scene from which a developer started, in place of the main scene.
  std::string DevCustomMainSceneName;
};

// Owns the services of a run and leads the game to its main scene. Stands in the loading scene.
class GameMaster final : public IGameMaster, public Ostrel::Core::IOstrelInject {
 public:
  GameMaster();
  ~GameMaster() override;

  Brannick::ServiceLocator* ServiceLocator() const override;
  void LoadGame(Ostrel::Core::IDependencyInjector& dependencyInjector) override;
  void OstrelInject(Ostrel::Core::IContainer& container) override;

  void LoadingStateChanged(const GameLoadingEventArgs& args) override;
  const std::optional<GameLoadingEventArgs>& LastLoadingState() const override {
    return _lastLoadingState;
  }

  void OnDestroyed() override;
  void Describe(Platform::Fields& fields) override;

 protected:
  void ReloadInternal(IApplicationController* applicationController, std::string_view message,
                      bool isForced) override;

 private:
  static Ostrel::Kernel::ApplicationConfig& ApplicationConfig();
  void Publish(GameLoadingState state) { LoadingStateChanged(GameLoadingEventArgs(state)); }
  // The way to the main scene: each of these five begins the next one when it is done. Two names
  // differ by a letter: LogInAnd... is the whole way, LoginAnd... the part that begins with the
  // login.
  Platform::Routine LogInAndLoadMainScene();
  void DownloadStaticData();
  void DownloadGraphicList();
  void LoginAndLoadMainScene();
  Platform::Routine COR_LoadMainScene();

  // Parts of the last one.
  Platform::Routine WaitForNewData();
  Platform::Routine PreloadAssets();
  Platform::Routine WaitForPlayer();
  Platform::Routine LoadInterface();

  void ExecuteReload(const std::string& message, bool isForced);

  Platform::Handle<ClientConfigs> _clientConfigs;

  // At run time: neither scenes nor copies know of it.
  std::shared_ptr<Ostrel::Core::OstrelLogger> _logger;
  std::shared_ptr<Ostrel::Core::ILogReader> _logReader;
  std::shared_ptr<Ostrel::Analytics::IAnalyticsContainer> _analyticsContainer;
  std::shared_ptr<Ostrel::Analytics::IAnalyticsService> _analytics;
  std::unique_ptr<GameServices> _services;
  std::atomic<bool> _isReady = false;  // all services are made
  bool _gameLoadingStarted = false;
  std::optional<GameLoadingEventArgs> _lastLoadingState;
  std::unique_ptr<Platform::Stopwatch> _loadingTime;
};

}  // namespace Brannick::App
