#include "framework/services/device/notification_manager.h"

#include <algorithm>

#include "base/callback.h"
#include "base/json.h"
#include "base/sort.h"
#include "framework/core/kernel/process_state.h"
#include "framework/services/device/device_info.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic {
namespace {

LocalTime In(int64_t seconds) {
  return LocalTime::In(std::chrono::seconds(seconds), Platform::Host::Current().Clock());
}

// The notification that opened the application. It is only requested once per process.
struct StartNotification {
  bool IsKnown = false;
  std::string Id;
};

StartNotification& TheStartNotification() {
  return Kernel::ProcessState::Current().Slot<StartNotification>();
}

}  // namespace

NotificationManager::NotificationManager(
    std::shared_ptr<Core::IOstrelLogger> logger,
    std::unique_ptr<INotificationManager> managerImplementation, INotificationStorage& storage,
    Wrappers::ICoroutineRunner& coroutineRunner, Callbacks callbacks)
    : _managerImplementation(std::move(managerImplementation)),
      _storage(storage),
      _coroutineRunner(coroutineRunner),
      _callbacks(std::move(callbacks)),
      _logger(std::move(logger), "NOTIFICATIONS") {
  if (std::exchange(TheStartNotification().IsKnown, true)) return;
  AppStartNotificationId() = _managerImplementation->GetAppStartedNotificationId();
  if (AppStartNotificationId().empty()) return;
  _logger.Info("app started with notification: " + AppStartNotificationId());
}

std::string& NotificationManager::AppStartNotificationId() {
  return TheStartNotification().Id;
}

void NotificationManager::Schedule(std::string_view type, int64_t delaySeconds) {
  if (_storage.UseLocalNotifications().Get()) {
    RemoveNotificationType(type);
    const NotificationText* const text =
        _gameImplementation ? _gameImplementation->Messages().Find(type) : nullptr;
    if (delaySeconds >= 1 && text) {
      const auto& badgeTypes = _gameImplementation->TypesWithApplicationBadge();
      _storage.ScheduledNotifications().Modify([&](INotificationStorage::Notifications& all) {
        all.push_back({.FireDate = In(delaySeconds + 1),
                       .IncreaseBadge = DeviceInfo::Platform != Devices::Platform::Android &&
                                        std::ranges::count(badgeTypes, type) > 0,
                       .Message = text->Message(),
                       .Title = text->Title(),
                       .Type = std::string(type)});
      });
    }
  }
  ScheduleAllNotifications();
}

void NotificationManager::CancelScheduledNotification(std::string_view type) {
  RemoveNotificationType(type);
  ScheduleAllNotifications();
}

void NotificationManager::Reschedule(std::string_view type) {
  if (_gameImplementation) _gameImplementation->Reschedule(type);
}

bool NotificationManager::HasScheduledNotification(std::string_view type) const {
  const auto notifications = _storage.ScheduledNotifications().Get();
  const auto found = std::ranges::find(notifications, type, &NotificationData::Type);
  return found != notifications.end() && found->FireDate > In(0);
}

void NotificationManager::ForceScheduleDelayedNotifications() {
  if (_coroutineRunner.Stop(_coroutine)) RescheduleAllNotifications();
}

void NotificationManager::RemoveNotificationType(std::string_view type) {
  auto notifications = _storage.ScheduledNotifications().Get();
  const auto isOfType = [&](const NotificationData& each) { return each.Type == type; };
  if (std::erase_if(notifications, isOfType) > 0) {
    _storage.ScheduledNotifications().Set(notifications);
  }
}

void NotificationManager::ScheduleAllNotifications() {
  _coroutineRunner.Stop(_coroutine);
  _coroutine = _coroutineRunner.Schedule(
      Base::Callback<void()>(this, &NotificationManager::RescheduleAllNotifications), 1);
}

// First cancels everything on the platform, even if the list is empty, because notifications that
// were just removed from it may still be scheduled there.
void NotificationManager::RescheduleAllNotifications() {
  _coroutine = {};
  UpdateStoredNotifications();
  _logger.Info("cancel all scheduled notifications");
  _managerImplementation->CancelAll();
  if (!_storage.AskedForNotifications().Get() || !_storage.UseLocalNotifications().Get()) return;
  const std::set<std::string> enabledTypes = _storage.EnabledNotificationTypes().Get();
  for (const NotificationData& notification : _storage.ScheduledNotifications().Get()) {
    if (!enabledTypes.contains(notification.Type)) continue;
    _logger.Info("send notification:\n" + Base::ToJson(notification, {.Indented = true}));
    _managerImplementation->SendNotification(notification);
  }
}

// Removes notifications that are due by now or within 3 seconds. Sets the badge numbers of the
// others in the order in which they will be shown.
void NotificationManager::UpdateStoredNotifications() {
  auto notifications = _storage.ScheduledNotifications().Get();
  if (notifications.empty()) return;
  std::erase_if(notifications, [soon = In(3)](const NotificationData& notification) {
    return notification.FireDate < soon;
  });
  Base::StableSort(notifications, [](const NotificationData& a, const NotificationData& b) {
    return a.FireDate < b.FireDate;
  });
  int32_t badgeNumber = 0;
  for (NotificationData& notification : notifications) {
    notification.BadgeNumber = badgeNumber += notification.IncreaseBadge;
    // Translates the texts again, because the player may have changed the language.
    const NotificationText* const text =
        _gameImplementation ? _gameImplementation->Messages().Find(notification.Type) : nullptr;
    if (!text) continue;
    notification.Title = text->Title();
    notification.Message = text->Message();
  }
  _storage.ScheduledNotifications().Set(notifications);
}

void NotificationManager::AskForToken() {
  _logger.Info("Asking for push notification token");
  _managerImplementation->AskForToken();
  _storage.AskedForNotifications().Set(true);
}

void NotificationManager::StartupTokenRenew() {
  if (_storage.AskedForNotifications().Get()) AskForToken();
}

void NotificationManager::SendToken() {
  if (_tokenSend || !_callbacks.CanSendToken()) return;
  const std::string token = DeviceNotificationToken();
  if (token.empty()) return;
  _tokenSend = true;
  _logger.Info("sending the device token");
  _callbacks.SendPushNotificationToken(token, {});
}

void NotificationManager::DisablePushNotifications(Base::Callback<void()> completed) {
  _callbacks.SendPushNotificationToken("", std::move(completed));
}

void NotificationManager::SetAppBadgeIcon(int32_t badgeNumber) {
  _logger.Info("Setting App icon Badge to: " + std::to_string(badgeNumber));
  _managerImplementation->SetAppBadgeIcon(badgeNumber);
}

void NotificationManager::ScheduleTestNotification(const TestNotification& notification) {
  _managerImplementation->SendNotification({.BadgeNumber = notification.BadgeNumber,
                                            .FireDate = In(notification.DelaySeconds),
                                            .Message = notification.Message,
                                            .Title = notification.Title});
}

}  // namespace Ostrel::Vantic
