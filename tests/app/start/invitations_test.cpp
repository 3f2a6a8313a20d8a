/*
 * Tests how an invite code becomes a friend request and how the installation id is sent, both of
 * which depend on the login. Start runs the login against prepared answers, and the tests then
 * compare the requests that reach Server. The installation id goes through a second communicator,
 * BehaviourServer, so it doesn't appear among those requests.
 */
#include "app/start/invitations.h"

#include <gmock/gmock.h>

#include "data/root/static_data_helper.h"
#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "tests/support/model/model_services.h"

namespace Brannick::App {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Answers every request immediately.
struct BehaviourServer final : Net::INetworkCommunicator<Net::EmptyResponse> {
  // Calls back before it returns, with null as the response. SendInstallationId below relies on
  // this.
  void SendRequest(Net::RequestPointer, Callbacks callbacks) override {
    callbacks.ResponseReceived(nullptr);
  }
  bool IsWaitingForResponse() const override { return false; }
};

struct InvitationsTest : testing::Test, ModelServices {
  InvitationsTest() {
    Services.SetStaticDataHelper(&StaticData);
    Services.SetNetworkCommunicatorBI(&Behaviour);
    Server.On("unlogged/createplayer",
              {AnsweringCommunicator::Written<Tables::PlayerLogin>("{Id: 1, Token: \"secret\"}"),
               AnsweringCommunicator::Written<Tables::Player>("{Id: 1, InviteCode: \"mine\"}")});
    for (const char* const path :
         {"api/player/init", "unlogged/getstaticdatacrcs", "api/player/addfriend"})
      Server.On(path);
  }
  // Discards the requests of the login itself, so that tests see just those that follow.
  void Start() {
    Services.LoginManager()->StartLoginProcedure({});
    Server.AnswerAll();
    Server.TakeRequests();
  }
  // Returns what the callback reported, or false if it hasn't run by the time the call returns.
  // The callback writes to a local variable, so it must not come later.
  bool SendInstallationId() {
    bool isSent = false;
    Invitations.SendInstallationId("id", [&](bool success) { isSent = success; });
    return isSent;
  }

  BehaviourServer Behaviour;
  Data::StaticDataHelper StaticData{Services, Logger};
  // Constructed before the fixture's constructor body registers StaticData and Behaviour in
  // Services.
  App::Invitations Invitations{Services};
};

TEST_F(InvitationsTest, AddTheInvitingPlayerAsAFriend) {
  Start();
  // The player's own code, a blank one and an empty one are ignored, and so is a code under a key
  // other than af_sub1.
  for (const char* const code : {"mine", " ", ""})
    Invitations.HandleInviteCode({{"af_sub1", code}});
  Invitations.HandleInviteCode({{"campaign", "yours"}});
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  Invitations.HandleInviteCode({{"af_sub1", "yours"}});
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/player/addfriend invite_code=yours"));
}

TEST_F(InvitationsTest, WaitForTheLogin) {
  // The code arrives before the login and is kept. Start takes the login's requests, so the friend
  // request expected at the end is one sent after that, when the installation id is sent.
  Invitations.HandleInviteCode({{"af_sub1", "yours"}});
  EXPECT_FALSE(SendInstallationId());
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  Start();
  EXPECT_TRUE(SendInstallationId());
  EXPECT_THAT(Server.TakeRequests(), ElementsAre("api/player/addfriend invite_code=yours"));
}

}  // namespace
}  // namespace Brannick::App
