/*
 * Runs logins against a simulated server and checks which requests are sent, what stays on the
 * device and which text a forced reload shows. The fixture registers answers for a login that
 * succeeds; a test replaces them with On() or Refuse() before its next Start(). The device keeps
 * its state between two calls of Start() in a test, so the second login continues with the stored
 * token. The last test needs no server and works directly on the platform's settings.
 */
#include "data/root/player_login_manager.h"

#include <gmock/gmock.h>

#include "data/root/data_updater.h"
#include "data/root/local_data_manager.h"
#include "data/root/snapshot.h"
#include "data/root/static_data_helper.h"
#include "data/tables/catalogue.h"
#include "data/tables/player/server_state.h"
#include "platform/device/host.h"
#include "tests/support/data_root/data_services.h"

namespace Brannick::Data {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct PlayerLogin : testing::Test {
  PlayerLogin() {
    Services.Services.SetStaticDataHelper(&StaticData);
    Services.Server.On("unlogged/getstaticdatacrcs");
    Services.Server.On("unlogged/createplayer", {Login("secret")});
    Services.Server.On("api/player/init", {Login("secret")});
  }
  static AnsweringCommunicator::Table Login(const std::string& token) {
    return AnsweringCommunicator::Written<Tables::PlayerLogin>("{Id: 5, Token: \"" + token + "\"}");
  }
  // Returns whether the player was logged in.
  bool Start() {
    bool isFinished = false;
    // This only begins the login. The whole chain of requests runs inside AnswerAll(), so
    // isFinished is final when that returns.
    Services.Services.LoginManager()->StartLoginProcedure([&] { isFinished = true; });
    Services.Server.AnswerAll();
    return isFinished;
  }

