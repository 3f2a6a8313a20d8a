// Commands for the application, its stored settings, performance, network and sound.
#include "app/contract/audio.h"
#include "app/contract/game_master.h"
#include "app/contract/panels_manager.h"
#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "app/screens/maintenance.h"
#include "app/start/application_controller.h"
#include "base/format.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/network_settings.h"
#include "data/root/projected_server_time.h"
#include "data/root/static_data_helper.h"
#include "development/console_commands.h"
#include "framework/core/log/log_interfaces.h"
#include "framework/core/log/ostrel_logger.h"
#include "framework/services/assets/resource_cleaner.h"
#include "framework/services/device/device_info.h"
#include "framework/services/performance/performance_monitor.h"
#include "net/requests/start_requests.h"
#include "net/transport/network_communicator.h"
#include "net/transport/web_client_request.h"
#include "platform/device/application.h"
#include "platform/device/host.h"
#include "platform/scene/game_object.h"
#include "services/audio/fmod_audio_manager.h"
#include "services/log/glog.h"
#include "services/support/support_desk.h"

namespace Brannick::Development {
namespace {

using Data::LocalDataManager;
using Net::NetworkCommunicator;
using Net::NetworkCommunicatorDebugger;
using Ostrel::Vantic::DeviceInfo;
using Ostrel::Vantic::Performance::DeviceGraphicsQuality;
using Ostrel::Vantic::Performance::PerformanceMonitor;
using Services = ServiceLocator;
using Flag = std::optional<bool>;

void Reload(Services& services, std::string_view message = "") {
  IGameMaster::Reload(services.ApplicationController(), message, true);
}

// Reads or sets a setting that is stored on the device.
auto Switch(LocalDataManager::Setting<bool>& (LocalDataManager::*setting)()) {
  return [setting](Services& services, Flag value) {
    auto& kept = (services.LocalData()->*setting)();
    if (value) kept.Set(*value);
    return kept.Get();
  };
}

const CommandGroup ApplicationControlCommands(
    "app.",
    {
        {"reload", [](Services& services) { Reload(services); }},
        {"shutdown",
         [] {
           Platform::Application::Current().Quit();
           return "Application shutdown.";
         }},
        {"reloading-enabled",
         [](Services& services, Flag value) {
           auto& controller =
               static_cast<App::ApplicationController&>(*services.ApplicationController());
           if (value) {
             controller.SetReloadingEnabled(*value);
             GLog::Info(
                 "Please note, that disabling reloading only works on builds with development "
                 "tools active");
           }
           return controller.IsReloadingEnabled();
         }},
    });

const CommandGroup LocalDataCommands(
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

// Returns a command that sends one request for each value in `blocking`. The value says whether the
// request blocks the player's input.
auto SendEmpty(std::initializer_list<bool> blocking) {
  return [blocking = std::vector<bool>(blocking)](Services& services) {
    for (const bool isBlocking : blocking)
      Send<Net::EmptyRequest>(services, &services, isBlocking);
  };
}

const CommandGroup DebugCommands(
    "debug.",
    {
        {"show-info-on-labels",
         [](Services& services, Flag value) -> std::string {
           auto& kept = services.LocalData()->IsDebugInfoOnLabelsEnabled();
           if (!value) return kept.Get() ? "true" : "false";
           kept.Set(*value);
           return "Reload game to see changes";
         }},
        {"log-verbose-mode", SetVerbose},
        {"show-dev-info", Switch(&LocalDataManager::ShowDevInfo)},
        {"localization-test", Switch(&LocalDataManager::LocalizationTestMode)},
        {"debug-init-assets", Switch(&LocalDataManager::DebugInitialAssetsPreloader)},
        {"clear-cache",
         [](Services& services) {
           services.ResourceCleaner()->Clean({.Force = true, .ForceUnload = true});
         }},
        {"maintenance-in",
         [](Services& services, int32_t seconds) {
           auto* const panels = dynamic_cast<Platform::Component*>(services.PanelsManager());
           auto* const notice =
               panels ? panels->Object().GetInChildren<App::MaintenancaUpcoming>(true) : nullptr;
           if (notice) {
             notice->SetMaintenanceTimestamp(services.ProjectedServerTime()->GetTimeSeconds() +
                                             seconds);
           }
         }},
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

// The performance mode turns off developer features that slow the game down.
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
    if (PerformanceMonitor::IsQualityBasedOnRam()) {
      services.PerformanceMonitor()->ResetQualitySettings();
    }
  }
  return DeviceInfo::PhysicalMemoryMB();
}

std::string ListQualities() {
  std::string text;
  for (const DeviceGraphicsQuality quality :
       Ostrel::Vantic::Performance::DeviceMemoryProfile::PossibleQualities)
    text += Base::EnumText(quality) + "\n";
  return text;
}

std::string SetQuality(Services& services, std::optional<DeviceGraphicsQuality> quality) {
  if (!quality) return Base::EnumText(PerformanceMonitor::DefaultGraphicsQuality());
  services.PerformanceMonitor()->SetDefaultGraphicsQuality(*quality);
  return "set quality to: " + Base::EnumText(*quality);
}

const CommandGroup PerformanceCommands(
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
        {"quality.reset",
         [](Services& services) {
           services.PerformanceMonitor()->ForgetSetQuality();
           return Base::Format("reset quality to: {0}",
                               PerformanceMonitor::DefaultGraphicsQuality());
         }},
        {"quality.ram_based", [] { return PerformanceMonitor::IsQualityBasedOnRam(); }},
        {"quality.get-all", ListQualities},
    });

bool SetOffline(Services& services, Flag value) {
  auto& kept = services.LocalData()->IsInOfflineMode();
  if (value) {
    kept.Set(*value);
    services.WebClientRequestFactory()->SetOffline(*value);
  }
  return kept.Get();
}

// The newest requests come first, since long output is cut off at its end.
std::string ListRequests() {
  const auto requests = NetworkCommunicatorDebugger::Current()->GetRequests();
  std::string text;
  for (auto request = requests.rbegin(); request != requests.rend(); ++request) {
    text +=
        Base::Format("{0}: {1}, {2} ms, retries: {3}\n", request->Endpoint, request->CurrentState,
                     request->ResponseTimeInMilliseconds, request->RetryNumber);
    for (const auto* const errors : {&request->Errors, &request->ErrorsResponses})
      for (const std::string& error : *errors)
        text += "  " + error + "\n";
  }
  return text;
}

const CommandGroup NetworkingCommands(
    "net.", {
                {"offline_mode", SetOffline},
                {"extensive-network-logging",
                 [](Flag value) {
                   auto& isOn = NetworkCommunicatorDebugger::ExtensiveNetworkLogging;
                   if (value) isOn = *value;
                   return isOn.load();
                 }},
                {"requests", ListRequests},
                {"delay",
                 [](std::optional<int32_t> milliseconds) {
                   if (milliseconds) NetworkCommunicator::RequestsDelayMilliseconds = *milliseconds;
                   return NetworkCommunicator::RequestsDelayMilliseconds.load();
                 }},
                {"server",
                 [](Services& services, std::optional<Data::ServerType> type) {
                   if (type) services.NetworkSettings()->ChangeServer(services, *type);
                   return services.LocalData()->ServerType().Get();
                 }},
            });

const CommandGroup AudioCommands("audio.", {
                                               {"enabled",
                                                [](Services& services, Flag value) {
                                                  if (value)
                                                    services.AudioManager()->SetEnabled(*value);
                                                  return services.AudioManager()->Enabled();
                                                }},
                                               {"play-music",
                                                [](Services& services, uint64_t file) {
                                                  services.AudioManager()->PlayMusic(file);
                                                }},
                                               {"fmod-overlay",
                                                [](Flag value) {
                                                  if (value)
                                                    FMODAudioManager::SetDebugOverlay(*value);
                                                  return FMODAudioManager::IsDebugOverlayVisible();
                                                }},
                                           });

}  // namespace
}  // namespace Brannick::Development
