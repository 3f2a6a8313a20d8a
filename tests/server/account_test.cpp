#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/tables/catalogue.h"
#include "server/calendar.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

std::string RefusalOf(const Received& answer) {
  return answer.Get<Tables::Alert>().Msg().value_or("not refused");
}

TEST_F(ServerTest, InvalidNamesAreRefused) {
  client.Start();
  client.Ask("api/player/changename", {{"name", " Brünhild\u00A0"}});
  const std::string first = client.Token;
  client.Token.clear();
  client.Start();
  const struct {
    std::string Name;
    std::string Fault;
  } cases[] = {{"  ", "enter a name"}, {"<b>Tom</b>", "letters"},
               {"a\nb", "letters"},    {"Tom \xF0\x9F\x98\x80", "letters"},
               {"\xFF", "letters"},    {"Seventeen letters", "too long"},
               {"brünhild", "already"}};
  for (const auto& each : cases) {
    const TestClient::Parameters name{{"name", each.Name}};
    EXPECT_THAT(client.Ask("unlogged/checkplayername", name).Get<Tables::CheckName>().Msg().value(),
                HasSubstr(each.Fault));
    EXPECT_THAT(RefusalOf(client.Ask("api/player/changename", name)), HasSubstr(each.Fault));
  }
  const TestClient::Parameters good{{"name", "Jörg O'Neill-2"}};
  EXPECT_EQ(
      client.Ask("unlogged/checkplayername", good).Get<Tables::CheckName>().Msg().value_or(""), "");
  EXPECT_EQ(client.Ask("api/player/changename", good).Get<Tables::Player>().Name(),
            "Jörg O'Neill-2");
}

TEST_F(ServerTest, AnInvitationMakesFriendsOnlyOnce) {
  const auto inviter = client.Start();
  const std::string inviterToken = client.Token;
  const TestClient::Parameters code{
      {"invite_code", inviter.Get<Tables::Player>().InviteCode().value()}};
  EXPECT_THAT(client.Ask("api/player/addfriend", code).All<Tables::PlayerFriendRef>(), IsEmpty());
  client.Token.clear();
  Restart();  // so that the inviter is only known from his file
  client.Start();
  const auto added = client.Ask("api/player/addfriend", code).All<Tables::PlayerFriendRef>();
  ASSERT_THAT(added, SizeIs(1));
  EXPECT_EQ(added[0].FriendId(), inviter.Get<Tables::Player>().Id());
  EXPECT_GT(added[0].TeamPower(), 0u);
  client.Ask("api/player/addfriend", code);
  client.Token = inviterToken;
  EXPECT_EQ(client.Start().Get<Tables::Player>().InvitedNumber(), 1);
  EXPECT_THAT(client.Ask("api/player/friends").All<Tables::PlayerFriendRef>(), SizeIs(3));
}

TEST_F(ServerTest, APlatformIdFindsItsPlayer) {
  client.Start();
  const std::string token = client.Token;
  const TestClient::Parameters id{{"android_id", "g-77"}};
  EXPECT_TRUE(client.Ask("api/player/setplatformid", id).Get<Tables::Player>().IsAndroidId());
  client.Token.clear();
  const auto find = [&] {
    return client.Ask("unlogged/gettokenforplatformid", id).Get<Tables::PlayerPreview>().Token();
  };
  EXPECT_EQ(find(), token);
  client.Start();
  client.Ask("api/player/setplatformid", id);
  EXPECT_EQ(find(), client.Token);
}

TEST_F(ServerTest, RatingPaysOnceAndAvatarsNeedAKnownHero) {
  const auto login = client.Start();
  const auto& settings = Sample<Tables::GameSettings>();
  EXPECT_EQ(AmountOf(client.Ask("api/player/addrate"), settings.ItemGemsId()),
            200 + settings.RateUsGemRewardAmount());
  EXPECT_THAT(client.Ask("api/player/addrate").All<Tables::PlayerItemRef>(), IsEmpty());
  client.Ask("api/heroes/teamedit", {{"team_no", "1"}});
  for (const auto& hero : login.All<Tables::PlayerHeroRef>()) {
    if (hero.HeroTpl() != 103) continue;
    const auto raised =
        client.Ask("api/heroes/teamlevelup", {{"components", std::to_string(hero.Id())}});
    EXPECT_TRUE(raised.Get<Tables::PlayerHeroRef>().IsDeleted())
        << "the hero is gone, but still counts as found";
  }
  EXPECT_NE(client.Ask("api/player/changeavatar", {{"hero_id", "103"}})
                .Get<Tables::Player>()
                .AvatarFile(),
            0u);
  EXPECT_THAT(RefusalOf(client.Ask("api/player/changeavatar", {{"hero_id", "108"}})),
              HasSubstr("Find this hero"));
}

