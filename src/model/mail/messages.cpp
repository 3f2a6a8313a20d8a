#include "model/mail/messages.h"

#include <algorithm>

#include "app/contract/service_locator.h"
#include "data/tables/player/server_state.h"
#include "model/texts/language_manager.h"
#include "net/requests/social_requests.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<UnreadMessagesCache> registeredCount;
const Data::RegisteredObject<MessagesCache> registeredMessages;

// Returns the id for requests. 0 stands for all messages.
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
  // Updates the messages at once, since `_mailbox` is read without refreshing the cache.
  DataUpdatedEvent.SubscribeOnceAsWeak(
      {this, [this](const Ostrel::Core::EventArgs&) { UpdateCacheIfNecessary(); }});
}

void MessagesCache::OnMessagesUpdated(const Ostrel::Core::EventArgs&) {
  const uint16_t before =
      std::exchange(_unreadMessagesCount, _dataRoot.UnreadMessagesCache().Count());
  if (_unreadMessagesCount <= before) return;
  _mailbox.reset();
  UpdateEvent.Invoke({});
}

void MessagesCache::OnLanguageChanged(const Ostrel::Core::EventArgs&) {
  _language.reset();
}

void MessagesCache::GetMessages(ServiceLocator& services,
                                const Base::Callback<void(const Messages&)>& onFetched) {
  LanguageManager& languages = *services.LanguageManager();
  languages.LanguageChangedEvent.SubscribeOnceAsWeak({this, &MessagesCache::OnLanguageChanged});
  const DeviceLanguage language = languages.Language();
  if (_mailbox && _language == language) return onFetched(Messages(*_mailbox));
  Send<Net::GetMessagesRequest>(services, this)
      .Finally([this, onFetched, language](const auto& answer) {
        Messages messages;
        for (const auto& [id, message] : Data())
          messages.push_back(message);
        if (!answer.IsRefusal()) {
          _mailbox = messages;
          _language = language;
        }
        onFetched(messages);
      });
}

MessagesCache::Messages MessagesCache::Selected(const Message& message) const {
  return message ? Messages{message} : _mailbox.value_or(Messages());
}

void MessagesCache::MarkMessageAsRead(ServiceLocator& services, const Message& message) {
  for (const Message& read : Selected(message))
    read->SetIsRead(true);
  Send<Net::MarkMessageAsRead>(services, this, IdOf(message));
  UpdateEvent.Invoke({});
}

void MessagesCache::ClaimMessage(ServiceLocator& services, const Message& message,
                                 Base::Callback<void()> onClaimed, bool markAsRead) {
  const Messages all = Selected(message);
  for (const Message& claimed : all) {
    claimed->SetIsTaken(true);
    if (markAsRead || claimed->HaveRewards()) claimed->SetIsRead(true);
  }
  const Reply reply = Send<Net::ClaimMessagesRequest>(services, this, IdOf(message), markAsRead);
  reply.Else([this, all] {
    for (const Message& refused : all)
      refused->SetIsTaken(refused->Data().IsTaken());
    UpdateEvent.Invoke({});
  });
  ShowResult(services, reply, std::move(onClaimed));
}

void MessagesCache::ClearMessage(ServiceLocator& services, const Message& message,
                                 Base::Callback<void()> onCleared) {
  if (_mailbox) {
    std::erase_if(*_mailbox, [&](const Message& other) {
      return message ? IdOf(other) == IdOf(message) : CanMessageBeRemoved(*other);
    });
  }
  const Reply reply = Send<Net::ClearMessagesRequest>(services, this, IdOf(message));
  reply.Else([this] {  // if the request fails, the mailbox is fetched again
    _mailbox.reset();
    UpdateEvent.Invoke({});
  });
  ShowResult(services, reply, std::move(onCleared));
}

void MessagesCache::ShowResult(ServiceLocator& services, const Sent& sent,
                               Base::Callback<void()> onDone) {
  sent.For(this)
      .Then([&services](const auto& answer) { ShowRewards(services, answer); })
      .Finally(std::move(onDone));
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
