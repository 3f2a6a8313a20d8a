#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "app/contract/forward.h"
#include "base/callback.h"
#include "data/root/data_cache.h"
#include "data/root/local_data_types.h"
#include "model/actions/player_actions.h"
#include "model/player/player_records.h"

namespace Brannick::Model {

// How many letters the server says are unread.
class UnreadMessagesCache final : public Data::DataCache {
 public:
  explicit UnreadMessagesCache(Data::DataRoot& dataRoot);

  uint16_t Count() const;

 private:
  void RefreshCache() override {}
};

// The player's mailbox. It is fetched when it is first asked for, and again after new mail and in
// another language. What the player does with his letters holds at once; the server is told.
class MessagesCache final
    : public Data::DictionaryDataCache<Tables::PlayerMessageRef, PlayerMessage> {
 public:
  using Message = std::shared_ptr<PlayerMessage>;
  using Messages = std::vector<Message>;

  explicit MessagesCache(Data::DataRoot& dataRoot);

  // The mailbox, or a letter in it, has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> UpdateEvent;

  void GetMessages(ServiceLocator& services,
                   const Base::Callback<void(const Messages&)>& onFetched);

  // Without a message these act on all of them.
  void MarkMessageAsRead(ServiceLocator& services, const Message& message);
  void ClaimMessage(ServiceLocator& services, const Message& message,
                    Base::Callback<void()> onClaimed, bool markAsRead);
  void ClaimAll(ServiceLocator& services, Base::Callback<void()> onClaimed) {
    ClaimMessage(services, nullptr, std::move(onClaimed), false);
  }
  // Of all messages, only those that can be removed.
  void ClearMessage(ServiceLocator& services, const Message& message,
                    Base::Callback<void()> onCleared);
  void ClearAll(ServiceLocator& services, Base::Callback<void()> onCleared) {
    ClearMessage(services, nullptr, std::move(onCleared));
  }

  // Read, and its rewards taken.
  static bool CanMessageBeRemoved(const PlayerMessage& message);
  // Both are 0 before the mailbox was fetched.
  int32_t GetMessagesToRemoveCount() const;
  int32_t GetMessagesToClaimNumber() const;

 private:
  bool ShouldSkipDataObject(const Tables::PlayerMessageRef& message) const override {
    return message.IsDeleted();
  }
  void OnMessagesUpdated(const Ostrel::Core::EventArgs&);
  void OnLanguageChanged(const Ostrel::Core::EventArgs&);
  Messages Selected(const Message& message) const;
  void ShowResult(ServiceLocator& services, const Sent& sent, Base::Callback<void()> onDone);

  std::optional<Messages> _mailbox;
  std::optional<Data::DeviceLanguage> _language;  // in which the server has worded it
  uint16_t _unreadMessagesCount = 0;
};

}  // namespace Brannick::Model
