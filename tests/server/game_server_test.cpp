#include "server/game_server.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>
#include <thread>

#include "base/digest.h"
#include "base/json.h"
#include "base/read_file.h"
#include "base/record.h"
#include "base/text.h"
#include "data/tables/building.h"
#include "data/tables/catalogue.h"
#include "server/static_data.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

std::string Filled(const std::string& address, std::string_view name, std::string_view hash) {
  return Base::ReplaceAll(Base::ReplaceAll(address, ":name", name), ":crc", hash);
}

TEST_F(ServerTest, ANewClientGetsAllTablesWithMatchingHashes) {
  const auto urls = client.Ask("unlogged/geturls");
  EXPECT_EQ(urls.Get<Tables::WorldState>().ServerTimestamp(), now);
  const std::string address = urls.Get<Tables::UrlConfig>().StaticUrl().value();

  const auto hashes = client.Ask("unlogged/getstaticdatacrcs");
  std::vector<std::string> digests;
  for (const std::string& entry : hashes.Get<Tables::StaticDataCrc>().Data()) {
    const auto parts = Base::Split(entry, "/");
    const std::string start = std::string(parts[0]) + ":0\n";
    const std::string frame = client.Fetch(Filled(address, parts[0], parts[1])).Body;
    EXPECT_EQ(Base::Sha1(frame.substr(frame.find(start) + start.size())), parts[1]) << entry;
    digests.emplace_back(parts[1]);
  }
  EXPECT_GE(digests.size(), 39u);
  EXPECT_EQ(hashes.Get<Tables::StaticDataGlobalCrc>().Crc(), Tables::GlobalCrc(digests));
  EXPECT_NE(hashes.Get<Tables::FilesUpdate>().Ts(), 0);
}

TEST_F(ServerTest, PicturesComeInTheQualityOfTheDevice) {
  const std::string address =
      client.Ask("unlogged/geturls").Get<Tables::UrlConfig>().AssetsUrl().value();
  std::map<std::string, std::set<std::string>> namesOf;
  for (const int quality : {50, 75, 100}) {
    const auto files = client.Ask("unlogged/files/1.0.1/Android/" + std::to_string(quality));
    for (const auto& file : files.Get<Tables::FilesWithQuality>().Collection()) {
      const std::string name = file.Name().value();
      namesOf[file.ShortName().value()].insert(name);
      EXPECT_LE(file.Quality() == 100 ? 0 : file.Quality(), quality) << name;
      EXPECT_THAT(name, HasSubstr(Base::Md5(client.Fetch(Filled(address, name, "")).Body)));
    }
  }
  EXPECT_THAT(namesOf["hero_odrun"], SizeIs(1));
  EXPECT_THAT(namesOf["ui__home__homebackground01"], SizeIs(2));
  EXPECT_EQ(client.Fetch(Filled(address, "../server_data", "")).Status, 404);
}

struct ShippedFile {
  std::uint64_t Id = 0;
  int Quality = 0;
  std::string FileName;
  RECORD(Id, Quality, FileName);
};

TEST_F(ServerTest, HeroesItemsAndLevelsHavePictures) {
  std::map<std::uint64_t, std::string> names;
  const auto list = client.Ask("unlogged/files/1.0.1/Android/50").Get<Tables::FilesWithQuality>();
  for (const auto& file : list.Collection())
    names[file.Id()] = file.Name().value();
  for (const auto& hero : Sample<Tables::StaticHeroes>().Collection())
    EXPECT_TRUE(names.contains(hero.AvatarFile()) && names.contains(hero.PlayerAvatarFile()));
  for (const auto& item : Sample<Tables::StaticItems>().Collection())
    EXPECT_TRUE(names.contains(item.File())) << item.Id();
  for (const auto& level : Sample<Tables::StaticLevels>().Collection())
    EXPECT_TRUE(names.contains(level.BackgroundFile())) << level.No();

  // The client uses the pictures that come with it until it has downloaded better ones.
  const auto packed = BuildFolder() / "packed";
  const auto shipped =
      Base::FromJson<std::vector<ShippedFile>>(Base::ReadText(packed / "bundles_included.json"));
  EXPECT_THAT(shipped, SizeIs(2));
  for (const ShippedFile& file : shipped) {
    EXPECT_EQ(names[file.Id], file.FileName);
    EXPECT_TRUE(
        std::filesystem::exists(packed / "bundles_included" / Base::ToLower(file.FileName)));
  }
}

