#include "app/start/game_services.h"

#include <algorithm>
#include <iterator>

#include "app/contract/app_info.h"
#include "app/contract/game_master.h"
#include "app/contract/input_blocker.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/time_scale_wrapper.h"
#include "app/start/application_controller.h"
#include "app/start/assets_preloaders.h"
#include "app/start/backend_alert_handler.h"
#include "app/start/dispatcher.h"
#include "app/start/invitations.h"
#include "app/start/scene_manager_wrapper.h"
#include "base/format.h"
#include "battle/engine/core/debug.h"
#include "battle/engine/grid/factory_grid_items.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/root/communicators.h"
#include "data/root/data_root.h"
#include "data/root/data_updater.h"
#include "data/root/drafts.h"
#include "data/root/graphic_files_cache.h"
#include "data/root/graphic_files_helper.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/player_login_manager.h"
#include "data/root/player_profile.h"
#include "data/root/projected_server_time.h"
#include "data/root/static_data_helper.h"
#include "data/root/trouble.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "framework/core/engine/gameplay_timer.h"
#include "framework/core/engine/prefabs_pools.h"
#include "framework/core/engine/resource_manager.h"
#include "framework/core/kernel/clocks.h"
#include "framework/core/kernel/code_statics.h"
#include "framework/core/kernel/process_state.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/core/threading/background_worker.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/core/threading/thread_pool.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_screens.h"
#include "framework/services/analytics/apps_flyer_service.h"
#include "framework/services/analytics/deep_link.h"
#include "framework/services/analytics/facebook_service.h"
#include "framework/services/analytics/firebase_service.h"
#include "framework/services/analytics/game_analytics_service.h"
#include "framework/services/assets/asset_web_provider.h"
#include "framework/services/assets/assets_cache.h"
#include "framework/services/assets/assets_config.h"
#include "framework/services/assets/assets_loader.h"
#include "framework/services/assets/cached_asset.h"
#include "framework/services/assets/development_providers.h"
#include "framework/services/assets/resource_cleaner_heavy.h"
#include "framework/services/assets/streaming_assets_installer.h"
#include "framework/services/device/device_info.h"
#include "framework/services/device/notification_manager.h"
#include "framework/services/performance/performance_monitor.h"
#include "framework/services/ports/outside_services.h"
#include "framework/services/storage/file_storage.h"
#include "model/items/currencies.h"
#include "model/offers/offers_data_collector.h"
#include "model/player/current_player.h"
#include "model/player/current_player_services.h"
#include "model/player/daily_timer_refresher.h"
#include "model/player/player_level_up_presenter.h"
#include "model/player/seen_badges.h"
#include "model/texts/client_strings.h"
#include "model/texts/language_manager.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "net/requests/behaviour_requests.h"
#include "net/requests/social_requests.h"
#include "net/transport/network_communicator.h"
#include "net/transport/network_exception.h"
#include "net/transport/web_client_request.h"
#include "platform/animation/tween.h"
#include "platform/device/host.h"
#include "services/audio/sound_bank_file_loader.h"
#include "services/log/glog.h"
#include "services/log/logs_composer.h"
#include "services/notifications/brannick_notifications.h"
#include "services/reports/crash_detector.h"
#include "services/reports/error_logger.h"
#include "services/reports/error_sender.h"
#include "services/reports/network_monitor.h"
#include "services/social/rate_us_manager.h"
#include "services/social/social_manager.h"
#include "services/store/brannick_store.h"
#include "services/support/support_desk.h"
#include "tutorials/tutorial_manager.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"
#include "ui/toolkit/badges/badge_actions.h"
#include "ui/toolkit/configs/battle_configs.h"
#include "ui/toolkit/labels/text_tags.h"

