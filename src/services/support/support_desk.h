#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/contract/forward.h"
#include "base/liveness.h"
#include "platform/scene/component.h"

namespace Brannick {

// Leads the player to help: a page of the game server with answers and a form for questions. It is
// told who asks, but never by what he logs in.
class HelpshiftService final : public Base::Living {
 public:
  explicit HelpshiftService(ServiceLocator& services) : _services(services) {}

  // Once there are screens.
  void Initialize();

  void ShowFAQ();
  void ShowFAQSection(std::string_view sectionId);

  // Replies that the player has not read.
  int32_t UnreadMessagesCount() const { return _unreadMessagesCount; }
  void SetUnreadMessagesCount(int32_t count) { _unreadMessagesCount = count; }
  // Asks for their number.
  void Refresh();

 private:
  void Show(const std::string& page);
  // With the player's number, signed with what he logs in by.
  std::string LinkTo(const std::string& page) const;

  ServiceLocator& _services;
  double _lastOpened = -1000;  // on the device's clock
  int32_t _unreadMessagesCount = 0;
};

using IHelpshiftService = HelpshiftService;

// Hears from the support desk, as long as the process lives, and tells the service of the moment.
class HelpshiftBehaviour final : public Platform::Component {
 public:
  static void didReceiveUnreadMessagesCount(const std::string& count);
  static void helpshiftSessionEnded();

  // Who comes back from the page may have read his replies.
  void OnApplicationFocus(bool hasFocus) override;
};

}  // namespace Brannick
