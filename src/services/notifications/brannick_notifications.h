/*
 * Owns the notification objects and gives the framework their message texts, the types that show a
 * badge and a way to reschedule one by its type name. The getters return references to its own
 * containers, so what a caller sees changes with them.
 */
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "services/notifications/gameplay_notifications.h"

namespace Brannick::Notifications {

// All notifications of the game, with their texts and times. Those from the server's table are
// added and removed together with their rows.
class BrannickNotifications final : public Ostrel::Vantic::INotificationImplementation,
                                    public Base::Living {
 public:
  static constexpr int64_t CYCLING_NOTIFICATIONS_REFRESH_SECONDS_DELAY = 60;

  BrannickNotifications(ServiceLocator& services, Ostrel::Vantic::NotificationManager& scheduler);

  const std::vector<std::unique_ptr<Notification>>& Notifications() const { return _notifications; }
  const MessagesByType& Messages() const override { return _messages; }
  const std::vector<std::string>& TypesWithApplicationBadge() const override {
    return _typesWithApplicationBadge;
  }
  void Reschedule(std::string_view type) override;

 private:
  void EnableTypes();
  void DataUpdated(const Data::DataUpdatedEventArgs& update);
  void SetupCyclicNotifications();
  void CancelUnknownNotifications();
  void AddNotification(std::unique_ptr<Notification> notification);
  template <class Class>
  void RemoveAllNotifications();
  int64_t GetTimestamp() const;

  // Held by reference, like the scheduler below, so both must outlive this object.
  ServiceLocator& _services;
  Ostrel::Vantic::NotificationManager& _scheduler;
  // Held by pointer, so a notification keeps its address when the vector grows. They subscribe to
  // events with their own `this` and can't be copied.
  std::vector<std::unique_ptr<Notification>> _notifications;
  MessagesByType _messages;
  std::vector<std::string> _typesWithApplicationBadge;
  int64_t _cyclicNotificationsRefreshTimestamp = 0;
};

}  // namespace Brannick::Notifications
