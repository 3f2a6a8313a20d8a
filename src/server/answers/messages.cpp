// The player's mailbox.
#include <utility>

#include "server/answers/common.h"
#include "server/rewards.h"

namespace Brannick::Server {
namespace {

using Message = Records::PlayerMessageRefT;

// Calls the function with the message whose id is in the request, or with all messages if the id is
// 0.
template <class Function>
void ForMessages(PlayerCall& call, Function&& function) {
  const auto id = call.Request.Get<std::uint64_t>("message_id");
  for (const auto& message : call.Account.Messages) {
    if (!message->IsDeleted && (id == 0 || message->Id == id)) function(*message);
  }
  AddUnreadMessages(call.Account, call.Answer);
}

void GetMessages(PlayerCall& call) {
  ForMessages(call,
              [&](const Message& message) { call.Answer.Add(Translated(message, call.Texts())); });
}

void MarkAsRead(PlayerCall& call) {
  ForMessages(call, [](Message& message) { message.IsRead = true; });
}

// Keeps messages that are unread or still have rewards.
void Delete(PlayerCall& call) {
  ForMessages(call,
              [](Message& message) { message.IsDeleted = message.IsRead && !HasRewards(message); });
}

void Collect(PlayerCall& call) {
  Rewards rewards(call);
  ForMessages(call, [&](Message& message) {
    if (HasRewards(message) || call.Request.Text("mark_as_read") == "True") message.IsRead = true;
    if (std::exchange(message.IsTaken, true)) return;
    rewards.AddItem(message.Item1, message.Amount1);
    rewards.AddItem(message.Item2, message.Amount2);
    rewards.AddItem(message.Item3, message.Amount3);
    rewards.AddItem(message.Item4, message.Amount4);
  });
  if (!rewards.IsEmpty()) rewards.AddToAnswer();
}

}  // namespace

std::span<const PlayerRoute> MessageRoutes() {
  static constexpr PlayerRoute kRoutes[] = {
      {"api/messages/getmessages", GetMessages},
      {"api/messages/markread", MarkAsRead},
      {"api/messages/collect", Collect},
      {"api/messages/delete", Delete},
  };
  return kRoutes;
}

}  // namespace Brannick::Server
