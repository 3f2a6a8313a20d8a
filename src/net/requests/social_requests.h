#pragma once

#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "data/tables/player/social_and_shop.h"
#include "net/requests/api_request.h"

// Requests about mail, friends and the player's profile.
namespace Brannick::Net {

struct GetMessagesRequest : ApiGetRequest {
  explicit GetMessagesRequest(const ILogin& login)
      : ApiGetRequest(login, "/api/messages/getmessages/") {}
};

struct MarkMessageAsRead : ApiGetRequest {
  MarkMessageAsRead(const ILogin& login, uint64_t messageId)
      : ApiGetRequest(login, "/api/messages/markread/", {{"message_id", messageId}}) {}
};

// Unlike all other requests, this one sends a boolean as a word.
struct ClaimMessagesRequest : ApiGetRequestFor<Tables::Rewards> {
  ClaimMessagesRequest(const ILogin& login, uint64_t messageId, bool marksAsRead)
      : ApiGetRequestFor(
            login, "/api/messages/collect/",
            {{"message_id", messageId}, {"mark_as_read", marksAsRead ? "True" : "False"}},
            Blocking::Yes) {}
};

struct ClearMessagesRequest : ApiGetRequestFor<Tables::PlayerMessageRef> {
  ClearMessagesRequest(const ILogin& login, uint64_t messageId)
      : ApiGetRequestFor(login, "/api/messages/delete/", {{"message_id", messageId}},
                         Blocking::Yes) {}
};

struct GetFriendsRequest : ApiGetRequest {
  explicit GetFriendsRequest(const ILogin& login) : ApiGetRequest(login, "api/player/friends") {}
};

struct AddFriendRequest : ApiGetRequest {
  AddFriendRequest(const ILogin& login, std::string_view inviteCode)
      : ApiGetRequest(login, "api/player/addfriend", {{"invite_code", inviteCode}}) {}
};

struct CheckPlayerNameRequest : ApiGetRequestFor<Tables::CheckName> {
  CheckPlayerNameRequest(const ILogin& login, std::string_view name)
      : ApiGetRequestFor(login, "unlogged/checkplayername", {{"name", name}}) {}
};

struct ChangeNameRequest : ApiGetRequestFor<Tables::Player> {
  ChangeNameRequest(const ILogin& login, std::string_view name)
      : ApiGetRequestFor(login, "api/player/changename/", {{"name", name}}) {}
};

struct ChangePlayerAvatarRequest : ApiGetRequestFor<Tables::Player> {
  ChangePlayerAvatarRequest(const ILogin& login, uint16_t heroId)
      : ApiGetRequestFor(login, "api/player/changeavatar/", {{"hero_id", heroId}}) {}
};

struct SendPushNotificationTokenRequest : ApiGetRequest {
  SendPushNotificationTokenRequest(const ILogin& login, std::string_view token)
      : ApiGetRequest(login, "/api/player/setpushnotificationtoken/", {{"token", token}}) {}
};

struct RateRequest : ApiPostRequest {
  RateRequest(const ILogin& login, std::string_view email, std::string_view message, uint32_t stars)
      : ApiPostRequest(login, "api/player/addrate/",
                       {{"email", email}, {"message", message}, {"stars", stars}}) {}
};

}  // namespace Brannick::Net