namespace Brannick::App {
namespace {

namespace Assets = Ostrel::Vantic::Assets;
using Ostrel::Analytics::AppsFlyerService;
using Ostrel::Analytics::FacebookService;
using Ostrel::Core::OstrelLoggerWrapper;
using Ostrel::Kernel::ProcessState;
using Ostrel::Vantic::Ports::OutsideServices;
using Ostrel::Vantic::Wrappers::ICoroutineRunner;

// Survives restarts of the game, so that the play time adds up.
struct PlayTime {
  Ostrel::Vantic::GameplayTimer::Data Data =
      std::make_shared<Ostrel::Core::Utils::GameplayTimerData>();
};

// Developers can choose where the assets come from.
int32_t ChosenAssetProvider() {
  return Ostrel::Core::CodeStatics::EnableDevelopmentTools()
             ? Platform::Host::Current().Settings()->GetInteger(Assets::PREFABS_PROVIDER_TAG)
             : 0;
}

}  // namespace

GameServices::GameServices(Parts parts) : _parts(std::move(parts)) {}

void GameServices::MakeAll() {
  MakeBasics();
  MakeLog();
  MakeThreads();
  MakeData();
  MakeCommunicators();
  MakeModel();
  MakeOutsideServices();
  MakeAssets();
  MakeNotifications();
  MakeStore();
  MakeSocialServices();
  MakeReports();
  FollowApplication();
}

GameServices::~GameServices() {
  LogsComposer::SetTimeStampProvider(nullptr);
  Core::Battle::Debug::LogInfoDelegate() = {};
  Core::Battle::Debug::LogErrorDelegate() = {};
  while (!_owned.empty())
    _owned.pop_back();
}

void GameServices::MakeBasics() {
  SetDataRoot(Make<Data::DataRoot>());
  SetSceneManagerWrapper(Make<App::SceneManagerWrapper>());
  SetFileStorage(std::make_shared<Ostrel::Vantic::FileStorage>(
      Platform::Host::Current().Device().PersistentDataFolder));
  SetFactoryGridItems(Make<Core::Battle::FactoryGridItems>());
  SetTimeScaleWrapper(Make<Brannick::TimeScaleWrapper>(1.0F));

  const auto resources = std::make_shared<Ostrel::Vantic::ResourceManager>();
  SetResourceManager(Own(resources));
  SetPrefabsPools(Make<Ostrel::Vantic::PrefabsPools>(_parts.Logger, resources));

  SetClientConfigs(&_parts.ClientConfigs);
  _parts.ClientConfigs.BattleSpeedConfig()->SubscribeToDataRoot(*DataRoot());
  SetCoroutineRunner(_parts.ClientConfigs.CoroutineRunner().Get());
  SetDispatcher(_parts.ClientConfigs.Dispatcher()->Shared());
  SetMainThreadChecker(_parts.ClientConfigs.Dispatcher()->Shared());
}

void GameServices::MakeLog() {
  GLog::SetLogger(_parts.Logger);
  GLog::Info("creating service locator, game version: " + AppInfo::AppVersion() +
             " branch: " + std::string(GameVersion::GetBuildBranch()));
  SetOstrelLoggerCleaner(_parts.Logger.get());
  GLog::Info(Base::Format("removed old logs amount: {0}",
                          _parts.Logger->CleanUp(_parts.ClientConfigs.KeepOldLogFilesAmount())));
  Core::Battle::Debug::LogInfoDelegate() = [](std::string_view text) { GLog::Info(text); };
  Core::Battle::Debug::LogErrorDelegate() = [](std::string_view text, auto additionalInfo) {
    GLog::Error(text, {additionalInfo.begin(), additionalInfo.end()});
  };
}

void GameServices::MakeThreads() {
  SetThreadPool(std::make_shared<Ostrel::Core::Threading::ThreadPool>(
      true, _parts.Logger, std::make_shared<Ostrel::Core::TimestampGenerator>()));
  SetBackgroundWorker(
      std::make_shared<Ostrel::Core::Threading::BackgroundWorker>(ThreadPool(), Dispatcher()));
  CoroutineRunner()->Run(ReportJobExceptions());
}

// Logs the exceptions of background jobs, the oldest first, and asks for a restart after each one.
Platform::Routine GameServices::ReportJobExceptions() {
  for (;;) {
    co_await Platform::NextFrame();
    while (const std::exception_ptr error = ThreadPool()->TryPopUnhandledException()) {
      GLog::Exception(error, {"Exception in background thread"});
      IGameMaster::Reload(ApplicationController(),
                          Data::Explain(*this, Data::TroubleOf(error), Net::MessageOf(error)),
                          true);
    }
  }
}

void GameServices::MakeData() {
  SetDeviceInfo(std::make_shared<Ostrel::Vantic::DeviceInfo>(_parts.Logger));
  const auto& settings = Platform::Host::Current().Settings();
  auto* const storage = Make<Ostrel::Vantic::PlayerPrefsLocalDataStorage>(
      _parts.Logger, "KP_", settings, BackgroundWorker());
  SetLocalData(Make<Data::LocalDataManager>(_parts.Logger, *storage, *settings));
  if (Ostrel::Core::CodeStatics::EnableDevelopmentTools()) Data::FollowBranch(*LocalData());
  storage->SetOnDataChanged([this] { LocalData()->DataChanged.Invoke({}); });

  SetNetworkSettings(Make<Data::NetworkSettings>(
      *DataRoot(), ProcessState::Current().Slot<Data::ServerAddresses>()));
  NetworkSettings()->Initialize(LocalData()->ServerType().Get());
  SetProjectedServerTime(Make<Data::ProjectedServerTime>(*DataRoot()));
  SetPlayerProfile(Make<Data::PlayerProfile>(*DataRoot()));

  LogsComposer::SetTimeStampProvider(ProjectedServerTime());
  _parts.Logger->IsVerboseMode = LocalData()->LogVerboseModeEnabled().Get();
  _parts.Logger->SetDispatcher(Dispatcher());

  SetApplicationController(
      Make<App::ApplicationController>(*this, Dispatcher(), _parts.GameMaster));
}

void GameServices::MakeCommunicatorBuilder() {
  const auto factory = std::make_shared<Net::WebClientRequestFactory>(
      Ostrel::Core::CodeStatics::EnableDevelopmentTools() && LocalData()->IsInOfflineMode().Get());
  SetWebClientRequestFactory(Own(factory));
  auto* const alerts = Make<BackendAlertHandler>(*this, _parts.ApplicationConfig);
  _communicators = std::make_unique<Data::NetworkCommunicatorBuilder>(
      *this,
      Data::NetworkCommunicatorBuilder::Parts{
          .CallDelayer = std::make_shared<CallDelayer>(*_parts.ClientConfigs.CoroutineRunner(),
                                                       _parts.ClientConfigs.Dispatcher()->Shared()),
          .RequestFactory = factory,
          .QueueBlocker = _parts.ClientConfigs.NetworkRequestQueueBlocker().Get(),
          .HandleAlerts = [alerts](const auto& batch) { return alerts->Handle(batch); }});
}

// Must come before the game's communicators, which take the monitor when they are created. Returns
// the communicator that sends the monitor's data.
Net::INetworkCommunicator<Net::JsonResponse>* GameServices::MakeNetworkMonitor() {
  const auto monitor = std::make_shared<Base::Weak<Brannick::NetworkMonitor>>();
  auto* const communicator =
      Own(_communicators->CreateMonitoringNetworkCommunicator([monitor](const auto& failure) {
        if (*monitor) (*monitor)->HandleError(*failure.Request);
      }));
  auto* const made = Make<Brannick::NetworkMonitor>(
      *this, Brannick::NetworkMonitor::Parts{
                 .Logger = _parts.Logger,
                 .Timestamps = ThreadPool()->TimestampGenerator(),
                 .Communicator = communicator,
                 .AvailableUrl = ProcessState::Current().Slot<Data::ServerAddresses>().Available});
  *monitor = Base::Weak<Brannick::NetworkMonitor>(made);
  SetNetworkMonitor(made);
  return communicator;
}

void GameServices::MakeCommunicators() {
  MakeCommunicatorBuilder();
  auto* const monitoring = MakeNetworkMonitor();
  const auto& playTime = ProcessState::Current().Slot<PlayTime>().Data;
  _parts.ClientConfigs.GameplayTimer()->StartTimer(playTime);
  SetPerformanceMonitor(Make<Ostrel::Vantic::Performance::PerformanceMonitor>(
      Ostrel::Vantic::Performance::PerformanceMonitor::Services{
          .Logger = _parts.Logger,
          .UnixTimeProvider = std::make_shared<Ostrel::Core::UnixTimeProvider>(),
          .TimestampGenerator = ThreadPool()->TimestampGenerator(),
          .BackgroundWorker = BackgroundWorker(),
          .ThreadPool = ThreadPool(),
          .FileStorage = FileStorage(),
          .DeviceInfo = DeviceInfo(),
          .ApplicationController = ApplicationController(),
          .CoroutineRunner = CoroutineRunner(),
          .Communicator = monitoring},
      Ostrel::Vantic::Performance::PerformanceMonitor::Game{
          .Version = AppInfo::AppVersion(),
          .MemoryCleanFrequency = _parts.ClientConfigs.MemoryCleanFrequency(),
          .GameplayTimerData = playTime,
          .GetServerTimestamp = [this] { return DataRoot()->WorldState().ServerTimestamp(); },
          .GetAccountId =
              [this] {
                const uint64_t id = PlayerProfile()->PlayerID();
                return id == 0 ? std::string() : std::to_string(id);
              }}));

  SetNetworkCommunicatorBI(Own(_communicators->CreateNetworkCommunicatorBI()));
  SetDataUpdater(Make<Data::DataUpdater>(*this, _parts.Logger));
  SetNetworkCommunicator(Own(_communicators->CreateNetworkCommunicator()));
  SetLoginManager(Make<Data::PlayerLoginManager>(
      *this,
      Data::LoginHooks{.TakeCrashFlag =
                           [] {
                             auto& wasProper = CrashDetector::WasAppClosedProperly();
                             const bool hasCrashed = wasProper == false;
                             if (hasCrashed) wasProper = true;
                             return hasCrashed;
                           },
                       .TakeStartNotification =
                           [] {
                             return std::exchange(
                                 Ostrel::Vantic::NotificationManager::AppStartNotificationId(), {});
                           },
                       .OnTokenKnown =
                           [](const std::string& token) {
                             if (const auto errors = ErrorLoggerBehaviour::Instance()) {
                               errors->SetCurrentPlayerToken(token);
                             }
                           },
                       .OnLoggedIn =
                           [this] {
                             Store()->Initialize();
                             DailyTimerRefresher()->Init();
                           },
                       .Drafts =
                           [this] {
                             std::vector<std::string> drafts;
                             if (Ostrel::Core::CodeStatics::EnableDevelopmentTools()) {
                               std::ranges::copy(LocalData()->DataDrafts().Get(),
                                                 std::back_inserter(drafts));
                             }
                             return drafts;
                           }}));
  SetStaticDataHelper(Make<Data::StaticDataHelper>(*this, _parts.Logger));
  StaticDataHelper()->SetNetworkCommunicator(Own(_communicators->CreateStaticDataCommunicator()));
  SetGraphicFilesHelper(Make<Data::GraphicFilesHelper>(
      *this,
      Data::GraphicFilesHelper::Device{
          .GraphicQuality =
              [this] { return static_cast<int32_t>(PerformanceMonitor()->GraphicQuality()); },
          .ClearOldFiles =
              [this](auto names) { AssetsLoader()->ClearOldFiles(std::move(names)); }}));
}

void GameServices::MakeModel() {
  SetLanguageManager(Make<Model::LanguageManager>(*LocalData(), *DataRoot()));
  SetLocalization(
      Make<Model::Localization>(DataRoot()->ClientStringsCache(), *LocalData(), *LanguageManager(),
                                _parts.ClientConfigs.PreloadedLocalizationTags().Get()));
  DataRoot()->SetLocalization(Localization());
  SetStringFormatter(Make<Model::StringFormatter>(*Localization(), *ProjectedServerTime(),
                                                  DeviceInfo()->Locale().DecimalSeparator()));
  SetTextTags(Make<Ui::TextTags>(*this));
  SetCurrentPlayer(Make<Model::CurrentPlayerServices>(*this));
  SetCurrencies(Make<Model::CurrenciesManager>(*this));
  SetBadgeActions(Make<Ui::BadgeActions>(*this));
  SetSkeletonDataAssetCache(Make<Ui::SkeletonDataAssetCache>(*this));
  SetPlayerLevelUpPresenter(Make<Model::PlayerLevelUpPresenter>(*this));
  SetDailyTimerRefresher(Make<Model::DailyTimerRefresher>(*this));
  SetSeenBadges(Make<Model::SeenBadges>(*this));
  SetBattleDataFactory(Make<Setup::BattleDataFactory>(*this));
  SetOffersDataCollector(
      Make<Model::OffersDataCollector>(*this, std::make_shared<Ostrel::Core::UnixTimeProvider>()));
}

void GameServices::MakeOutsideServices() {
  const auto& outside = OutsideServices::Current();
  _crashReports = std::make_shared<Ostrel::Analytics::FirebaseService>(_parts.Logger, Dispatcher(),
                                                                       outside.CrashReports);
  DataRoot()->CurrentPlayer().CurrentPlayerStateChangedEvent.SubscribeOnceAsWeak(
      {this, &GameServices::OnCurrentPlayerStateChanged});

  auto* const invitations = Make<Invitations>(*this);
  Make<Ostrel::Analytics::AppsFlyerDataSender>(
      *CoroutineRunner(), outside.Attribution,
      [invitations](const std::string& id, Base::Callback<void(bool)> completed) {
        invitations->SendInstallationId(id, std::move(completed));
      });
  // The attribution service outlives this run of the game. The callback does nothing once
  // `invitations` has been destroyed.
  const AppsFlyerService::LinkReceiver receive(invitations, &Invitations::HandleInviteCode);
  const auto attribution = std::make_shared<AppsFlyerService>(
      outside.Attribution,
      AppsFlyerService::Settings{.Config = _parts.ClientConfigs.AppsFlyerConfig(),
                                 .InviteCodeCallback = receive,
                                 .DeepLinkCallback = receive});
  const auto socialNetwork =
      std::make_shared<FacebookService>(_parts.Logger, outside.SocialNetwork);

  auto& analytics = *_parts.AnalyticsContainer;
  analytics.AddService(_crashReports);
  analytics.AddService(attribution);
  analytics.AddService(MakeAnalyticsScreens());
  analytics.AddService(socialNetwork);
  analytics.AddService(
      std::make_shared<Ostrel::Analytics::GameAnalyticsService>(outside.GameAnalytics));
  SetAnalytics(_parts.Analytics.get());
  PerformanceMonitor()->FpsStatsProvider.StartFpsMeasure();
  DeviceInfo()->Locale().InitializeGeoLocalization(
      {.AccessKey = _parts.ClientConfigs.GeoLocalizationKey(),
       .ExpirationDays = _parts.ClientConfigs.GeoLocalizationExpirationDays(),
       .UnixTimeProvider = std::make_shared<Ostrel::Core::UnixTimeProvider>(),
       .Storage = LocalData(),
       .BackgroundWorker = BackgroundWorker()});

  LoginManager()->SetDeepLinkProvider(std::make_shared<Ostrel::Analytics::DeepLinkProvider>(
      std::vector{socialNetwork->DeferredDeepLink(), socialNetwork->DirectDeepLink(),
                  attribution->DeferredDeepLink(), attribution->DirectDeepLink()}));
  ApplicationController()->AddOnApplicationPause(
      {socialNetwork.get(), [network = socialNetwork.get()](const FlagArgs& isPaused) {
         network->OnAppPaused(isPaused.Data());
       }});
}

std::shared_ptr<Ostrel::Analytics::IAnalyticsService> GameServices::MakeAnalyticsScreens() {
  using Ostrel::Analytics::AnalyticsScreens;
  return std::make_shared<AnalyticsScreens>(
      AnalyticsScreens::Game{
          .HasToken = [this] { return LoginManager()->HasToken(); },
          .GetLimits =
              [this] {
                const auto settings = DataRoot()->GameSettings();
                return AnalyticsScreens::Limits{
                    .Capacity = settings.SendHeroVisitPlaceEventThresholdCapacity(),
                    .DelaySeconds = settings.SendHeroVisitPlaceEventThresholdDelaySeconds()};
              },
          .GetServerTime = [this] { return ProjectedServerTime()->Now(); },
          .Send =
              [this](const AnalyticsScreens::Visits& visits, Base::Callback<void()> answered) {
                NetworkCommunicatorBI()->SendRequest(
                    std::make_shared<Net::VisitedPlaceAnalyticsRequest>(*LoginManager(), visits),
                    {.ResponseReceived = [answered](const auto&) { answered(); }});
              }},
      LocalData()->VisitedPanels(), std::make_shared<Ostrel::Core::UnixTimeProvider>(),
      *CoroutineRunner());
}

void GameServices::MakeAssets() {
  const Brannick::ClientConfigs& configs = _parts.ClientConfigs;
  const auto trouble = std::make_shared<Data::Trouble>();  // the cause of the last failed download
  const auto reload = [this, trouble](std::string_view message) {
    IGameMaster::Reload(ApplicationController(), Data::Explain(*this, *trouble, message), true);
  };
  // With a developer command, the loading of all assets can be delayed by this time.
  const std::shared_ptr<std::atomic<int32_t>> delay(
      std::shared_ptr<void>(), &Net::NetworkCommunicator::AssetsDelayMilliseconds);
  const Assets::AssetServices services{.Logger = _parts.Logger,
                                       .Dispatcher = Dispatcher(),
                                       .BackgroundWorker = BackgroundWorker(),
                                       .FileStorage = FileStorage(),
                                       .CoroutineRunner = configs.CoroutineRunner().Get(),
                                       .BundleUnloadHelper = configs.AssetBundleUnloadHelper(),
                                       .DelayMilliseconds = delay};
  const auto soundBankFileLoader = std::make_shared<SoundBankFileLoader>(
      services, dynamic_cast<FMODAudioManager*>(configs.AudioManager().Get()));
  const auto provider = std::make_shared<Assets::AssetWebProvider>(
      Assets::AssetWebProvider::Parts{.Services = services,
                                      .Config = *configs.AssetsConfig(),
                                      .SoundBankFileLoader = soundBankFileLoader,
                                      .AssetsVerifier = *GraphicFilesHelper(),
                                      .ApplicationController = *ApplicationController(),
                                      .ReloadGame = reload});
  provider->SetNetworkCommunicator(_communicators->CreateAssetsNetworkCommunicator(
      [trouble, provider = Base::Weak<Assets::AssetWebProvider>(provider.get())](
          const auto& failure, bool isCritical) {
        *trouble = Data::TroubleOf(failure.Exception);
        if (provider)
          provider->OnDownloadError(failure.Request, Net::MessageOf(failure.Exception), isCritical);
      }));

  std::vector<std::unique_ptr<Assets::IAssetCache>> caches;
  caches.push_back(std::make_unique<Assets::AssetsCache<Platform::Sprite, Assets::CachedSprite>>(
      std::make_shared<OstrelLoggerWrapper>(_parts.Logger, "SPRITE_CACHE"),
      PerformanceMonitor()->FixCacheSizeMB(2)));
  caches.push_back(
      std::make_unique<Assets::AssetsCache<Platform::SkeletonData, Ui::CachedSkeletonDataAsset>>(
          std::make_shared<OstrelLoggerWrapper>(_parts.Logger, "SKELETON_CACHE"),
          PerformanceMonitor()->FixCacheSizeMB(8)));
  SetAssetsLoader(Make<Assets::AssetsLoader>(Assets::AssetsLoader::Services{
      .Logger = _parts.Logger,
      .BackgroundWorker = BackgroundWorker(),
      .AssetProvider = Assets::ChooseProvider(
          ChosenAssetProvider(),
          {.Services = services,
           .WebAssetProvider = provider,
           .SoundBankFileLoader = soundBankFileLoader,
           .GraphicQuality = [this] { return PerformanceMonitor()->GraphicQuality(); }}),
      .Converter = DataRoot()->GraphicFilesCache(),
      .AssetCaches = std::move(caches),
      .MaxConcurrentAssetsLoading = configs.AssetsConfig()->MaxConcurrentAssetsLoading()}));
  if (configs.AudioManager()) {
    SetAudioManager(configs.AudioManager().Get(), configs.AudioManager().Life());
    AudioManager()->SetServices(LocalData(), AssetsLoader());
  }

  SetResourceCleaner(Make<Assets::ResourceCleanerHeavy>(
      Assets::ResourceCleanerHeavy::Services{
          .Logger = _parts.Logger,
          .CoroutineRunner = configs.CoroutineRunner().Get(),
          .Dispatcher = Dispatcher(),
          .BackgroundWorker = BackgroundWorker(),
          .TimestampGenerator = ThreadPool()->TimestampGenerator(),
          .AssetsLoader = AssetsLoader(),
          .UnloadAssetsFrequency =
              PerformanceMonitor()->FixMemoryCleanDelay(configs.UnusedAssetsCleanFrequency())},
      *ApplicationController()));
  SetStreamingAssetsInstaller(Make<Assets::StreamingAssetsInstaller>(
      Assets::StreamingAssetsInstaller::Services{
          .Logger = _parts.Logger,
          .BackgroundWorker = BackgroundWorker(),
          .FileStorage = FileStorage(),
          .InstalledVersion = LocalData()->StreamingAssetsInstalledVersion()},
      AppInfo::AppVersion()));
  SetTutorialManager(Make<Brannick::TutorialManager>(*this));
  SetInitialAssetsPreloader(Make<App::InitialAssetsPreloader>(*this));
  SetAssetsPreloaders({Make<HeroesPreloader>(*this), Make<HomeBackgroundPreloader>(*this),
                       Make<EventsPreloader>(*this)});
}

void GameServices::MakeNotifications() {
  const auto& outside = OutsideServices::Current();
  SetNotificationManager(Make<Ostrel::Vantic::NotificationManager>(
      _parts.Logger,
      std::make_unique<Ostrel::Vantic::VanticPackageAndroidNotificationManager>(
          _parts.Logger, *_crashReports, outside.Notifications, outside.PushMessages),
      *LocalData(), *CoroutineRunner(),
      Ostrel::Vantic::NotificationManager::Callbacks{
          .SendPushNotificationToken =
              [this](const std::string& token, Base::Callback<void()> completed) {
                Send<Net::SendPushNotificationTokenRequest>(*this, this, token)
                    .Finally([completed] {
                      if (completed) completed();
                    });
              },
          .CanSendToken =
              [this] {
                return LocalData()->AskedForNotifications().Get() && LoginManager()->HasToken() &&
                       PlayerProfile()->PlayerID() != 0 && PanelsManager() &&
                       !PanelsManager()->IsVisible(PanelType::Reload);
              }}));
  NotificationManager()->Initialize(
      *Make<Notifications::BrannickNotifications>(*this, *NotificationManager()));
}

void GameServices::MakeStore() {
  SetStore(Make<BrannickStore>(*this, _parts.Logger, *ApplicationController()));
}

void GameServices::MakeSocialServices() {
  using Ostrel::Vantic::GooglePlaySocialLogin;
  using Ostrel::Vantic::SocialLoginManager;
  SetSocialManager(Make<Brannick::SocialManager>(_parts.Logger, *this));
  const auto login = std::make_shared<GooglePlaySocialLogin>(
      _parts.Logger, OutsideServices::Current().PlatformAccount);
  SocialManager()->Initialize(*Make<SocialLoginManager>(
      _parts.Logger, *LocalData(), std::make_shared<Ostrel::Core::UnixTimeProvider>(),
      *SocialManager(),
      SocialLoginManager::Settings{.SocialLogins = {login},
                                   .DefaultSocialLoginType = login->Type(),
                                   .PostponeAutoLoginDays = [this] {
                                     return DataRoot()->GameSettings().PostponeAutoLoginDays();
                                   }}));
  SetRateUsManager(Make<Brannick::RateUsManager>(*this));
  SetHelpshiftService(Make<Brannick::HelpshiftService>(*this));
}

void GameServices::MakeReports() {
  const auto errors = ErrorLoggerBehaviour::Instance();
  if (!errors) return;
  errors->SetOstrelLogger(*_parts.Logger);
  errors->CheckANRCrashes();
  auto* const sender = Make<ErrorSender>(
      FileStorage(), _parts.ClientConfigs.ErrorLogCheckDelaySeconds(), *BackgroundWorker());
  sender->SetCommunicator(Own(_communicators->CreateErrorLogNetworkCommunicator(
      [sender = Base::Weak<ErrorSender>(sender)](const auto& failure) {
        if (sender) sender->HandleError(*failure.Request);
      })));
}

void GameServices::FollowApplication() {
  auto& application = *ApplicationController();
  application.AddOnApplicationQuit({this, &GameServices::OnApplicationQuit});
  application.AddOnApplicationReload({this, &GameServices::OnApplicationReload});
  application.AddOnApplicationPause({this, &GameServices::OnApplicationPause});
  application.AddOnApplicationFocus({this, &GameServices::OnApplicationFocus});
}

// Crash reports contain the player's id.
void GameServices::OnCurrentPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs&) {
  const std::string id = std::to_string(DataRoot()->CurrentPlayer().Get().Id());
  _crashReports->SetUserId(id);
  if (const auto errors = ErrorLoggerBehaviour::Instance()) errors->SetCurrentPlayerId(id);
}

