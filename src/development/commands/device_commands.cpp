// What the client does with its device: the application itself, its settings, speed, net and sound.
#include <chrono>
#include <stdexcept>
#include <thread>

#include "app/contract/audio.h"
#include "app/contract/game_master.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/static_data_helper.h"
#include "development/console_commands.h"
#include "framework/core/log/log_interfaces.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/core/threading/background_worker.h"
#include "framework/services/device/device_info.h"
#include "framework/services/performance/performance_monitor.h"
#include "net/requests/start_requests.h"
#include "net/transport/network_communicator.h"
#include "net/transport/web_client_request.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "services/log/glog.h"
#include "services/support/support_desk.h"

namespace Brannick::Development {
namespace {

using Data::LocalDataManager;
using Net::NetworkCommunicator;
using Ostrel::Vantic::DeviceInfo;
using Ostrel::Vantic::Performance::DeviceGraphicsQuality;
using Ostrel::Vantic::Performance::PerformanceMonitor;
using Services = ServiceLocator;
using Flag = std::optional<bool>;

void Reload(Services& services, std::string_view message = "") {
  IGameMaster::Reload(services.ApplicationController(), message, true);
}

// Reads or sets a switch that is kept on the device.
auto Switch(LocalDataManager::Setting<bool>& (LocalDataManager::*setting)()) {
  return [setting](Services& services, Flag value) {
    auto& kept = (services.LocalData()->*setting)();
    if (value) kept.Set(*value);
    return kept.Get();
  };
}

void ThrowInPool(Services& services) {
  services.BackgroundWorker()->TryExecuteOnBackgroundThread(
      [](const auto&, const auto&) {
        throw std::runtime_error("Explicitly created exception in thread pool");
      },
      "ThrowExceptionInThreadPool");
}

const CommandGroup app(
    "app.",
    {
        {"reload", [](Services& services) { Reload(services); }},
        {"shutdown", [] { Platform::Application::Current().Quit(); }},
        {"throw-exception", [] { throw std::runtime_error("Explicitly created exception"); }},
        {"throw-exception-in-thread-pool", ThrowInPool},
        {"reloading-enabled", Switch(&LocalDataManager::IsReloadingEnabled)},
        {"anr",
         [](int32_t seconds) { std::this_thread::sleep_for(std::chrono::seconds(seconds)); }},
    });

const CommandGroup localData(
    "localdata.",
    {
        {"reset-all",
         [](Services& services) {
           services.LocalData()->ResetAll();
           Platform::Host::Current().Settings()->DeleteAll();
           Reload(services);
         }},
        {"reset-player",
         [](Services& services) {
           services.LocalData()->ClearPlayerData();
           Reload(services);
         }},
        {"logout",
         [](Services& services) {
           services.LocalData()->Token().Set("");
           Reload(services);
         }},
        {"reset-dialogues",
         [](Services& services) { services.LocalData()->SeenDialogues().Set({}); }},
        {"reset-rateus",
         [](Services& services) {
           services.LocalData()->GameWasRated().Set(false);
           services.LocalData()->NextRateUsPopup().Set(0);
         }},
        {"reset-badges", [](Services& services) { services.LocalData()->SeenBadges().Set({}); }},
        {"reset-iteminfo",
         [](Services& services) { services.LocalData()->SeenItemTooltips().Set({}); }},
    });

bool SetVerbose(Services& services, Flag value) {
  auto& kept = services.LocalData()->LogVerboseModeEnabled();
  if (value) {
    kept.Set(*value);
    const auto logger = std::dynamic_pointer_cast<Ostrel::Core::OstrelLogger>(GLog::GetLogger());
    if (logger) logger->IsVerboseMode = *value;
  }
  return kept.Get();
}

// Two or three requests in a row, to see when input is blocked.
auto SendEmpty(std::initializer_list<bool> blocking) {
  return [blocking = std::vector<bool>(blocking)](Services& services) {
    for (const bool isBlocking : blocking)
      Send<Net::EmptyRequest>(services, &services, isBlocking);
  };
}

const CommandGroup debug(
    "debug.",
    {
        {"show-info-on-labels", Switch(&LocalDataManager::IsDebugInfoOnLabelsEnabled)},
        {"log-verbose-mode", SetVerbose},
        {"show-dev-info", Switch(&LocalDataManager::ShowDevInfo)},
        {"localization-test", Switch(&LocalDataManager::LocalizationTestMode)},
        {"debug-init-assets", Switch(&LocalDataManager::DebugInitialAssetsPreloader)},
        {"geoloc-clear",
         [](Services& services) { services.LocalData()->GeoLocalizationCountryCode().Set(""); }},
        {"req_ft", SendEmpty({false, true})},
        {"req_tf", SendEmpty({true, false})},
        {"req_tft", SendEmpty({true, false, true})},
        {"logs-clean",
         [](Services& services, int32_t kept) {
           return Base::Format("removed logs amount: {0}",
                               services.OstrelLoggerCleaner()->CleanUp(kept));
         }},
        {"helpshift", [](Services& services) { services.HelpshiftService()->ShowFAQ(); }},
        {"staticdata-clearall",
         [](Services& services) { services.StaticDataHelper()->ClearFiles(); }},
        {"staticdata-clear",
         [](Services& services, std::string name) {
           services.StaticDataHelper()->ClearFiles(name);
         }},
    });

// Nothing that slows the game down for developers.
bool SetPerformanceMode(Services& services, Flag value) {
  auto& local = *services.LocalData();
  if (value) {
    SetVerbose(services, !*value);
    local.ShowDevInfo().Set(!*value);
    local.PerformanceMode().Set(*value);
  }
  return !local.LogVerboseModeEnabled().Get() && !local.ShowDevInfo().Get() &&
         local.PerformanceMode().Get();
}

int32_t PretendMemory(Services& services, std::optional<int32_t> megabytes) {
  if (megabytes) {
    DeviceInfo::SetDefaultRamAmount(*megabytes);
    services.PerformanceMonitor()->ResetQualitySettings();
  }
  return DeviceInfo::PhysicalMemoryMB();
}

std::string SetQuality(Services& services, std::optional<DeviceGraphicsQuality> quality) {
  if (!quality) return Base::EnumText(PerformanceMonitor::DefaultGraphicsQuality());
  services.PerformanceMonitor()->SetDefaultGraphicsQuality(*quality);
  return "set quality to: " + Base::EnumText(*quality);
}

const CommandGroup performance(
    "perf.",
    {
        {"update-data", [](Services& services) { services.DataRoot()->ForceUpdateAllData(); }},
        {"mode", SetPerformanceMode},
        {"ram", PretendMemory},
        {"ram.reset",
         [] {
           DeviceInfo::ResetRam();
           return DeviceInfo::PhysicalMemoryMB();
         }},
        {"quality", SetQuality},
    });

bool SetOffline(Services& services, Flag value) {
  auto& kept = services.LocalData()->IsInOfflineMode();
  if (value) {
    kept.Set(*value);
    services.WebClientRequestFactory()->SetOffline(*value);
  }
  return kept.Get();
}

const CommandGroup net("net.", {
                                   {"offline_mode", SetOffline},
                                   {"extensive-network-logging",
                                    [](Flag value) {
                                      if (value)
                                        NetworkCommunicator::ExtensiveNetworkLogging = *value;
                                      return NetworkCommunicator::ExtensiveNetworkLogging.load();
                                    }},
                                   {"delay",
                                    [](std::optional<int32_t> milliseconds) {
                                      if (milliseconds)
                                        NetworkCommunicator::RequestsDelayMilliseconds =
                                            *milliseconds;
                                      return NetworkCommunicator::RequestsDelayMilliseconds.load();
                                    }},
                                   {"server",
                                    [](Services& services, std::optional<Data::ServerType> type) {
                                      if (type)
                                        services.NetworkSettings()->ChangeServer(services, *type);
                                      return services.LocalData()->ServerType().Get();
                                    }},
                               });

const CommandGroup assets("assets.", {
                                         {"delay",
                                          [](int32_t milliseconds) {
                                            NetworkCommunicator::AssetsDelayMilliseconds =
                                                milliseconds;
                                          }},
                                     });

const CommandGroup audio("audio.", {
                                       {"enabled",
                                        [](Services& services, Flag value) {
                                          if (value) services.AudioManager()->SetEnabled(*value);
                                          return services.AudioManager()->Enabled();
                                        }},
                                       {"play-music",
                                        [](Services& services, uint64_t file) {
                                          services.AudioManager()->PlayMusic(file);
                                        }},
                                   });

}  // namespace
}  // namespace Brannick::Development
