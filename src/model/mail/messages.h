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

// The number of unread messages, according to the server.
class UnreadMessagesCache final : public Data::DataCache {
 public:
  explicit UnreadMessagesCache(Data::DataRoot& dataRoot);

  uint16_t Count() const;

 private:
  void RefreshCache() override {}
};

// The player's mailbox. It is fetched on first use, and again after new mail or in another
// language. What the player does with his messages takes effect at once, and the server is
// notified.
class MessagesCache final
    : public Data::DictionaryDataCache<Tables::PlayerMessageRef, PlayerMessage> {
 public:
  using Message = std::shared_ptr<PlayerMessage>;
  using Messages = std::vector<Message>;

  explicit MessagesCache(Data::DataRoot& dataRoot);

  // Raised when the mailbox or a message in it has changed.
  Ostrel::Core::BevitorWeakEvent<Ostrel::Core::EventArgs> UpdateEvent;

  void GetMessages(ServiceLocator& services,
                   const Base::Callback<void(const Messages&)>& onFetched);

  // If the message is null, this function and the next two act on all messages.
  void MarkMessageAsRead(ServiceLocator& services, const Message& message);
  void ClaimMessage(ServiceLocator& services, const Message& message,
                    Base::Callback<void()> onClaimed, bool markAsRead);
  void ClaimAll(ServiceLocator& services, Base::Callback<void()> onClaimed) {
    ClaimMessage(services, nullptr, std::move(onClaimed), false);
  }
  // Removes a message or, if it is null, all messages that can be removed.
  void ClearMessage(ServiceLocator& services, const Message& message,
                    Base::Callback<void()> onCleared);
  void ClearAll(ServiceLocator& services, Base::Callback<void()> onCleared) {
    ClearMessage(services, nullptr, std::move(onCleared));
  }

  // Whether the message has been read and its rewards have been claimed.
  static bool CanMessageBeRemoved(const PlayerMessage& message);
  // This function and the next return 0 if the mailbox hasn't been fetched.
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
  std::optional<Data::DeviceLanguage> _language;  // the language of `_mailbox`
  uint16_t _unreadMessagesCount = 0;
};

}  // namespace Brannick::Model
