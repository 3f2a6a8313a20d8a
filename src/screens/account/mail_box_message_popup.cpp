#include "screens/account/mail_box_message_popup.h"

#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "data/root/data_root.h"
#include "model/mail/messages.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/ui/label.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

class MailBoxMessagePopup : public PanelOf<MailBoxMessagePopupConfig> {
 public:
  MailBoxMessagePopup() : PanelOf({.IsFullScreen = false}) {}

  void ClaimMessage() {
    if (!_message) return;
    Services().DataRoot()->MessagesCache().ClaimMessage(
        Services(), _message, {this, &MailBoxMessagePopup::OnAnswered}, true);
    ShowState();
  }

  void Describe(Platform::Fields& fields) override {
    PanelOf::Describe(fields);
    fields(FIELDS(_title, _sender, _time, _messageLabel, _rewards));
    fields(FIELDS(_rewardsSwitch, _buttonSwitch, _isClaimedSwitch));
    fields.Press("ClaimMessage", &MailBoxMessagePopup::ClaimMessage);
  }

 protected:
  void Setup(MailBoxMessagePopupConfig& config) override {
    _message = config.Message;
    if (!_message) return;
    const auto& letter = _message->Data();
    _title->SetText(letter.Title().value_or(""));
    _sender->SetText(letter.Sender().value_or(""));
    _time->SetText(Services().StringFormatter()->TimeTillNow(letter.CreatedAt()));
    _messageLabel->SetText(letter.Contents().value_or(""));
    SetupReward(0, letter.Item1(), letter.Amount1());
    SetupReward(1, letter.Item2(), letter.Amount2());
    ShowState();
  }

 private:
  void SetupReward(size_t index, uint16_t item, uint32_t amount) {
    if (index >= _rewards.size() || !_rewards[index]) return;
    const bool isShown = item != 0 && amount != 0;
    _rewards[index]->Object().SetActive(isShown);
    if (isShown) _rewards[index]->Setup({.ItemTemplateId = item, .Amount = amount});
  }
  void ShowState() {
    _rewardsSwitch->SetState(_message->HaveRewards());
    _buttonSwitch->SetState(_message->CanBeTaken());
    _isClaimedSwitch->SetState(_message->HaveRewards() && _message->IsTaken());
  }
  // If the server refuses the claim, the player can try again.
  void OnAnswered() {
    ShowState();
    if (_message->IsTaken()) Close();
  }

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _sender;
  Platform::Handle<Platform::Label> _time;
  Platform::Handle<Platform::Label> _messageLabel;
  std::vector<Platform::Handle<RewardEntryBehaviour>> _rewards;
  Platform::Handle<MultiSwitch> _rewardsSwitch;
  Platform::Handle<MultiSwitch> _buttonSwitch;
  Platform::Handle<MultiSwitch> _isClaimedSwitch;

  // Set at run time, not by layouts.
  std::shared_ptr<Model::PlayerMessage> _message;
};

const Platform::Registered<MailBoxMessagePopup> registered;

}  // namespace
}  // namespace Brannick::Ui
