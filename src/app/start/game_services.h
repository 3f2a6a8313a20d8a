#pragma once

#include <memory>
#include <vector>

#include "app/contract/client_configs.h"
#include "app/contract/service_locator.h"
#include "framework/core/events/event_args.h"
#include "platform/frame/routine.h"

namespace Ostrel::Core {
class ILogReader;
class OstrelLogger;
}  // namespace Ostrel::Core
namespace Ostrel::Analytics {
class FirebaseService;
class IAnalyticsContainer;
class IAnalyticsService;
}  // namespace Ostrel::Analytics
namespace Ostrel::Kernel {
class ApplicationConfig;
}

namespace Brannick::Data {
class NetworkCommunicatorBuilder;
}
namespace Brannick::Net {
struct JsonResponse;
}
namespace Brannick::Model {
struct CurrentPlayerUpdatedEventArgs;
}

namespace Brannick::App {

// Creates and owns all services of one run of the game. Each service can use those created before
// it. They are destroyed in reverse order. To add a service, create it in one of the functions
// below, which are listed in the order of their calls, and pass it to the locator at once.
class GameServices final : public ServiceLocator {
 public:
  struct Parts {
    Brannick::ClientConfigs& ClientConfigs;
    IGameMaster& GameMaster;
    std::shared_ptr<Ostrel::Core::OstrelLogger> Logger;
    std::shared_ptr<Ostrel::Core::ILogReader> LogReader;
    std::shared_ptr<Ostrel::Analytics::IAnalyticsContainer> AnalyticsContainer;
    std::shared_ptr<Ostrel::Analytics::IAnalyticsService> Analytics;
    Ostrel::Kernel::ApplicationConfig& ApplicationConfig;
  };

  explicit GameServices(Parts parts);
  ~GameServices();

  // If a service can't be created, those before it still exist. They log the exception and restart
  // the game.
  void MakeAll();

 private:
  template <class T>
  T* Own(std::shared_ptr<T> service) {
    T* const owned = service.get();
    _owned.push_back(std::move(service));
    return owned;
  }
  template <class T>
  T* Own(std::unique_ptr<T> service) {
    return Own(std::shared_ptr<T>(std::move(service)));
  }
  template <class T, class... Arguments>
  T* Make(Arguments&&... arguments) {
    return Own(std::make_shared<T>(std::forward<Arguments>(arguments)...));
  }

  void MakeBasics();
  void MakeLog();
  void MakeThreads();
  void MakeData();
  void MakeCommunicators();
  void MakeModel();
  void MakeOutsideServices();
  std::shared_ptr<Ostrel::Analytics::IAnalyticsService> MakeAnalyticsScreens();
  void MakeAssets();
  void MakeNotifications();
  void MakeStore();
  void MakeSocialServices();
  void MakeReports();
  void FollowApplication();

  void MakeCommunicatorBuilder();
  Net::INetworkCommunicator<Net::JsonResponse>* MakeNetworkMonitor();
  Platform::Routine ReportJobExceptions();

  using FlagArgs = Ostrel::Core::GenericEventArgs<bool>;
  void OnCurrentPlayerStateChanged(const Model::CurrentPlayerUpdatedEventArgs& args);
  void OnApplicationQuit(const Ostrel::Core::EventArgs& args);
  void OnApplicationReload(const Ostrel::Core::EventArgs& args);
  void OnApplicationPause(const FlagArgs& isPaused);
  void OnApplicationFocus(const FlagArgs& hasFocus);
  void ClearNotifications() const;

  const Parts _parts;
  std::unique_ptr<Data::NetworkCommunicatorBuilder> _communicators;
  std::shared_ptr<Ostrel::Analytics::FirebaseService> _crashReports;
  std::vector<std::shared_ptr<void>> _owned;  // in the order of their creation
};

}  // namespace Brannick::App
