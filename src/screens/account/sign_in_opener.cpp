#include <utility>

#include "app/contract/screen_place.h"
#include "app/contract/service_locator.h"
#include "platform/fields/class_info.h"
#include "services/social/social_manager.h"
#include "ui/cards/home/home_popups.h"

namespace Brannick::Ui {
namespace {

// Has the device ask whether the player signs in to his account, once in each run. Greetings and
// gifts come first.
class SignInOpener : public HomePopupOpener {
 public:
  SignInOpener() : HomePopupOpener(HomePopupPriority::SignIn) {}

  void OnHomeTabOpened(const State& isOpened) override {
    const auto* const social = Services().SocialManager();
    const auto login =
        social && social->Login() ? social->Login()->GetDefaultSocialLogin() : nullptr;
    if (isOpened.Data() && !_wasAsked && login && !login->IsAuthenticated()) RequestPopupOpening();
  }
  // The device's question blocks all else until it is answered.
  bool OpenPopup() override {
    if (std::exchange(_wasAsked, true)) return false;
    if (Services().SocialManager()->HasDeclinedToConnect()) return false;  // since he came home
    CountPopup();
    Services().SocialManager()->Login()->TryLogin();
    return false;
  }

 private:
  bool _wasAsked = false;
};

// Reminds the player after some victories that his account isn't protected. What they brought, such
// as a new level, is shown first.
class AccountReminderOpener : public HomePopupOpener {
 public:
  AccountReminderOpener() : HomePopupOpener(HomePopupPriority::SignIn) {}

  void OnHomeTabOpened(const State& isOpened) override {
    if (isOpened.Data() && IsDue()) RequestPopupOpening();
  }
  bool OpenPopup() override {
    if (!IsDue()) return false;
    Services().SocialManager()->AskForAccountConnect({});
    return true;
  }

 private:
  static bool IsDue() {
    const auto* const social = Services().SocialManager();
    return social && social->IsReminderDue();
  }
};

const Platform::Registered<SignInOpener, AccountReminderOpener> registered;
const PlacedOn<SignInOpener> placedSignIn("HomePopups");
const PlacedOn<AccountReminderOpener> placedReminder("HomePopups");

}  // namespace
}  // namespace Brannick::Ui
