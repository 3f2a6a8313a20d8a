#include "model/mail/messages.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/server_state.h"
#include "net/requests/social_requests.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<UnreadMessagesCache> registeredCount;
const Data::RegisteredObject<MessagesCache> registeredMessages;

// As the server names them; 0 stands for all.
uint64_t IdOf(const MessagesCache::Message& message) {
  return message ? message->Data().Id() : 0;
}

}  // namespace

UnreadMessagesCache::UnreadMessagesCache(Data::DataRoot& dataRoot)
    : DataCache(dataRoot, Tables::UnreadMessages::TypeName) {}

uint16_t UnreadMessagesCache::Count() const {
  return _dataRoot.UnreadMessages().Count();
}

MessagesCache::MessagesCache(Data::DataRoot& dataRoot)
    : DictionaryDataCache(dataRoot), _unreadMessagesCount(dataRoot.UnreadMessagesCache().Count()) {
  dataRoot.UnreadMessagesCache().DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, &MessagesCache::OnMessagesUpdated});
}

void MessagesCache::OnMessagesUpdated(const Ostrel::Core::EventArgs&) {
  const uint16_t before =
      std::exchange(_unreadMessagesCount, _dataRoot.UnreadMessagesCache().Count());
  if (_unreadMessagesCount <= before) return;
  _mailbox.reset();
  UpdateEvent.Invoke({});
}

void MessagesCache::GetMessages(ServiceLocator& services,
                                const Base::Callback<void(const Messages&)>& onFetched) {
  if (_mailbox) return onFetched(Messages(*_mailbox));
  const auto keep = [this, onFetched](const auto&) {
    Messages messages;
    for (const auto& [id, message] : Data())
      messages.push_back(message);
    _mailbox = messages;
    onFetched(messages);
  };
  SendToServer(services, std::make_shared<Net::GetMessagesRequest>(*services.LoginManager()),
               {this, keep});
}

MessagesCache::Messages MessagesCache::Selected(const Message& message) const {
  return message ? Messages{message} : _mailbox.value_or(Messages());
}

void MessagesCache::MarkMessageAsRead(ServiceLocator& services, const Message& message) {
  for (const Message& read : Selected(message))
    read->SetIsRead(true);
  SendToServer(services,
               std::make_shared<Net::MarkMessageAsRead>(*services.LoginManager(), IdOf(message)));
  UpdateEvent.Invoke({});
}

void MessagesCache::ClaimMessage(ServiceLocator& services, const Message& message,
                                 Base::Callback<void()> onClaimed, bool markAsRead) {
  for (const Message& claimed : Selected(message)) {
    claimed->SetIsTaken(true);
    if (markAsRead || claimed->HaveRewards()) claimed->SetIsRead(true);
  }
  Send(services,
       std::make_shared<Net::ClaimMessagesRequest>(*services.LoginManager(), IdOf(message),
                                                   markAsRead),
       std::move(onClaimed));
}

void MessagesCache::ClearMessage(ServiceLocator& services, const Message& message,
                                 Base::Callback<void()> onCleared) {
  if (_mailbox) {
    std::erase_if(*_mailbox, [&](const Message& other) {
      return message ? IdOf(other) == IdOf(message) : CanMessageBeRemoved(*other);
    });
  }
  Send(services,
       std::make_shared<Net::ClearMessagesRequest>(*services.LoginManager(), IdOf(message)),
       std::move(onCleared));
}

void MessagesCache::Send(ServiceLocator& services, Net::RequestPointer request,
                         Base::Callback<void()> onDone) {
  const auto finish = [&services, onDone = std::move(onDone)](const auto& answer) {
    ShowRewards(services, answer);
    onDone();
  };
  SendToServer(services, std::move(request), {this, finish});
  UpdateEvent.Invoke({});
}

bool MessagesCache::CanMessageBeRemoved(const PlayerMessage& message) {
  return message.IsRead() && !message.CanBeTaken();
}

int32_t MessagesCache::GetMessagesToRemoveCount() const {
  return static_cast<int32_t>(std::ranges::count_if(
      Selected(nullptr), [](const Message& message) { return CanMessageBeRemoved(*message); }));
}

int32_t MessagesCache::GetMessagesToClaimNumber() const {
  return static_cast<int32_t>(std::ranges::count_if(
      Selected(nullptr), [](const Message& message) { return message->CanBeTaken(); }));
}

}  // namespace Brannick::Model
