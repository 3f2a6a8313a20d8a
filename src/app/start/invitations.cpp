/*
 * Sends a friend request to the owner of an invite code, whether the code arrives before or after
 * login. HandleInviteCode stores the code in the login manager and, if the player is logged in,
 * sends the request at once. Otherwise the stored code waits there until SendInstallationId is
 * called after login and reads it back. Both paths skip blank codes and the player's own.
 */
#include "app/start/invitations.h"

#include "app/contract/send.h"
#include "app/contract/service_locator.h"
#include "base/text.h"
#include "data/root/data_root.h"
#include "data/root/player_login_manager.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "net/contract/network_communicator.h"
#include "net/requests/behaviour_requests.h"
#include "net/requests/social_requests.h"
#include "services/log/glog.h"

namespace Brannick::App {

bool Invitations::IsLoggedIn() const {
  const Data::PlayerLoginManager* const login = _services.LoginManager();
  return login && login->IsLoggedIn() && login->HasToken() &&
         _services.DataRoot()->PlayerLogin().Id() != 0;
}

// A player who isn't found in the table counts as somebody else, so a code that arrives before the
// player's data is kept. SendInstallationId checks it again later.
bool Invitations::IsFromSomebodyElse(const std::string& code) const {
  if (Base::Trim(code).empty()) return false;
  const Data::DataRoot& data = *_services.DataRoot();
  const Tables::Player* const player = data.PlayerDict().Find(data.PlayerLogin().Id());
  return !player || player->InviteCode() != code;
}

void Invitations::AddFriend(const std::string& code) const {
  Send<Net::AddFriendRequest>(_services, &_services, code);
}

void Invitations::SendInstallationId(const std::string& id,
                                     Base::Callback<void(bool success)> completed) {
  if (!IsLoggedIn()) return completed(false);
  // The lambda holds its own copy of `completed`, as the response can arrive after this method has
  // returned. The friend request below doesn't wait for that response.
  _services.NetworkCommunicatorBI()->SendRequest(
      std::make_shared<Net::BiSendAppsFlyerIdRequest>(*_services.LoginManager(), id),
      {.ResponseReceived = [completed](const auto&) { completed(true); }});
  const std::string& code = _services.LoginManager()->InviteCode();
  GLog::Info("invite code: " + code);
  if (IsFromSomebodyElse(code)) AddFriend(code);
}

void Invitations::HandleInviteCode(const Texts& values) {
  const std::string* const code = values.Find("af_sub1");
  if (!code || !IsFromSomebodyElse(*code)) return;
  GLog::Info("Invite string: " + *code);
  // Stored before the login check, or a code opened before login would be lost.
  _services.LoginManager()->SetInviteCode(*code);
  if (IsLoggedIn()) AddFriend(*code);
}

}  // namespace Brannick::App