TEST_F(ServerTest, ARepeatedRequestHasNoFurtherEffectEvenAfterARestart) {
  client.Start();
  const auto setup = client.Begin("Campaign", 1);
  options.Seed = 2;
  Restart();
  const auto again = client.AskAgain();
  EXPECT_EQ(again.Get<Tables::BattleSetup>().Seed(), setup.Seed());

  // Request numbers start again with each login. So the next battle isn't a repetition of the first
  // one, although its request has the same number.
  client.Start();
  EXPECT_NE(client.Begin("Campaign", 1).Seed(), setup.Seed());
}

TEST_F(ServerTest, UsesTheGivenPortAndLogsUnknownPathsOnce) {
  client.Start();
  client.Ask("api/not/there");
  client.Ask("api/not/there");
  EXPECT_THAT(log, ElementsAre("unknown path: api/not/there"));

  const std::string address = server->Address();
  options.Port = std::stoi(address.substr(address.rfind(':') + 1));
  EXPECT_THROW(GameServer{options}, std::runtime_error);
  Restart();
  EXPECT_EQ(server->Address(), address);
}

TEST_F(VeteranServerTest, AnAdvancedPlayerHasSomeOfEverything) {
  const auto login = client.Start();
  const auto heroes = login.All<Tables::PlayerHeroRef>();
  EXPECT_GT(heroes.size(), login.Get<Tables::Player>().HeroesCapacity());
  const auto count = [&](auto fits) { return std::ranges::count_if(heroes, fits); };
  EXPECT_EQ(count([](const auto& hero) { return hero.MissionRefId() != 0; }), 2);
  EXPECT_GT(count([](const auto& hero) { return hero.IsLocked(); }), 2);
  EXPECT_GT(count([](const auto& hero) { return hero.SkillLevel() > 1; }), 10);
  std::set<int> types;
  for (const auto& item : login.All<Tables::PlayerItemRef>()) {
    const auto row = FindById(Sample<Tables::StaticItems>(), item.ItemTpl());
    if (item.Amount() > 0) types.insert(static_cast<int>(row->Type()));
  }
  for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
    const bool isChest = item.AutoOpenLoot() != 0;  // players can't keep chests
    EXPECT_TRUE(isChest || types.contains(static_cast<int>(item.Type()))) << item.Id();
  }
}

TEST_F(ServerTest, PlayersSurviveARestart) {
  const auto first = client.Start();
  const auto id = first.Get<Tables::PlayerLogin>().Id();
  EXPECT_EQ(first.Get<Tables::Player>().Id(), id);
  client.Ask("api/player/changename");  // refused, because the name is empty
  Restart();
  EXPECT_EQ(client.Start().Get<Tables::Player>().Id(), id);
  EXPECT_EQ(server->CountRequests("unlogged/createplayer"), 0);
  EXPECT_THAT(server->Complaints(), IsEmpty());

  // The player's file is lost, so the login creates a new player for the same token.
  Restart(true);
  const auto again = client.Start();
  EXPECT_EQ(again.Get<Tables::PlayerLogin>().Token(), client.Token);
  EXPECT_THAT(again.All<Tables::PlayerHeroRef>(), SizeIs(5));
  EXPECT_THAT(server->Complaints(),
              ElementsAre("unlogged/geturls: token sent before a player was created",
                          "api/player/init: token sent before a player was created"));
}

// Returns the parameters by which the support page recognizes the player.
std::string AskerOf(const Received& login) {
  const auto player = login.Get<Tables::PlayerLogin>();
  const std::string id = std::to_string(player.Id());
  return "player_id=" + id + "&signature=" + Base::Sign(player.Token().value(), id);
}

