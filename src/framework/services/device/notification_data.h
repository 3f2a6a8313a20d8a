#pragma once

#include <cstdint>
#include <string>

#include "base/record.h"
#include "framework/services/device/local_time.h"

namespace Ostrel::Core {
class ILocalization;
}

namespace Ostrel::Vantic {

// A notification that is shown at `FireDate`.
struct NotificationData {
  int32_t BadgeNumber = 0;
  LocalTime FireDate;
  bool IncreaseBadge = false;
  std::string Message;
  std::string Title;
  std::string Type;  // for example "idle_rewards"
  RECORD(BadgeNumber, FireDate, IncreaseBadge, Message, Title, Type);
};

// The title and message of a notification, either as plain texts or as tags (ids of texts), which
// are translated at each call.
class NotificationText {
 public:
  static NotificationText FromLexiconTags(Core::ILocalization& localization, std::string titleTag,
                                          std::string messageTag);
  static NotificationText FromText(std::string title, std::string message);

  std::string Title() const { return Read(_title); }
  std::string Message() const { return Read(_message); }

 private:
  NotificationText(Core::ILocalization* localization, std::string title, std::string message)
      : _localization(localization), _title(std::move(title)), _message(std::move(message)) {}
  std::string Read(const std::string& text) const;

  Core::ILocalization* _localization;  // null for plain texts
  std::string _title;
  std::string _message;
};

}  // namespace Ostrel::Vantic
