/*
 * Leads the game from the boot scene to the finished main scene, and handles requests to restart
 * it. LoadGame makes the services and starts a chain in which URLs, static data, the graphics list
 * and the login follow each other through callbacks. COR_LoadMainScene then installs and preloads
 * assets, waits for the player, and loads the scene and its interface, while loading states are
 * published on the way. A reload request opens a panel if there is a panels manager. Otherwise its
 * message stays in the process state, and the next run shows it.
 */
#include "app/start/game_master.h"

#include <algorithm>

#include "app/contract/client_configs.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "app/contract/tutorials.h"
#include "app/screens/game_reload_panel.h"
#include "app/start/application_controller.h"
#include "app/start/assets_preloaders.h"
#include "app/start/game_reload_popup.h"
#include "app/start/game_services.h"
#include "app/start/privacy_policy_accept_panel.h"
#include "app/start/scene_manager_wrapper.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/graphic_files_helper.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/static_data_helper.h"
#include "framework/core/kernel/application_behaviour.h"
#include "framework/core/kernel/application_config.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/dependency_injector.h"
#include "framework/core/kernel/dispatcher.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/assets/streaming_assets_installer.h"
#include "net/requests/start_requests.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/frame/runtime.h"
#include "platform/scene/scene.h"
#include "services/log/glog.h"
#include "ui/toolkit/loading/interface_loader.h"

