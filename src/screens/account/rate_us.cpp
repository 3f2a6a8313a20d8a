#include <cctype>
#include <string>
#include <string_view>

#include "app/contract/panel_behaviour.h"
#include "app/contract/panel_type.h"
#include "app/contract/service_locator.h"
#include "app/contract/store_page.h"
#include "base/enum_names.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/static/game_settings.h"
#include "framework/services/analytics/analytics_container.h"
#include "framework/services/analytics/analytics_event.h"
#include "net/requests/social_requests.h"
#include "platform/device/host.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "platform/ui/text_field.h"
#include "services/social/rate_us_manager.h"
#include "ui/toolkit/popups/alert_manager.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

constexpr int64_t DAYS_TO_SECONDS = 86400;

enum class RateUsScreen : int32_t { RateUs, FeedbackForm, PositiveFeedback };

// Whether the text is a single e-mail address, with one "@" between two parts.
bool IsValidEmail(std::string_view text) {
  const size_t at = text.find('@');
  if (at == 0 || at == std::string_view::npos || text.find('@', at + 1) != std::string_view::npos) {
    return false;
  }
  const std::string_view domain = text.substr(at + 1);
  const bool hasBadSign = text.find_first_of(" \t\n<>,;:\"()[]\\") != std::string_view::npos;
  return !hasBadSign && !domain.empty() && !domain.starts_with('.') && !domain.ends_with('.') &&
         domain.find("..") == std::string_view::npos && text[at - 1] != '.';
}

// Asks the player to rate the game. If he likes it, he is sent to its store page; otherwise he can
// write what is wrong.
class RateUsPopup : public PanelBehaviour {
 public:
  RateUsPopup() : PanelBehaviour(Brannick::PanelType::RateUsPopup, {.IsFullScreen = false}) {}

  void OnRateGreatButtonPressed() { _panelSwitch->SetState(RateUsScreen::PositiveFeedback); }
  void OnRateFourOrLessButtonPressed() { _panelSwitch->SetState(RateUsScreen::FeedbackForm); }
  void OnRateUsButtonPressed() { Rate("", "Great!", 5); }
  // From now on, the player isn't asked to rate the game again, even if the form is still
  // incomplete.
  void OnSendFeedbackButtonPressed() {
    EndQuestions();
    if (!IsValidEmail(_emailInputField->Text())) return _invalidEmailAlert->ShowAlert();
    if (_suggestionsInputField->Text().empty()) return _emptyFeedbackAlert->ShowAlert();
    Rate(_emailInputField->Text(), _suggestionsInputField->Text(), 4);
  }
  void OnRemindMeLaterButtonPressed() {
    RemindAfter(Services().DataRoot()->GameSettings().RateUsPopupOnRemindLaterDaysOffset());
    PanelBehaviour::Close();
  }
  void Close() override {
    RemindAfter(Services().DataRoot()->GameSettings().RateUsPopupOnCancelDaysOffset());
    PanelBehaviour::Close();
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_panelSwitch, _gemsLabel, _emailInputField, _suggestionsInputField,
                  _invalidEmailAlert, _emptyFeedbackAlert));
    fields.Press("OnRateGreatButtonPressed", &RateUsPopup::OnRateGreatButtonPressed);
    fields.Press("OnRateFourOrLessButtonPressed", &RateUsPopup::OnRateFourOrLessButtonPressed);
    fields.Press("OnRateUsButtonPressed", &RateUsPopup::OnRateUsButtonPressed);
    fields.Press("OnSendFeedbackButtonPressed", &RateUsPopup::OnSendFeedbackButtonPressed);
    fields.Press("OnRemindMeLaterButtonPressed", &RateUsPopup::OnRemindMeLaterButtonPressed);
  }

 protected:
  void Setup() override {
    _panelSwitch->SetState(RateUsScreen::RateUs);
    _gemsLabel->SetText(
        std::to_string(Services().DataRoot()->GameSettings().RateUsGemRewardAmount()));
  }

 private:
  // Further taps are ignored until the server has answered.
  void Rate(const std::string& email, const std::string& message, uint32_t stars) {
    if (std::exchange(_isSending, true)) return;
    Send<Net::RateRequest>(email, message, stars)
        .Finally([this, message, stars](const FlatBuffersNetworkResponse& answer) {
          _isSending = false;
          // Only these answers are failures. All others mean success, even those with an alert,
          // which then thanks the player.
          if (answer.IsPlainText() || answer.IsGameStopped()) return;
          EndQuestions();
          if (auto* const analytics = Services().Analytics()) {
            Ostrel::Analytics::AnalyticsEvent event("rate_us_event");
            event.AddParameter("stars_clicked", int64_t{stars});
            event.AddParameter("Feedback", message);
            analytics->SendEvent(event);
          }
          if (stars == 5) Platform::Host::Current().OpenLink(StorePage());
          PanelBehaviour::Close();
        });
  }
  static void EndQuestions() {
    Services().LocalData()->GameWasRated().Set(true);
    Services().RateUsManager()->Disable();
  }
  static void RemindAfter(int64_t days) {
    const auto& services = Services();
    services.LocalData()->NextRateUsPopup().Set(services.ProjectedServerTime()->GetTimeSeconds() +
                                                std::max<int64_t>(days, 1) * DAYS_TO_SECONDS);
  }

  Platform::Handle<MultiSwitch> _panelSwitch;
  Platform::Handle<Platform::Label> _gemsLabel;
  Platform::Handle<Platform::TextField> _emailInputField;
  Platform::Handle<Platform::TextField> _suggestionsInputField;
  Platform::Handle<ShowLocalizedAlertBehaviour> _invalidEmailAlert;
  Platform::Handle<ShowLocalizedAlertBehaviour> _emptyFeedbackAlert;

  // Set at run time, not by layouts.
  bool _isSending = false;
};

const Platform::Registered<RateUsPopup> registered;

}  // namespace
}  // namespace Brannick::Ui
