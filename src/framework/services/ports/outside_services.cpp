/*
 * Fills the process's one set of outside services with defaults: DevicePurchases for the store,
 * and a recording implementation for each of the nine others. Replacing a field affects only code
 * that reads the field afterwards, since a shared_ptr copied earlier keeps the old implementation
 * alive.
 */
#include "framework/services/ports/outside_services.h"

#include "framework/core/kernel/process_state.h"
#include "framework/services/ports/device_purchases.h"
#include "framework/services/ports/recording_services.h"

namespace Ostrel::Vantic::Ports {

OutsideServices& OutsideServices::Current() {
  return Kernel::ProcessState::Current().Slot<OutsideServices>();
}

OutsideServices::OutsideServices()
    : Purchases(std::make_shared<DevicePurchases>()),
      Notifications(std::make_shared<RecordingNotifications>()),
      PushMessages(std::make_shared<RecordingPushMessages>()),
      CrashReports(std::make_shared<RecordingCrashReports>()),
      Attribution(std::make_shared<RecordingAttribution>()),
      SocialNetwork(std::make_shared<RecordingSocialNetwork>()),
      GameAnalytics(std::make_shared<RecordingGameAnalytics>()),
      PlatformAccount(std::make_shared<RecordingPlatformAccount>()),
      ShareSheet(std::make_shared<RecordingShareSheet>()),
      FrameTelemetry(std::make_shared<RecordingFrameTelemetry>()) {}

}  // namespace Ostrel::Vantic::Ports
