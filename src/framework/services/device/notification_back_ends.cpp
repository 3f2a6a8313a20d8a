#include "framework/services/device/notification_back_ends.h"

#include "framework/services/analytics/firebase_service.h"

namespace Ostrel::Vantic {
namespace {

constexpr const char* kChannelId = "qz_channel_default";

}  // namespace

// The token may arrive after this object has been destroyed, so the callbacks don't use the object.
VanticPackageAndroidNotificationManager::VanticPackageAndroidNotificationManager(
    std::shared_ptr<Core::IOstrelLogger> logger, Analytics::FirebaseService& firebaseService,
    std::shared_ptr<Ports::INotifications> notifications,
    std::shared_ptr<Ports::IPushMessages> pushMessages)
    : _notifications(std::move(notifications)) {
  firebaseService.ExecuteWhenInitialized(
      [token = _token, logger = std::move(logger), pushMessages = std::move(pushMessages)] {
        try {
          pushMessages->Register([token, logger](std::string received) {
            *token = std::move(received);
            logger->Info("notification token received");
          });
        } catch (const std::exception& error) {
          // Not logged as an exception, because logging one restarts the game, and the same error
          // could occur again after each restart.
          logger->Error(error.what(),
                        {"VanticPackageAndroidNotificationManager initialization exception"});
        }
      });
  _notifications->RegisterChannel({.Id = kChannelId,
                                   .Name = "Wendlow Default Channel",
                                   .Description = "Generic notifications",
                                   .IsImportant = true,
                                   .ShowsBadge = true});
}

void VanticPackageAndroidNotificationManager::SendNotification(
    const NotificationData& notificationData) {
  _notifications->Schedule({.ChannelId = kChannelId,
                            .Title = notificationData.Title,
                            .Text = notificationData.Message,
                            .FireTime = notificationData.FireDate.Moment,
                            .SmallIcon = "qz_notif_small",
                            .LargeIcon = "qz_notif_large",
                            .Number = 1,
                            .IsCancelledOnTap = true});
}

}  // namespace Ostrel::Vantic
