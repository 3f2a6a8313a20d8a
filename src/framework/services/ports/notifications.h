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

// The system's notifications. They are shown at their time, even if the game isn't running.
class INotifications {
 public:
  virtual ~INotifications() = default;
  virtual void RegisterChannel(const NotificationChannel& channel) = 0;
  virtual void Schedule(const ScheduledNotification& notification) = 0;
  virtual void CancelAllScheduled() = 0;
  virtual void CancelAllDisplayed() = 0;
  // Returns the title of the notification that last opened the application, or an empty string.
  virtual std::string GetLastOpenedTitle() = 0;
};

// The service that delivers the server's messages to the device, which is identified by a token.
class IPushMessages {
 public:
  virtual ~IPushMessages() = default;
  // Calls `tokenReceived` when there is a token, and again for each new token. Only the callback
  // that was registered last is called.
  virtual void Register(Base::Callback<void(std::string token)> tokenReceived) = 0;
};

}  // namespace Ostrel::Vantic::Ports
