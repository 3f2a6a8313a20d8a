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

// What one run of the game passes on to the next one when it restarts.
struct LeftForNextRun {
  // Why the game had to restart. Loading only goes on once the player has confirmed this message.
  std::string ReloadMessage;
  // The scene in which a developer started the game. It replaces the main scene.
  std::string DevCustomMainSceneName;
};

// A component of the loading scene. Owns the services of one run and loads the main scene.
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
  // The five steps to the main scene; each one starts the next when it is done. Two names are easy
  // to confuse: LogInAndLoadMainScene is the first step, LoginAndLoadMainScene the actual login.
  Platform::Routine LogInAndLoadMainScene();
  void DownloadStaticData();
  void DownloadGraphicList();
  void LoginAndLoadMainScene();
  Platform::Routine COR_LoadMainScene();

  // Parts of COR_LoadMainScene.
  Platform::Routine WaitForNewData();
  Platform::Routine PreloadAssets();
  Platform::Routine WaitForPlayer();
  Platform::Routine LoadInterface();

  void ExecuteReload(const std::string& message, bool isForced);

  Platform::Handle<ClientConfigs> _clientConfigs;

  // Set at run time, not by layouts.
  std::shared_ptr<Ostrel::Core::OstrelLogger> _logger;
  std::shared_ptr<Ostrel::Core::ILogReader> _logReader;
  std::shared_ptr<Ostrel::Analytics::IAnalyticsContainer> _analyticsContainer;
  std::shared_ptr<Ostrel::Analytics::IAnalyticsService> _analytics;
  std::unique_ptr<GameServices> _services;
  std::atomic<bool> _isReady = false;  // whether all services have been created
  bool _gameLoadingStarted = false;
  std::optional<GameLoadingEventArgs> _lastLoadingState;
  std::unique_ptr<Platform::Stopwatch> _loadingTime;
};

}  // namespace Brannick::App
