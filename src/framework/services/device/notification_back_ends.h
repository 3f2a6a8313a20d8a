#pragma once

#include <memory>
#include <string>

#include "framework/core/log/logger.h"
#include "framework/services/device/notification_data.h"
#include "framework/services/ports/notifications.h"

namespace Ostrel::Analytics {
class FirebaseService;
}

namespace Ostrel::Vantic {

// The interface to a platform's notifications.
class INotificationManager {
 public:
  virtual ~INotificationManager() = default;
  virtual void AskForToken() = 0;
  // The token with which the server can send messages to the device. Empty until it is known.
  virtual std::string DeviceNotificationToken() = 0;
  virtual void SetAppBadgeIcon(int32_t badgeNumber) = 0;
  virtual void SendNotification(const NotificationData& notificationData) = 0;
  // Cancels all scheduled notifications. Those that are already shown stay.
  virtual void CancelAll() = 0;
  virtual void CancelAllDeliveredNotifications() = 0;
  // The title of the notification that opened the application, or an empty string.
  virtual std::string GetAppStartedNotificationId() = 0;
};

class VanticPackageAndroidNotificationManager final : public INotificationManager {
 public:
  VanticPackageAndroidNotificationManager(std::shared_ptr<Core::IOstrelLogger> logger,
                                          Analytics::FirebaseService& firebaseService,
                                          std::shared_ptr<Ports::INotifications> notifications,
                                          std::shared_ptr<Ports::IPushMessages> pushMessages);

  // These two functions aren't needed on this platform: the constructor requests the token, and the
  // system shows the badges.
  void AskForToken() override {}
  void SetAppBadgeIcon(int32_t /*badgeNumber*/) override {}

  std::string DeviceNotificationToken() override { return *_token; }
  void SendNotification(const NotificationData& notificationData) override;
  void CancelAll() override { _notifications->CancelAllScheduled(); }
  void CancelAllDeliveredNotifications() override { _notifications->CancelAllDisplayed(); }
  std::string GetAppStartedNotificationId() override {
    return _notifications->GetLastOpenedTitle();
  }

 private:
  const std::shared_ptr<Ports::INotifications> _notifications;
  const std::shared_ptr<std::string> _token = std::make_shared<std::string>();
};

// For runs in the scene editor. Shows no notifications.
class MockedNotificationManger final : public INotificationManager {
 public:
  void AskForToken() override {}
  std::string DeviceNotificationToken() override { return "EDITOR"; }
  void SetAppBadgeIcon(int32_t /*badgeNumber*/) override {}
  void SendNotification(const NotificationData& /*notificationData*/) override {}
  void CancelAll() override {}
  void CancelAllDeliveredNotifications() override {}
  std::string GetAppStartedNotificationId() override { return ""; }
};

}  // namespace Ostrel::Vantic