TEST_F(ServerTest, PlayersSurviveADamagedFile) {
  client.Start();
  client.Begin("Campaign", 1);
  const auto energy = Sample<Tables::GameSettings>().ItemEnergyId();
  for (const std::string_view damaged : {"", ".copy"}) {
    server.reset();
    for (const auto& file : std::filesystem::directory_iterator(_folder)) {
      if (file.path().extension() != damaged) continue;
      std::filesystem::resize_file(file, file.file_size() / 2);
    }
    Restart();
    EXPECT_EQ(AmountOf(client.Start(), energy), 49u) << damaged;
    client.Ask("api/player/getenergy");
  }

  const std::string asker = AskerOf(client.Start());
  std::uint32_t left = 49;
  for (const bool isFolderThere : {false, true}) {
    client.Begin("Campaign", 1);  // writes the player's file and its copy again
    server.reset();
    std::filesystem::path original;
    for (const auto& file : std::filesystem::directory_iterator(_folder))
      if (file.is_regular_file() && file.path().extension().empty()) original = file.path();
    std::filesystem::remove(original);
    if (isFolderThere) std::filesystem::create_directories(original / "full");
    Restart();
    const std::string support = server->Address() + "support/";
    client.Fetch(support + "question?question=Why&" + asker);
    EXPECT_NE(client.Fetch(support + "unread?" + asker).Body, "0")
        << "the support page finds the player";
    EXPECT_EQ(AmountOf(client.Start(), energy), --left) << "only the copy of the file is left";
  }
}

// Otherwise, a new player would take the place of the old one for good.
TEST_F(ServerTest, AnUnreadableFileDoesntCountAsALostPlayer) {
  client.Start();
  server.reset();
  const std::filesystem::directory_iterator all(_folder);
  for (const auto& entry : std::vector(begin(all), end(all))) {
    const auto& file = entry.path();
    if (file.extension() == ".copy") {
      std::filesystem::resize_file(file, 0);  // as a power cut may leave it
    } else {
      std::filesystem::remove(file);
      std::filesystem::create_symlink(file, file);
    }
  }
  Restart();
  EXPECT_THAT(client.Ask("api/player/init").All<Tables::Player>(), IsEmpty());
}

TEST_F(ServerTest, OnlyALoginCreatesAPlayerForAnUnknownToken) {
  client.Token = "made up";
  for (const char* const path : {"api/player/void", "api/missions/get", "api/not/there"})
    EXPECT_EQ(client.Ask(path).Get<Tables::Alert>().Msg(), "Nobody is logged in") << path;
  EXPECT_TRUE(std::filesystem::is_empty(_folder));
  EXPECT_EQ(client.Ask("api/player/init").Get<Tables::PlayerLogin>().Token(), "made up");
}

TEST_F(ServerTest, ANewPlayerIsComplete) {
  const auto login = client.Start();
  const auto player = login.Get<Tables::Player>();
  EXPECT_EQ(player.TeamLevel(), 1);
  EXPECT_EQ(player.NoCampaign(), 1);
  EXPECT_EQ(player.HeroesCapacity(), 50);
  for (const std::int64_t time : {player.NextDailyJobsTs(), player.NextWeeklyJobsTs(),
                                  player.NextMonthlyJobsTs(), player.NextEventCheckTs()}) {
    EXPECT_GT(time, now);
  }
  std::vector<int> places;
  for (const auto& hero : login.All<Tables::PlayerHeroRef>()) {
    EXPECT_EQ(hero.TeamPositions().size(), 10u);
    places.push_back(hero.TeamPositions()[9]);
  }
  EXPECT_THAT(places, ElementsAre(1, 2, 3, 4, 5));
  EXPECT_EQ(AmountOf(login, Sample<Tables::GameSettings>().ItemEnergyId()), 50u);
  EXPECT_EQ(AmountOf(login, Sample<Tables::GameSettings>().ItemExpId()), 1u);
  const auto tutorials = login.All<Tables::PlayerTutorialRef>();
  EXPECT_EQ(tutorials.size(), Sample<Tables::StaticTutorials>().Collection().size());
  for (const auto& tutorial : tutorials)
    EXPECT_TRUE(tutorial.Completed()) << tutorial.Type().value_or("");
}

