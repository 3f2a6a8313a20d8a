#pragma once

#include <string>

#include "base/callback.h"
#include "platform/device/clock.h"

namespace Ostrel::Vantic::Ports {

struct NotificationChannel {
  std::string Id;
  std::string Name;
  std::string Description;
  bool IsImportant = false;
  bool ShowsBadge = false;
};

struct ScheduledNotification {
  std::string ChannelId;
  std::string Title;
  std::string Text;
  Platform::Clock::Moment FireTime;
  std::string SmallIcon;
  std::string LargeIcon;
  int Number = 0;
  bool IsCancelledOnTap = false;
};

// The system's notifications, which it shows at their time whether or not the game runs.
class INotifications {
 public:
  virtual ~INotifications() = default;
  virtual void RegisterChannel(const NotificationChannel& channel) = 0;
  virtual void Schedule(const ScheduledNotification& notification) = 0;
  virtual void CancelAllScheduled() = 0;
  virtual void CancelAllDisplayed() = 0;
  // The title of the one that opened the application last; empty when none did.
  virtual std::string GetLastOpenedTitle() = 0;
};

// The service that brings the server's messages to the device, which it knows by a token.
class IPushMessages {
 public:
  virtual ~IPushMessages() = default;
  // Tells the token as soon as there is one, and each new one; only the last receiver is told.
  virtual void Register(Base::Callback<void(std::string token)> tokenReceived) = 0;
};

}  // namespace Ostrel::Vantic::Ports
