#pragma once

#include <cstdint>

// Forward declarations of all services of the game, and of PanelType.

namespace Ostrel::Core {
class ICallDelayer;
class IOstrelLoggerCleaner;
namespace Threading {
class IBackgroundWorker;
class IDispatcher;
class IMainThreadChecker;
class ThreadPool;
}  // namespace Threading
}  // namespace Ostrel::Core

namespace Ostrel::Analytics {
class IAnalyticsService;
}

namespace Ostrel::Vantic {
class DeviceInfo;
class FileStorage;
class NotificationManager;
class PrefabsPools;
class ResourceManager;
namespace Assets {
class AssetsLoader;
class IResourceCleaner;
class StreamingAssetsInstaller;
}  // namespace Assets
namespace Performance {
class PerformanceMonitor;
}
namespace Wrappers {
class ICoroutineRunner;
}
}  // namespace Ostrel::Vantic

namespace Brannick {

class BrannickStore;
class ClientConfigs;
class FlatBuffersNetworkResponse;
class HelpshiftService;
class IAlertManager;
class IApplicationController;
class IAudioManager;
class IGameMaster;
class IInputBlocker;
class IPanelsManager;
class IPanelsOpenGuard;
class ITutorialManager;
class PanelBehaviour;
class PanelInstance;
class RateUsManager;
class ServiceLocator;
class SocialManager;
class TimeScaleWrapper;
enum class PanelType : int32_t;

namespace Core::Battle {
class FactoryGridItems;
}

namespace Net {
class EmptyResponse;
class ILogin;
template <class Response>
class INetworkCommunicator;
class INetworkMonitor;
class WebClientRequestFactory;
}  // namespace Net

namespace Data {
class DataRoot;
class DataUpdater;
class GraphicFilesHelper;
class LocalDataManager;
class NetworkSettings;
class PlayerLoginManager;
class PlayerProfile;
class ProjectedServerTime;
class StaticDataHelper;
}  // namespace Data

namespace Model {
class CurrenciesManager;
class CurrentPlayerServices;
class DailyTimerRefresher;
class LanguageManager;
class Localization;
class OffersDataCollector;
class PlayerLevelUpPresenter;
class SeenBadges;
class StringFormatter;
}  // namespace Model

namespace Setup {
class BattleDataFactory;
}

namespace Ui {
class BadgeActions;
class PrefabPoolsManager;
class QuestProgressNotificationManager;
class SafeAreaManager;
class SkeletonDataAssetCache;
class TextTags;
}  // namespace Ui

namespace App {
class AssetsPreloader;
class InitialAssetsPreloader;
class SceneManagerWrapper;
}  // namespace App

}  // namespace Brannick
