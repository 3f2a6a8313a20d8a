#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "platform/scene/component.h"

namespace Brannick {

// Opens the help page of the game server, with answers and a form for questions. The page is told
// who the player is, but never receives his login token.
class HelpshiftService final : public Base::Living {
 public:
  explicit HelpshiftService(ServiceLocator& services) : _services(services) {}

  // Called when the first screen opens.
  void Initialize();

  void ShowFAQ();
  void ShowFAQSection(std::string_view sectionId);

  // The number of replies that the player hasn't read.
  int32_t UnreadMessagesCount() const { return _unreadMessagesCount; }
  void SetUnreadMessagesCount(int32_t count) { _unreadMessagesCount = count; }
  // Requests the number of unread replies from the server.
  void Refresh();

 private:
  void Show(const std::string& page);
  // The link contains the player's id, signed with his login token.
  std::string LinkTo(const std::string& page) const;

  ServiceLocator& _services;
  double _lastOpened = -1000;  // in seconds on the device's clock
  int32_t _unreadMessagesCount = 0;
};

using IHelpshiftService = HelpshiftService;

// Receives messages from the support desk until the process ends, and passes them to the service of
// the current run.
class HelpshiftBehaviour final : public Platform::Component {
 public:
  static void didReceiveUnreadMessagesCount(const std::string& count);
  static void helpshiftSessionEnded();

  // When the player returns from the support page, he may have read replies, so this requests the
  // number of unread ones again.
  void OnApplicationFocus(bool hasFocus) override;
};

}  // namespace Brannick
