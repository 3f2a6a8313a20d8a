#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/contract/panel_behaviour.h"
#include "app/contract/service_locator.h"
#include "base/enum_names.h"
#include "data/root/data_root.h"
#include "model/mail/messages.h"
#include "model/texts/localization.h"
#include "model/texts/string_formatter.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "platform/scene/game_object.h"
#include "platform/ui/label.h"
#include "screens/account/mail_box_message_popup.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/toolkit/lists/rows.h"
#include "ui/toolkit/popups/confirmation_popup.h"
#include "ui/toolkit/switches/multi_switch.h"

namespace Brannick::Ui {
namespace {

using Message = std::shared_ptr<Model::PlayerMessage>;

enum class MessageButton : int32_t { None, Claim, Delete };

enum class MailBoxContent : int32_t { Nothing, Letters, Loading };

// A letter in the list.
class MessageSlotBehaviour : public SceneObject {
 public:
  void Setup(const Message& message) {
    const auto& letter = message->Data();
    _message = message;
    _title->SetText(letter.Title().value_or(""));
    _sender->SetText(letter.Sender().value_or(""));
    _time->SetText(Services().StringFormatter()->TimeTillNow(letter.CreatedAt()));
    SetupReward(0, letter.Item1(), letter.Amount1());
    SetupReward(1, letter.Item2(), letter.Amount2());
    _isReadSwitch->SetState(message->IsRead());
    _isTakenSwitch->SetState(message->IsTaken());
    SetupButton();
  }
  void OpenMessage() {
    Open(MailBoxMessagePopupConfig{.Message = _message});
    if (!_message->IsRead()) Mailbox().MarkMessageAsRead(Services(), _message);
  }
  void ClaimMessage() { Mailbox().ClaimMessage(Services(), _message, {}, false); }
  void DeleteMessage() { Mailbox().ClearMessage(Services(), _message, {}); }
  void Describe(Platform::Fields& fields) override {
    SceneObject::Describe(fields);
    fields(FIELDS(_title, _sender, _time, _rewards, _isReadSwitch, _isTakenSwitch, _buttonSwitch));
    fields.Press("OpenMessage", &MessageSlotBehaviour::OpenMessage);
    fields.Press("ClaimMessage", &MessageSlotBehaviour::ClaimMessage);
    fields.Press("DeleteMessage", &MessageSlotBehaviour::DeleteMessage);
  }

 private:
  static Model::MessagesCache& Mailbox() { return Services().DataRoot()->MessagesCache(); }
  void SetupReward(size_t index, uint16_t item, uint32_t amount) const {
    const bool isShown = item != 0 && amount != 0;
    _rewards[index]->Object().SetActive(isShown);
    if (isShown) _rewards[index]->Setup({.ItemTemplateId = item, .Amount = amount});
  }
  void SetupButton() const {
    const bool hasToBeRead = !_message->IsRead() && !_message->HaveRewards();
    _buttonSwitch->SetState(_message->CanBeTaken() ? MessageButton::Claim
                            : hasToBeRead          ? MessageButton::None
                                                   : MessageButton::Delete);
  }

  Platform::Handle<Platform::Label> _title;
  Platform::Handle<Platform::Label> _sender;
  Platform::Handle<Platform::Label> _time;
  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
  Platform::Handle<MultiSwitch> _isReadSwitch;
  Platform::Handle<MultiSwitch> _isTakenSwitch;
  Platform::Handle<MultiSwitch> _buttonSwitch;

  // Set at run time, not by layouts.
  Message _message;
};
using MailBoxGridCollection = ListOf<MessageSlotBehaviour>;

// The player's letters, the newest first.
class MailBoxPanel : public PanelBehaviour {
 public:
  MailBoxPanel() : PanelBehaviour(Brannick::PanelType::MailBox) {}

  void ClaimAll() {
    if (Mailbox().GetMessagesToClaimNumber() == 0) return Toast("T_NO_MESSAGES_TO_CLAIM");
    Mailbox().ClaimAll(Services(), {this, &MailBoxPanel::SetupMessages});
  }
  void ClearAll() {
    if (Mailbox().GetMessagesToRemoveCount() == 0) return Toast("T_NO_MESSAGES_TO_CLEAR");
    Open(ConfirmationPopup::Config{
        .Text = Services().Localization()->Translate("T_MAILBOX_CLEAR_ALL_CONFIRMATION_TEXT"),
        .ResultCallback = ConfirmationPopup::IfRight(
            {this,
             [this] {
               Mailbox().ClearAll(Services(), {this, &MailBoxPanel::SetupMessages});
             }}),
        .LeftButtonColor = ConfirmationPopup::ButtonColor::Red,
        .RightButtonColor = ConfirmationPopup::ButtonColor::Blue});
  }

  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_grid, _isAnythingToClaimSwitch, _isAnythingAbleToRemoveSwitch, _contentSwitch));
    fields.Press("ClaimAll", &MailBoxPanel::ClaimAll);
    fields.Press("ClearAll", &MailBoxPanel::ClearAll);
  }

 protected:
  void CustomAwake() override {
    PanelBehaviour::CustomAwake();
    Mailbox().UpdateEvent.SubscribeOnceAsWeak(
        {this, [this](const Ostrel::Core::EventArgs&) { SetupMessages(); }}, true);
  }
  void Setup() override {
    if (!_isFilled) ShowLoading();
    SetupMessages();
  }

 private:
  static Model::MessagesCache& Mailbox() { return Services().DataRoot()->MessagesCache(); }
  void SetupMessages() { Mailbox().GetMessages(Services(), {this, &MailBoxPanel::Show}); }
  void ShowLoading() const {
    _contentSwitch->SetState(MailBoxContent::Loading);
    _isAnythingToClaimSwitch->SetState(false);
    _isAnythingAbleToRemoveSwitch->SetState(false);
  }
  void Show(const std::vector<Message>& messages) {
    auto sorted = messages;
    std::ranges::stable_sort(sorted, std::greater(),
                             [](const Message& message) { return message->Data().CreatedAt(); });
    _grid->Show(sorted,
                [](MessageSlotBehaviour& row, const Message& message) { row.Setup(message); });
    _contentSwitch->SetState(messages.empty() ? MailBoxContent::Nothing : MailBoxContent::Letters);
    _isAnythingToClaimSwitch->SetState(Mailbox().GetMessagesToClaimNumber() > 0);
    _isAnythingAbleToRemoveSwitch->SetState(Mailbox().GetMessagesToRemoveCount() > 0);
    _isFilled = true;
  }

  Platform::Handle<MailBoxGridCollection> _grid;
  Platform::Handle<MultiSwitch> _contentSwitch;
  Platform::Handle<MultiSwitch> _isAnythingToClaimSwitch;
  Platform::Handle<MultiSwitch> _isAnythingAbleToRemoveSwitch;

  // Set at run time, not by layouts.
  bool _isFilled = false;
};

const Platform::Registered<MessageSlotBehaviour, MailBoxPanel> registered;
const Platform::Registered<MailBoxGridCollection> list("MailBoxGridCollection");

}  // namespace
}  // namespace Brannick::Ui