TEST_F(ServerTest, MailWithRewardsIsNeverLost) {
  client.Start();
  const TestClient::Parameters all{{"message_id", "0"}};
  client.Ask("api/messages/markread", all);
  client.Ask("api/messages/delete", all);
  EXPECT_THAT(client.Ask("api/messages/getmessages").All<Tables::PlayerMessageRef>(), SizeIs(1));
  EXPECT_THAT(client.Ask("api/messages/collect", all).All<Tables::Rewards>(), SizeIs(1));
  EXPECT_THAT(client.Ask("api/messages/collect", all).All<Tables::Rewards>(), IsEmpty());
  client.Ask("api/messages/delete", all);
  EXPECT_THAT(client.Ask("api/messages/getmessages").All<Tables::PlayerMessageRef>(), IsEmpty());
  now += kDay;
  EXPECT_EQ(client.Ask("api/player/dailyrefresh").Get<Tables::UnreadMessages>().Count(), 1);
}

// Expired records are removed, whether the client restarts each day or not.
TEST_F(VeteranServerTest, TheFileOfAPlayerStaysSmall) {
  client.Start();
  const auto playForDays = [&](int days) {
    for (int day = 0; day < days; ++day) {
      now += kDay;
      const auto news = day % 2 == 0 ? client.Start() : client.Ask("api/player/dailyrefresh");
      for (const auto& reward : news.All<Tables::PlayerAwaitingRewardRef>())
        client.Ask("api/rewards/claimawaiting", {{"reward_id", std::to_string(reward.Id())}});
      client.Ask("api/missions/refresh");
      client.Ask("api/events/getevents");
      client.Ask("api/offers/getoffers");
      client.Begin("PvP", 1);
      client.End(true);
    }
    std::uintmax_t size = 0;
    for (const auto& file : std::filesystem::directory_iterator(_folder))
      size = std::max(size, file.is_regular_file() ? file.file_size() : 0);
    return size;
  };
  const auto once = playForDays(120);
  EXPECT_LT(playForDays(120), once + once / 20);
}

// The list contains the tokens of all players, so it lets its reader play as any of them.
TEST_F(ServerTest, OnlyDevelopersHaveDraftsAndAListOfPlayers) {
  client.Start();
  const std::string accounts = server->Address() + "dev/accounts/";
  EXPECT_EQ(client.Fetch(accounts).Status, 404);
  EXPECT_THAT(RefusalOf(client.Ask("unlogged/getdrafts")), HasSubstr("no drafts"));
  const std::string published =
      client.Ask("unlogged/getstaticdatacrcs").Get<Tables::StaticDataGlobalCrc>().Crc().value();

  options.IsForDevelopers = true;
  Restart();
  client.Start();
  EXPECT_THAT(client.Fetch(server->Address() + "dev/accounts/").Body, HasSubstr(client.Token));
  const std::string draft(
      client.Ask("unlogged/getdrafts").Get<Tables::VersionedDrafts>().Drafts()[0].value());
  const auto hashOf = [&](const std::string& chosen) {
    return client.Ask("unlogged/getstaticdatacrcs", {{"drafts_csv", chosen}})
        .Get<Tables::StaticDataGlobalCrc>()
        .Crc()
        .value();
  };
  EXPECT_EQ(hashOf("another"), published);
  EXPECT_NE(hashOf(draft), published);
}

TEST_F(ServerTest, OnlyDevelopersHaveAConsole) {
  client.Start();
  const TestClient::Parameters gems{{"arg", ".additem 5 1000"}};
  EXPECT_THAT(RefusalOf(client.Ask("api/player/console", gems)), HasSubstr("no console"));
  options.IsForDevelopers = true;
  Restart();
  client.Start();
  EXPECT_EQ(AmountOf(client.Ask("api/player/console", gems), 5), 1200u);
  const auto bought =
      client.Ask("api/player/console", {{"arg", "addoffer com.brannick.game.offer.5 1002"}});
  EXPECT_EQ(AmountOf(bought, 5), 2200u);
  EXPECT_TRUE(bought.Get<Tables::ConsoleMsg>().Result());
}

}  // namespace
}  // namespace Brannick::Server
