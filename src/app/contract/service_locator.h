#pragma once

#include <memory>
#include <vector>

#include "app/contract/forward.h"
#include "base/weak.h"
#include "platform/scene/handle.h"

namespace Brannick {

// The services of one run of the game. Each one is null until it has been created at the start. The
// code that creates the services, src/app or a test, also owns them. All other code finds them
// here.
class ServiceLocator : public Base::Living {
 public:
  // A service that lives as long as the run.
#define SERVICE(Type, Name, _field) \
 public:                            \
  Type* Name() const {              \
    return _field;                  \
  }                                 \
  void Set##Name(Type* service) {   \
    _field = service;               \
  }                                 \
                                    \
 private:                           \
  Type* _field = nullptr
  // A service that jobs use as well. Jobs may outlive the run.
#define SHARED_SERVICE(Type, Name, _field)        \
 public:                                          \
  const std::shared_ptr<Type>& Name() const {     \
    return _field;                                \
  }                                               \
  void Set##Name(std::shared_ptr<Type> service) { \
    _field = std::move(service);                  \
  }                                               \
                                                  \
 private:                                         \
  std::shared_ptr<Type> _field
  // A service in a scene, which may be destroyed before the run ends. It is null again from then
  // on.
#define SCENE_SERVICE(Type, Name, _field)                                                   \
 public:                                                                                    \
  Type* Name() const {                                                                      \
    return _field.Get();                                                                    \
  }                                                                                         \
  template <class Component>                                                                \
  void Set##Name(Component* service) {                                                      \
    _field = service ? Base::Weak<Type>(service, service->Liveness()) : Base::Weak<Type>(); \
  }                                                                                         \
  void Set##Name(Type* service, Base::LivenessToken life) {                                 \
    _field = Base::Weak<Type>(service, std::move(life));                                    \
  }                                                                                         \
                                                                                            \
 private:                                                                                   \
  Base::Weak<Type> _field

  // Services of the framework.
  SHARED_SERVICE(Ostrel::Core::Threading::ThreadPool, ThreadPool, _threadPool);
  SHARED_SERVICE(Ostrel::Core::Threading::IDispatcher, Dispatcher, _dispatcher);
  SHARED_SERVICE(Ostrel::Core::Threading::IMainThreadChecker, MainThreadChecker,
                 _mainThreadChecker);
  SHARED_SERVICE(Ostrel::Core::Threading::IBackgroundWorker, BackgroundWorker, _backgroundWorker);
  SHARED_SERVICE(Ostrel::Vantic::FileStorage, FileStorage, _fileStorage);
  SHARED_SERVICE(Ostrel::Vantic::DeviceInfo, DeviceInfo, _deviceInfo);
  SERVICE(Ostrel::Core::IOstrelLoggerCleaner, OstrelLoggerCleaner, _ostrelLoggerCleaner);
  SERVICE(Ostrel::Vantic::ResourceManager, ResourceManager, _resourceManager);
  SERVICE(Ostrel::Vantic::PrefabsPools, PrefabsPools, _prefabsPools);
  SERVICE(Ostrel::Vantic::Performance::PerformanceMonitor, PerformanceMonitor, _performanceMonitor);
  SERVICE(Ostrel::Vantic::NotificationManager, NotificationManager, _notificationManager);
  SERVICE(Ostrel::Vantic::Assets::AssetsLoader, AssetsLoader, _assetsLoader);
  SERVICE(Ostrel::Vantic::Assets::IResourceCleaner, ResourceCleaner, _resourceCleaner);
  SERVICE(Ostrel::Vantic::Assets::StreamingAssetsInstaller, StreamingAssetsInstaller,
          _streamingAssetsInstaller);
  SERVICE(Ostrel::Analytics::IAnalyticsService, Analytics, _analytics);

  // Services for server communication.
  using GameCommunicator = Net::INetworkCommunicator<FlatBuffersNetworkResponse>;
  using BehaviourCommunicator = Net::INetworkCommunicator<Net::EmptyResponse>;
  SERVICE(GameCommunicator, NetworkCommunicator, _networkCommunicator);
  SERVICE(BehaviourCommunicator, NetworkCommunicatorBI, _networkCommunicatorBI);
  SERVICE(Net::INetworkMonitor, NetworkMonitor, _networkMonitor);
  SERVICE(Net::WebClientRequestFactory, WebClientRequestFactory, _webClientRequestFactory);
  SERVICE(Data::NetworkSettings, NetworkSettings, _networkSettings);

  // Services for the game's data.
  SERVICE(Data::DataRoot, DataRoot, _dataRoot);
  SERVICE(Data::DataUpdater, DataUpdater, _dataUpdater);
  SERVICE(Data::StaticDataHelper, StaticDataHelper, _staticDataHelper);
  SERVICE(Data::GraphicFilesHelper, GraphicFilesHelper, _graphicFilesHelper);
  SERVICE(Data::LocalDataManager, LocalData, _localData);
  SERVICE(Data::PlayerProfile, PlayerProfile, _playerProfile);
  SERVICE(Data::ProjectedServerTime, ProjectedServerTime, _projectedServerTime);

  // Services of the game's model.
  SERVICE(Model::CurrentPlayerServices, CurrentPlayer, _currentPlayer);
  SERVICE(Model::CurrenciesManager, Currencies, _currencies);
  SERVICE(Model::OffersDataCollector, OffersDataCollector, _offersDataCollector);
  SERVICE(Model::PlayerLevelUpPresenter, PlayerLevelUpPresenter, _playerLevelUpPresenter);
  SERVICE(Model::DailyTimerRefresher, DailyTimerRefresher, _dailyTimerRefresher);
  SERVICE(Model::LanguageManager, LanguageManager, _languageManager);
  SERVICE(Model::Localization, Localization, _localization);
  SERVICE(Model::StringFormatter, StringFormatter, _stringFormatter);
  SERVICE(Model::SeenBadges, SeenBadges, _seenBadges);

  // Services for battles.
  SERVICE(Core::Battle::FactoryGridItems, FactoryGridItems, _factoryGridItems);
  SERVICE(Setup::BattleDataFactory, BattleDataFactory, _battleDataFactory);

  // Services for screens.
  SCENE_SERVICE(IPanelsManager, PanelsManager, _panelsManager);
  SCENE_SERVICE(Ui::PrefabPoolsManager, PrefabPoolsManager, _prefabPoolsManager);
  SCENE_SERVICE(Ui::SafeAreaManager, SafeAreaManager, _safeAreaManager);
  SERVICE(Ui::TextTags, TextTags, _textTags);
  SERVICE(Ui::BadgeActions, BadgeActions, _badgeActions);
  SERVICE(Ui::SkeletonDataAssetCache, SkeletonDataAssetCache, _skeletonDataAssetCache);
  SCENE_SERVICE(IAudioManager, AudioManager, _audioManager);
  SERVICE(ITutorialManager, TutorialManager, _tutorialManager);
  SERVICE(BrannickStore, Store, _store);
  SERVICE(Brannick::SocialManager, SocialManager, _socialManager);
  SERVICE(Brannick::RateUsManager, RateUsManager, _rateUsManager);
  SERVICE(Brannick::HelpshiftService, HelpshiftService, _helpshiftService);

  // Services of the application itself.
  SCENE_SERVICE(Brannick::ClientConfigs, ClientConfigs, _clientConfigs);
  SERVICE(IApplicationController, ApplicationController, _applicationController);
  SERVICE(Brannick::TimeScaleWrapper, TimeScaleWrapper, _timeScaleWrapper);
  SERVICE(App::SceneManagerWrapper, SceneManagerWrapper, _sceneManagerWrapper);
  SERVICE(App::InitialAssetsPreloader, InitialAssetsPreloader, _initialAssetsPreloader);

 public:
  Data::PlayerLoginManager* LoginManager() const {
    return _loginManager;
  }
  // The login manager, as the interface that requests use.
  const Net::ILogin* Login() const {
    return _login;
  }
  template <class Manager>
  void SetLoginManager(Manager* manager) {
    _loginManager = manager;
    _login = manager;
  }

  const std::vector<App::AssetsPreloader*>& AssetsPreloaders() const {
    return _assetsPreloaders;
  }
  void SetAssetsPreloaders(std::vector<App::AssetsPreloader*> preloaders) {
    _assetsPreloaders = std::move(preloaders);
  }

#undef SERVICE
#undef SHARED_SERVICE
#undef SCENE_SERVICE

  // After the run has ended, this returns a runner that doesn't start anything.
  Ostrel::Vantic::Wrappers::ICoroutineRunner* CoroutineRunner() const;
  void SetCoroutineRunner(
      const Platform::Handle<Ostrel::Vantic::Wrappers::ICoroutineRunner>& runner) {
    _coroutineRunner = runner;
  }

 private:
  Data::PlayerLoginManager* _loginManager = nullptr;
  const Net::ILogin* _login = nullptr;
  std::vector<App::AssetsPreloader*> _assetsPreloaders;
  Platform::Handle<Ostrel::Vantic::Wrappers::ICoroutineRunner> _coroutineRunner;
};

}  // namespace Brannick