TEST_F(ServerTest, TimeBringsEnergyNewDaysAndIdleRewards) {
  const auto energy = Sample<Tables::GameSettings>().ItemEnergyId();
  client.Start();
  for (int i = 0; i < 3; ++i)
    client.Begin("Campaign", 1);  // costs 1 energy
  now += 300 + 10;
  const auto renewed = client.Ask("api/player/getenergy");
  EXPECT_EQ(AmountOf(renewed, energy), 48u);
  EXPECT_EQ(renewed.Get<Tables::Player>().LastEnergyRenew(), now - 10);
  now += 7 * 24 * 60 * 60;
  EXPECT_GT(client.Ask("api/player/dailyrefresh").Get<Tables::Player>().NextDailyJobsTs(), now);
  EXPECT_EQ(AmountOf(client.Ask("api/player/getenergy"), energy), 0u)
      << "the energy is full, so it isn't sent";

  const auto idle = client.Ask("api/idle/preview").Get<Tables::IdleRewards>();
  EXPECT_GT(idle.NextRefreshTs(), now);
  EXPECT_THAT(idle.ResourceItemsAmount(), ElementsAre(360, 432))
      << "the chest holds 12 hours at most";
}

TEST_F(ServerTest, ReportsAndRequestsWithoutChangesGetEmptyAnswers) {
  client.Start();
  EXPECT_EQ(client.Ask("api/offers/getoffers").Body, "FB\n0\n");
  // The server must read reports to their end, or the next request on the same connection would
  // fail.
  const std::string address = server->Address();
  httplib::Client reporter(address.substr(0, address.size() - 1));
  reporter.set_keep_alive(true);
  for (int i = 0; i < 2; ++i) {
    const auto result = reporter.Post("/memory/stats/", "{\"used\": 12}", "application/json");
    ASSERT_TRUE(result);
    EXPECT_EQ(result->status, 200);
    EXPECT_EQ(result->body, "");
  }
  EXPECT_THAT(server->Complaints(), IsEmpty());
}

TEST_F(ServerTest, TheHelpPageTakesQuestions) {
  const std::string address = server->Address();
  httplib::Client browser(address.substr(0, address.size() - 1));
  const auto page = browser.Get("/support/faq/sound?player_id=7&player_nickname=%3Cb%3ETom%27");
  ASSERT_TRUE(page);
  EXPECT_THAT(page->get_header_value("Content-Type"), HasSubstr("text/html"));
  EXPECT_THAT(page->body, HasSubstr("Hello, &lt;b&gt;Tom&#39;!"))
      << "markup in names must be escaped";
  EXPECT_THAT(page->body, HasSubstr("<details open><summary>I can’t hear any sound"));
  const auto privacy = browser.Get("/support/privacy?game_language=de");
  ASSERT_TRUE(privacy);
  EXPECT_THAT(privacy->body, HasSubstr("<h1>Was dieses Spiel speichert</h1>"));
  const auto thanks = browser.Post(
      "/support/question", httplib::Params{{"player_id", "7"}, {"question", "Where is my hero?"}});
  ASSERT_TRUE(thanks);
  EXPECT_THAT(thanks->body, HasSubstr("received your question"));
  ASSERT_THAT(server->Reports(), testing::SizeIs(1));
  EXPECT_THAT(server->Reports()[0].second, HasSubstr("Where"));
}

TEST_F(ServerTest, RepliesWaitUntilThePlayerHasSeenThem) {
  const std::string asker = AskerOf(client.Start());
  const std::string stranger = asker.substr(0, asker.find('&')) + "&signature=made-up";
  const std::string address = server->Address();
  httplib::Client browser(address.substr(0, address.size() - 1));
  const auto ask = [&](const std::string& who) {
    browser.Get("/support/question?question=Why&" + who);
  };
  const auto unread = [&] { return browser.Get("/support/unread?" + asker)->body; };
  ask(stranger);
  EXPECT_EQ(unread(), "0");
  ask(asker);
  EXPECT_EQ(unread(), "1");
  EXPECT_THAT(browser.Get("/support/faq?" + stranger)->body, Not(HasSubstr("reply to your")));
  EXPECT_THAT(browser.Get("/support/faq?" + asker)->body, HasSubstr("reply to your"));
  EXPECT_EQ(unread(), "0");
}

