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

// The notifications of a platform.
class INotificationManager {
 public:
  virtual ~INotificationManager() = default;
  virtual void AskForToken() = 0;
  // By which the server reaches the device; empty as long as it isn't known.
  virtual std::string DeviceNotificationToken() = 0;
  virtual void SetAppBadgeIcon(int32_t badgeNumber) = 0;
  virtual void SendNotification(const NotificationData& notificationData) = 0;
  // Everything that is scheduled, or everything that is shown.
  virtual void CancelAll() = 0;
  virtual void CancelAllDeliveredNotifications() = 0;
  // The title of the notification that opened the application; empty when none did.
  virtual std::string GetAppStartedNotificationId() = 0;
};

class VanticPackageAndroidNotificationManager final : public INotificationManager {
 public:
  VanticPackageAndroidNotificationManager(std::shared_ptr<Core::IOstrelLogger> logger,
                                          Analytics::FirebaseService& firebaseService,
                                          std::shared_ptr<Ports::INotifications> notifications,
                                          std::shared_ptr<Ports::IPushMessages> pushMessages);

  // Neither is done by the application on this platform.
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

// Shows nothing, in the editor.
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