void GameServices::ClearNotifications() const {
  NotificationManager()->RemoveAppBadgeIcon();
  NotificationManager()->CancelAllDeliveredNotifications();
}

void GameServices::OnApplicationQuit(const Ostrel::Core::EventArgs&) {
  PerformanceMonitor()->Stop();
  ClearNotifications();
  NotificationManager()->ForceScheduleDelayedNotifications();
}

void GameServices::OnApplicationReload(const Ostrel::Core::EventArgs&) {
  PerformanceMonitor()->Stop();
  NotificationManager()->ForceScheduleDelayedNotifications();
  Platform::Tween::KillAll();
  PlayerLevelUpPresenter()->Clear();
  if (PanelsManager() && PanelsManager()->InputBlocker()) {
    PanelsManager()->InputBlocker()->ForceUnblockAll();
  }
}

void GameServices::OnApplicationPause(const FlagArgs& isPaused) {
  ClearNotifications();
  if (isPaused.Data()) NotificationManager()->ForceScheduleDelayedNotifications();
  PerformanceMonitor()->GamePaused(isPaused.Data());
}

void GameServices::OnApplicationFocus(const FlagArgs& hasFocus) {
  ClearNotifications();
  if (!hasFocus.Data()) NotificationManager()->ForceScheduleDelayedNotifications();
}

}  // namespace Brannick::App
