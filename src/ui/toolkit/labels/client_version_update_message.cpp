/*
 * Keeps one update message in a slot of the current process state and copies it to a label
 * whenever the component is enabled. `SetMessage` therefore needs no instance, but a label that is
 * already enabled doesn't change when a new message is stored.
 */
#include "ui/toolkit/labels/client_version_update_message.h"

#include "framework/core/kernel/process_state.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "ui/toolkit/labels/text_setter.h"

namespace Brannick::Ui {
namespace {

const Platform::Registered<ClientVersionUpdateMessage> registered;

struct UpdateMessage {
  std::string Text;
};

UpdateMessage& Current() {
  return Ostrel::Kernel::ProcessState::Current().Slot<UpdateMessage>();
}

}  // namespace

void ClientVersionUpdateMessage::SetMessage(std::string message) {
  Current().Text = std::move(message);
}

void ClientVersionUpdateMessage::CustomOnEnable() {
  ExtendedBehaviour::CustomOnEnable();
  _messageLabel->SetText(Current().Text);
}

void ClientVersionUpdateMessage::Describe(Platform::Fields& fields) {
  ExtendedBehaviour::Describe(fields);
  fields(FIELDS(_messageLabel));
}

}  // namespace Brannick::Ui