namespace Brannick::App {
namespace {

const Platform::Registered<GameMaster> registered;

// The slot belongs to the process and not to this object, so its contents outlast a reload.
LeftForNextRun& Left() {
  return Ostrel::Kernel::ProcessState::Current().Slot<LeftForNextRun>();
}

}  // namespace

GameMaster::GameMaster() = default;
GameMaster::~GameMaster() = default;

Brannick::ServiceLocator* GameMaster::ServiceLocator() const {
  // Gives null until all services are made, and again once destruction has begun, so callers don't
  // see a half-built set.
  return _isReady ? _services.get() : nullptr;
}

void GameMaster::OstrelInject(Ostrel::Core::IContainer& container) {
  _logger = container.Resolve<Ostrel::Core::OstrelLogger>();
  _logReader = container.Resolve<Ostrel::Core::ILogReader>();
  _analyticsContainer = container.Resolve<Ostrel::Analytics::IAnalyticsContainer>();
  _analytics = container.Resolve<Ostrel::Analytics::IAnalyticsService>();
}

// The config is a component of the boot scene.
Ostrel::Kernel::ApplicationConfig& GameMaster::ApplicationConfig() {
  return *Platform::Runtime::Current().Find<Ostrel::Kernel::ApplicationConfig>();
}

void GameMaster::LoadGame(Ostrel::Core::IDependencyInjector& dependencyInjector) {
  if (_gameLoadingStarted) {
    return GLog::Error("Game loading has already started! Ignoring.");
  }
  // Set before any work is done, so a second call is refused even while the first is still making
  // services.
  _gameLoadingStarted = true;
  _loadingTime = std::make_unique<Platform::Stopwatch>(Platform::Host::Current().Clock());
  // Injection must come first, because the parts below take the loggers and analytics that
  // OstrelInject resolves.
  Ostrel::Core::DependencyInjector::Inject(Object(), &dependencyInjector);
  _services =
      std::make_unique<GameServices>(GameServices::Parts{.ClientConfigs = *_clientConfigs,
                                                         .GameMaster = *this,
                                                         .Logger = _logger,
                                                         .LogReader = _logReader,
                                                         .AnalyticsContainer = _analyticsContainer,
                                                         .Analytics = _analytics,
                                                         .ApplicationConfig = ApplicationConfig()});
  _services->MakeAll();
  // Must follow MakeAll. From here on, ReloadInternal relies on the dispatcher among the services.
  _isReady = true;
  Publish(GameLoadingState::Initialization);
  _services->CoroutineRunner()->Run(LogInAndLoadMainScene(), this);
}

void GameMaster::LoadingStateChanged(const GameLoadingEventArgs& args) {
  _lastLoadingState = args;
  GLog::Info(Base::Format("Settings loading state: {0}", args.State));
  LoadingStatus.Invoke(args);
}

Platform::Routine GameMaster::LogInAndLoadMainScene() {
  // A message from the run before is shown first. The popup's callback clears it, and the loop
  // waits for exactly that, so nothing is downloaded before.
  if (!Left().ReloadMessage.empty()) {
    _clientConfigs->GameReloadPopup()->Show(Left().ReloadMessage,
                                            [] { Left().ReloadMessage.clear(); });
    while (!Left().ReloadMessage.empty())
      co_await Platform::NextFrame();
  }
  Publish(GameLoadingState::DownloadingStaticData);
  Send<Net::GetUrlsRequest>(*_services, this)
      .Finally([this](const FlatBuffersNetworkResponse& response) {
        // An answer that stops the game ends the chain here, so the loading doesn't compete with
        // the scene or the reload that the answer has caused.
        if (!response.IsGameStopped()) DownloadStaticData();
      });
}

void GameMaster::DownloadStaticData() {
  // From here to the login, each step starts the next one in its callback.
  _services->StaticDataHelper()->LoadStaticData({this, [this] { DownloadGraphicList(); }});
}

void GameMaster::DownloadGraphicList() {
  Publish(GameLoadingState::DownloadingGraphicsList);
  _services->GraphicFilesHelper()->UpdateIfRequired({this, [this] { LoginAndLoadMainScene(); }});
}

void GameMaster::LoginAndLoadMainScene() {
  Publish(GameLoadingState::PlayerLogIn);
  _services->LoginManager()->StartLoginProcedure(
      {this, [this] { _services->CoroutineRunner()->Run(COR_LoadMainScene(), this); }});
}

Platform::Routine GameMaster::COR_LoadMainScene() {
  Platform::Routine updating = WaitForNewData();
  co_await updating;
  const std::string custom = Left().DevCustomMainSceneName;
  // A name left by BootSceneGuard takes precedence. A run that began in a scene called "Arena"
  // goes back there, and an empty name leads to the configured main scene.
  const std::string scene = custom.empty() ? ApplicationConfig().GetMainSceneName() : custom;
  if (Ostrel::Core::CodeStatics::EnableDevelopmentTools()) {
    Publish(GameLoadingState::LoadingDebugScene);
    // The debug scene is added to the loading scene, which must stay because the start goes on
    // there.
    Platform::Routine debugging = _services->SceneManagerWrapper()->LoadSceneAsync(
        ApplicationConfig().GetDebugSceneName(), SceneManagerWrapper::Mode::Add);
    co_await debugging;
  }
  _services->LocalData()->HomeReveal = true;

  Publish(GameLoadingState::InstallingStreamingAssets);
  Platform::Routine installing = _services->StreamingAssetsInstaller()->Install(
      {this, [this](float progress) {
         // Publishes the same state again with each progress value, so listeners must expect it
         // more than once.
         GameLoadingEventArgs args(GameLoadingState::InstallingStreamingAssets);
         args.Pct = progress;
         LoadingStateChanged(args);
       }});
  co_await installing;
  Platform::Routine preloading = PreloadAssets();
  co_await preloading;
  Platform::Routine waiting = WaitForPlayer();
  co_await waiting;

  Publish(GameLoadingState::LoadingMainScene);
  // The main scene must wait until here, because the privacy panel in WaitForPlayer belongs to the
  // loading screen.
  Platform::Routine loading = _services->SceneManagerWrapper()->LoadSceneAsync(scene);
  co_await loading;
  Publish(GameLoadingState::LoadingInterfaceLoaders);
  Platform::Routine interface = LoadInterface();
  co_await interface;
  Publish(GameLoadingState::Finished);
}

// The answer to the login may announce new pictures and tables. The data updater downloads them two
// frames later, but only if the server has sent a checksum of the tables. This function therefore
// downloads new pictures itself if necessary.
Platform::Routine GameMaster::WaitForNewData() {
  // Three frames are one more than the updater needs to begin, so the loop below can see its
  // downloads.
  co_await Platform::WaitFrames(3);
  Data::GraphicFilesHelper& pictures = *_services->GraphicFilesHelper();
  // No callback is needed, because the loop below asks for the progress itself.
  pictures.UpdateIfRequired(nullptr);
  while (pictures.IsUpdateInProgress() || _services->StaticDataHelper()->IsUpdateInProgress())
    co_await Platform::NextFrame();
}

Platform::Routine GameMaster::PreloadAssets() {
  Publish(GameLoadingState::PreloadingInitialAssets);
  InitialAssetsPreloader& initial = *_services->InitialAssetsPreloader();
  initial.PreloadAssets();
  // The shared file must be complete before the other preloaders start.
  while (!initial.AreAllAssetsPreloaded())
    co_await Platform::NextFrame();

  Publish(GameLoadingState::PreloadingGameAssets);
  // Starts all preloaders before waiting for any, so their files load side by side. One with
  // nothing to load doesn't hold up the loop.
  for (AssetsPreloader* const preloader : _services->AssetsPreloaders())
    preloader->PreLoad();
  while (std::ranges::any_of(_services->AssetsPreloaders(), &AssetsPreloader::IsLoading))
    co_await Platform::NextFrame();
}

Platform::Routine GameMaster::WaitForPlayer() {
  const double loadingTime = _loadingTime->ElapsedSeconds();
  GLog::Info(Base::Format("Loading time: {0}", loadingTime));
  const double splashTime = ApplicationConfig().SplashScreenDelay();
  // Fills up the splash screen's minimum time. With a delay of 3 seconds and 1.8 seconds of
  // loading, it waits another 1.2. After 5 seconds of loading it doesn't wait at all.
  if (loadingTime < splashTime) {
    Publish(GameLoadingState::ShowingSplashScreenDelay);
    co_await Platform::WaitSeconds(splashTime - loadingTime);
  }
  // If the servers have closed in the meantime, the loading screen no longer exists, and the start
  // ends here.
  const auto& policy = _clientConfigs->PrivacyPolicyAcceptPanel();
  // The lambda refers to the handle itself, so each check sees whether the panel exists at that
  // moment.
  co_await Platform::WaitUntil([&policy] { return bool(policy); });
  auto& isAccepted = _services->LocalData()->PrivacyPolicyAccepted();
  // Shows the panel if the policy hasn't been accepted, and hides it otherwise.
  policy->ChangeActive(!isAccepted.Get());
  if (isAccepted.Get()) co_return;
  Publish(GameLoadingState::WaitingForPrivacyPolicyAccept);
  // Watches the stored setting and not the panel, so the start goes on as soon as the acceptance
  // is written.
  while (!isAccepted.Get())
    co_await Platform::NextFrame();
}

// Runs the loaders one after the other. Each one starts when the objects of the previous one exist.
Platform::Routine GameMaster::LoadInterface() {
  const Platform::Scene& scene = Platform::Runtime::Current().ActiveScene();
  // Uses an index and asks for the size each time, because a loader may add root objects during
  // the wait, which could invalidate an iterator.
  for (size_t i = 0; i < scene.Roots().size(); ++i) {
    for (Ui::InterfaceLoader* const loader : scene.Roots()[i]->GetAll<Ui::InterfaceLoader>()) {
      Platform::Routine loading = loader->LoadAsync();
      co_await loading;
    }
  }
}

// Can be called on any thread.
void GameMaster::ReloadInternal(IApplicationController* applicationController,
                                std::string_view message, bool isForced) {
  // The action may run after the caller's text is gone, so it needs a copy.
  const std::string text(message);
  // Without finished services there is no dispatcher to use. The message is left for the next run,
  // and the restart goes through the given controller or, without one, straight to the
  // application.
  if (!_isReady) {
    // Keeps the first message, because it names the cause.
    if (Left().ReloadMessage.empty()) Left().ReloadMessage = text;
    if (applicationController) return applicationController->ReloadGame(text, isForced);
    if (auto* const application = Ostrel::Kernel::ApplicationBehaviour::Instance()) {
      application->Reload();
    }
    return;
  }
  // ExecuteReload works with panels and the tutorial, so it runs on the main thread.
  _services->Dispatcher()->TryExecuteOnMainThread(
      {this, [this, text, isForced] { ExecuteReload(text, isForced); }});
}

void GameMaster::ExecuteReload(const std::string& message, bool isForced) {
  // The cast isn't checked at run time, so the services must hold exactly this class.
  auto& controller = static_cast<ApplicationController&>(*_services->ApplicationController());
  // ReloadGame makes the same check, but the way through the panel doesn't call it here, so it is
  // needed before the panel opens.
  if (!isForced && !controller.IsReloadingEnabled()) {
    return GLog::Info("Not reloading the game: Game reloading has been disabled. Message: " +
                      message);
  }
  IPanelsManager* const panels = _services->PanelsManager();
  if (!panels) {  // no screen can show the message yet, so the next run does
    // Once a restart is under way, the message isn't replaced, or an error during the shutdown
    // would hide the cause from the player.
    if (!controller.HasReloadingStarted()) Left().ReloadMessage = message;
    return controller.ReloadGame(message, isForced);
  }
  // The first message names the cause. Later errors are mostly its consequences.
  if (panels->IsVisible(PanelType::Reload)) {
    return GLog::Info("The game is to be reloaded already. Message: " + message);
  }
  // Blocked input or a running tutorial could keep the player from using the panel, so both end
  // before it opens.
  if (panels->InputBlocker()) panels->InputBlocker()->ForceUnblockAll();
  if (_services->TutorialManager()) _services->TutorialManager()->StopTutorial();
  panels->Open(GameReloadPanelConfig{.Message = message});
}

void GameMaster::OnDestroyed() {
  // Cleared before the services are destroyed, so that during their destruction ServiceLocator
  // already gives null and a reload request doesn't reach for the dispatcher.
  _isReady = false;
  _services = nullptr;
  IGameMaster::OnDestroyed();
}

void GameMaster::Describe(Platform::Fields& fields) {
  IGameMaster::Describe(fields);
  fields(FIELDS(_clientConfigs));
}

}  // namespace Brannick::App
