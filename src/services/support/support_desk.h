#pragma once

#include <string>
#include <string_view>

#include "app/contract/forward.h"

namespace Brannick {

// Leads the player to help: a page of the game server with answers and a form for questions. It is
// told who asks, but never by what he logs in.
class HelpshiftService final {
 public:
  explicit HelpshiftService(ServiceLocator& services) : _services(services) {}

  void ShowFAQ() { Show("faq"); }
  void ShowFAQSection(std::string_view sectionId);

 private:
  void Show(const std::string& page);

  ServiceLocator& _services;
  double _lastOpened = -1000;  // on the device's clock
};

using IHelpshiftService = HelpshiftService;

}  // namespace Brannick