// Only tests use the server's functions `SetScript` and `ReplaceTable`.
TEST_F(ServerTest, ScriptsChangeAnswers) {
  client.Start();
  server->SetScript("api/player/void", {.Times = 1, .Status = 503, .Text = "busy"});
  EXPECT_EQ(client.Ask("api/player/void").Status, 503);
  EXPECT_EQ(client.Ask("api/player/void").Status, 200);

  server->SetScript("api/player/void", {.IsCompressed = true, .Text = std::string(1000, 'a')});
  EXPECT_EQ(client.Ask("api/player/void").Body, std::string(1000, 'a'));
  server->SetScript("api/player/void", {.MissingBytes = 1});
  EXPECT_THROW(client.Ask("api/player/void"), std::runtime_error);
  server->SetScript("api/player/void", {.Tables = {{"Unknown", {1, 2, 3, 4}}}});
  EXPECT_THAT(client.Ask("api/player/void").Body, HasSubstr(",Unknown:"));
  server->ClearScripts();

  server->SetScript("unlogged/getstaticdatacrcs", {.WrongHashOf = "StaticHeroes"});
  const auto hashes = client.Ask("unlogged/getstaticdatacrcs").Get<Tables::StaticDataCrc>();
  EXPECT_THAT(hashes.Data(), testing::Contains("StaticHeroes/" + std::string(40, '0')));

  const auto crc = client.Ask("api/player/void").Get<Tables::StaticDataGlobalCrc>().Crc();
  server->ReplaceTable("StaticSpins", {0, 0, 0, 0});
  EXPECT_NE(client.Ask("api/player/void").Get<Tables::StaticDataGlobalCrc>().Crc(), crc);
}

TEST_F(ServerTest, ComplainsAboutClientsThatBreakTheRules) {
  client.Start();
  client.Ask("api/player/void");
  client.AskAgain();
  ASSERT_THAT(server->Complaints(), IsEmpty());

  client.Number = 1;  // the next request reuses number 2, which isn't allowed
  client.Ask("api/player/getenergy");
  client.Number = 4;
  client.Ask("api/player/init");
  const std::string token = std::exchange(client.Token, "");
  client.Ask("unlogged/getdrafts");
  client.Token = token;
  client.Fetch(server->Address() + "unlogged/geturls");
  EXPECT_THAT(server->Complaints(),
              ElementsAre("api/player/getenergy: request_id 2 was used twice",
                          "api/player/init: request_id is 5 instead of 1",
                          "unlogged/getdrafts: the player's token is missing",
                          "unlogged/geturls: no device_id", "unlogged/geturls: no platform",
                          "unlogged/geturls: no version"));
}

TEST_F(ServerTest, ComplainsAboutSimultaneousRequests) {
  client.Start();
  server->SetScript("api/player/void", {.Delay = std::chrono::milliseconds(200)});
  std::thread slow([&] { client.Ask("api/player/void"); });
  while (server->CountRequests("api/player/void") == 0)
    std::this_thread::yield();
  TestClient other(server->Address());
  other.Token = client.Token;
  other.Number = 10;
  other.Ask("api/player/getenergy");
  slow.join();
  ASSERT_THAT(server->Complaints(), SizeIs(1));
  EXPECT_THAT(server->Complaints()[0], HasSubstr("another request is in flight"));
}

TEST_F(ServerTest, DelaysAnswersToPayments) {
  options.PaymentDelay = std::chrono::milliseconds(100);
  Restart();
  client.Start();
  const auto begin = std::chrono::steady_clock::now();
  client.Ask("api/heroes/extendcapacity");
  EXPECT_GE(std::chrono::steady_clock::now() - begin, options.PaymentDelay);
}

}  // namespace
}  // namespace Brannick::Server