  // Has static data, so the login doesn't download any.
  struct Device : DataServices {
    Device() { Services.FileStorage()->SaveFile("static_data/Table", "text"); }
  };
  // StaticData is constructed from Services, so Services must be declared first.
  Device Services;
  StaticDataHelper StaticData{Services.Services, Services.Logger};
};

TEST_F(PlayerLogin, CreatesAPlayerOnce) {
  EXPECT_TRUE(Start());
  EXPECT_THAT(Services.Server.TakeRequests(),
              ElementsAre("unlogged/createplayer name=&tutorial=1", "api/player/init",
                          "unlogged/getstaticdatacrcs"));
  EXPECT_EQ(Services.Services.LocalData()->Token().Get(), "secret");
  // The token of the first start is stored, so this one skips unlogged/createplayer.
  // TakeRequests() has emptied the list, which makes index 0 the first request of this start.
  EXPECT_TRUE(Start());
  EXPECT_EQ(Services.Server.TakeRequests()[0], "api/player/init");
  for (const std::string& line : Services.Logger->TakeLines())
    EXPECT_EQ(line.find("secret"), line.npos) << line;
}

TEST_F(PlayerLogin, AnAnswerWithoutTokenDoesntLoseTheAccount) {
  Start();
  // The token is already stored from the first start, and an answer that carries none must not
  // replace it.
  Services.Server.On("api/player/init", {Login("")});
  EXPECT_TRUE(Start());
  EXPECT_EQ(Services.Services.LoginManager()->Token(), "secret");
}

TEST_F(PlayerLogin, DoesNotFinishAfterARefusalOrAnAlertThatStopsTheGame) {
  // A maintenance alert stops the login without a reload, whereas a refused request forces one
  // with a general text. In neither case is the callback called.
  Services.Server.On(
      "api/player/init",
      {AnsweringCommunicator::Written<Tables::Alert>("{Type: Maintenance, Msg: \"60\"}")});
  EXPECT_FALSE(Start());
  EXPECT_THAT(Services.Application.Reloads, IsEmpty());

  Services.Server.Refuse("api/player/init");
  EXPECT_FALSE(Start());
  EXPECT_THAT(
      Services.Application.Reloads,
      ElementsAre("The server is having problems. Please try again in a few minutes. (forced)"));
  EXPECT_FALSE(Services.Services.LoginManager()->IsLoggedIn());
}

TEST_F(PlayerLogin, ARefusalShowsItsReason) {
  // The alert comes with a second table, and its Msg must be shown all the same. The braces make
  // an initializer_list whose elements live as long as the variable, so both paths can use it.
  const auto refusal = {
      AnsweringCommunicator::Written<Tables::Alert>("{Msg: \"The disk is full\"}"),
      AnsweringCommunicator::Written<Tables::PlayerItemRef>("{Id: 1}")};
  Services.Server.On("unlogged/createplayer", refusal);
  EXPECT_FALSE(Start());
  Services.Server.On("unlogged/createplayer", {Login("secret")});
  Services.Server.On("api/player/init", refusal);
  EXPECT_FALSE(Start());
  EXPECT_THAT(Services.Application.Reloads,
              ElementsAre("The disk is full (forced)", "The disk is full (forced)"));
  Services.Server.On("api/player/init", {AnsweringCommunicator::Written<Tables::Alert>("{}")});
  EXPECT_FALSE(Start()) << "an alert without a text is a refusal, too";
}

TEST_F(PlayerLogin, SnapshotsContainTheDataButNoToken) {
  Start();
  Services.DataRoot.Store("PlayerHeroRef",
                          WrittenBytes<Tables::PlayerHeroRef>("{Id: 3, Level: 2}"));
  Services.DataRoot.Store("PlayerPreview",
                          WrittenBytes<Tables::PlayerPreview>("{Token: \"other\"}"));
  Serialize(Services.DataRoot, *Services.Services.FileStorage(), "battle");
  // This root starts empty, so what it holds afterwards comes from the snapshot. Both tokens were
  // set before it was written and must be missing, while the player's id and the hero remain.
  DataRoot restored;
  Deserialize(restored, *Services.Services.FileStorage(), "battle");
  EXPECT_EQ(restored.PlayerLogin().Id(), 5U);
  EXPECT_EQ(restored.PlayerLogin().Token(), std::nullopt);
  EXPECT_EQ(restored.PlayerPreview().Token(), std::nullopt);
  EXPECT_EQ(restored.PlayerHeroRefDict().Get(3).Level(), 2);
  EXPECT_EQ(restored.StaticHeroes().Collection().size(), 0U);
}

TEST_F(PlayerLogin, ReturningAfterAWhileRefreshesTheData) {
  using namespace std::chrono_literals;
  Start();
  const DataUpdater updater(Services.Services, Services.Logger);
  Services.Server.TakeRequests();

  Services.Application.NotifyApplicationPaused(true);
  Services.DataRoot.Store("WorldState",
                          WrittenBytes<Tables::WorldState>("{ServerTimestamp: 1900000000}"));
  Services.DataRoot.NotifyDataUpdated({{"WorldState", {}, false}});
  Services.Application.NotifyApplicationPaused(false);
  EXPECT_THAT(Services.Server.TakeRequests(), IsEmpty())
      << "the login data is unchanged except for the server's time";

  Services.Application.NotifyApplicationPaused(true);
  // The first pause had no Sleep() and led to no request. After 11 seconds on the manual clock,
  // the return asks the server once.
  Platform::Host::Current().ManualClock().Sleep(11s);
  Services.Application.NotifyApplicationPaused(false);
  EXPECT_THAT(Services.Server.TakeRequests(), ElementsAre("api/player/void"));
}

TEST(LocalDataManager, ConvertsTheSettingsOfEarlierVersions) {
  const Platform::Runtime runtime;
  const auto settings = Platform::Host::Current().Settings();
  settings->SetText("QZxx__string_token", "old");
  // Old booleans are stored as integers, and this 2 is read as false. Long numbers and lists are
  // stored as text.
  settings->SetInteger("QZxx__bool_music_enabled", 2);
  settings->SetText("QZxx__long_next_rate_us_popup", "17");
  settings->SetText("QZxx__string_dialogues_list", "[\"a\"]");
  const auto logger = std::make_shared<Ostrel::Core::RecordingLogger>();
  Ostrel::Vantic::PlayerPrefsLocalDataStorage storage(logger, "KP_", settings, nullptr);
  {
    LocalDataManager localData(logger, storage, *settings);
    EXPECT_EQ(localData.Token().Get(), "old");
    EXPECT_FALSE(localData.MusicEnabled().Get());
    EXPECT_TRUE(localData.AudioEnabled().Get());
    EXPECT_EQ(localData.NextRateUsPopup().Get(), 17);
    EXPECT_THAT(localData.SeenDialogues().Get(), ElementsAre("a"));
    EXPECT_EQ(localData.AutoBattleState().Get(), -1);
    localData.ClearPlayerData();
    EXPECT_EQ(localData.Token().Get(), "");
    EXPECT_EQ(localData.BattleItemsAutoFillEnabled().Get(), 15);
    EXPECT_EQ(localData.NextRateUsPopup().Get(), 17);
  }
  // The first manager is gone, but the storage and the settings are the same. The cleared token
  // must not be converted from its old key again.
  LocalDataManager again(logger, storage, *settings);
  EXPECT_EQ(again.Token().Get(), "");
}

}  // namespace
}  // namespace Brannick::Data
