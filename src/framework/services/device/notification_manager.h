#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/callback.h"
#include "base/liveness.h"
#include "base/ordered_map.h"
#include "framework/core/threading/coroutine_runner.h"
#include "framework/services/device/notification_back_ends.h"
#include "framework/services/storage/local_data.h"

namespace Ostrel::Vantic {

class INotificationStorage {
 public:
  using Notifications = std::vector<NotificationData>;

  virtual ~INotificationStorage() = default;
  virtual LocalDataSetting<bool>& AskedForNotifications() = 0;
  virtual LocalDataSetting<Notifications>& ScheduledNotifications() = 0;
  virtual LocalDataSetting<bool>& UseLocalNotifications() = 0;
  virtual LocalDataSetting<std::set<std::string>>& EnabledNotificationTypes() = 0;
};

// The game's own notifications: their texts and when they are due.
class INotificationImplementation {
 public:
  using MessagesByType = Base::OrderedMap<std::string, NotificationText>;

  virtual ~INotificationImplementation() = default;
  virtual const MessagesByType& Messages() const = 0;
  virtual const std::vector<std::string>& TypesWithApplicationBadge() const = 0;
  virtual void Reschedule(std::string_view type) = 0;
};

// Manages the notifications that remind the player of the game. One second after the last change,
// it passes the complete list to the platform. It also sends the device's notification token to the
// game server. For the main thread only.
class NotificationManager : public Base::Living {
 public:
  struct Callbacks {
    Base::Callback<void(const std::string& token, Base::Callback<void()> completed)>
        SendPushNotificationToken;
    Base::Callback<bool()> CanSendToken;
  };

  NotificationManager(std::shared_ptr<Core::IOstrelLogger> logger,
                      std::unique_ptr<INotificationManager> managerImplementation,
                      INotificationStorage& storage, Wrappers::ICoroutineRunner& coroutineRunner,
                      Callbacks callbacks);
  void Initialize(INotificationImplementation& gameImplementation) {
    _gameImplementation = &gameImplementation;
  }

  // Replaces the notification of this type. A delay below 1 only cancels it.
  void Schedule(std::string_view type, int64_t delaySeconds);
  void CancelScheduledNotification(std::string_view type);
  // Asks the game to schedule this type again.
  void Reschedule(std::string_view type);
  bool HasScheduledNotification(std::string_view type) const;
  // If changes are still waiting to be passed to the platform, passes the list of notifications at
  // once.
  void ForceScheduleDelayedNotifications();

  // Asks the platform for the device's push token, and remembers that this was done.
  void AskForToken();
  void StartupTokenRenew();
  // Sends the token once per run, as soon as the game server can receive it.
  void SendToken();
  void ResendNotificationToken() { _tokenSend = false; }
  void DisablePushNotifications(Base::Callback<void()> completed);
  std::string DeviceNotificationToken() {
    return _managerImplementation->DeviceNotificationToken();
  }

  void SetAppBadgeIcon(int32_t badgeNumber);
  void RemoveAppBadgeIcon() { SetAppBadgeIcon(0); }
  void CancelAllDeliveredNotifications() {
    _managerImplementation->CancelAllDeliveredNotifications();
  }
  struct TestNotification {
    std::string Title;
    std::string Message;
    int64_t DelaySeconds = 0;
    int32_t BadgeNumber = 0;
  };
  void ScheduleTestNotification(const TestNotification& notification);

  // The title of the notification that opened the application. Callers can clear it.
  static std::string& AppStartNotificationId();

 private:
  void RemoveNotificationType(std::string_view type);
  void ScheduleAllNotifications();
  void RescheduleAllNotifications();
  void UpdateStoredNotifications();

  const std::unique_ptr<INotificationManager> _managerImplementation;
  INotificationStorage& _storage;
  Wrappers::ICoroutineRunner& _coroutineRunner;
  const Callbacks _callbacks;
  Core::OstrelLoggerWrapper _logger;
  INotificationImplementation* _gameImplementation = nullptr;
  bool _tokenSend = false;
  Platform::RoutineHandle _coroutine;
};

using INotificationScheduler = NotificationManager;

}  // namespace Ostrel::Vantic
