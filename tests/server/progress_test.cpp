#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "data/tables/formulas.h"
#include "server/calendar.h"
#include "server/static_data.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Server {
namespace {

using testing::Contains;
using testing::ElementsAreArray;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

constexpr std::int64_t kHour = 60 * 60;

std::string RefusalOf(const Received& answer) {
  return answer.Get<Tables::Alert>().Msg().value_or("not refused");
}

TEST_F(ServerTest, TheIdleChestPaysWhatItShowsAndStartsAgain) {
  EXPECT_EQ(client.Start().Get<Tables::IdleRewards>().LastCollectTs(), now);
  now += 12 * kHour;
  const auto shown = client.Ask("api/idle/preview").Get<Tables::IdleRewards>();
  EXPECT_EQ(shown.Heroes().size(), 12 * 60 / shown.MinutesPerHero());
  EXPECT_GT(shown.ResourceItemsPerMin2()[0], shown.ResourceItemsPerMin()[0]);
  const auto paid = client.Ask("api/idle/collect");
  std::vector<std::uint16_t> heroes;
  for (const auto& hero : paid.All<Tables::PlayerHeroRef>())
    heroes.push_back(hero.HeroTpl());
  const auto shownHeroes = shown.Heroes();
  const std::vector<std::uint16_t> promised(shownHeroes.begin(), shownHeroes.end());
  EXPECT_THAT(heroes, ElementsAreArray(promised));
  EXPECT_GE(AmountOf(paid, Sample<Tables::GameSettings>().ItemGoldId()),
            1000 + shown.ResourceItemsAmount()[0]);
  EXPECT_EQ(paid.Get<Tables::IdleRewards>().LastCollectTs(), now);
  EXPECT_THAT(client.Ask("api/idle/collect").Get<Tables::Rewards>().Collection(), IsEmpty());
}

TEST_F(ServerTest, EmptyingTheIdleChestOftenCostsNoHeroes) {
  const auto idle = client.Start().Get<Tables::IdleRewards>();
  const int inADay = 24 * 60 / static_cast<int>(idle.MinutesPerHero());
  int heroes = 0;
  for (int hour = 0; hour < 24; ++hour) {
    now += kHour;
    heroes += static_cast<int>(client.Ask("api/idle/collect").All<Tables::PlayerHeroRef>().size());
  }
  EXPECT_EQ(heroes, inADay);
}

TEST_F(VeteranServerTest, AClockThatWasAheadBlocksNothing) {
  client.Start();
  now += 365 * kDay;
  client.Start();
  client.Begin("Campaign", 1);
  client.End(true);
  client.Ask("api/idle/collect");
  client.Ask("api/events/getevents");
  now -= 365 * kDay;
  const auto back = client.Start();
  const auto player = back.Get<Tables::Player>();
  EXPECT_EQ(player.NextDailyJobsTs(), NextDay(now));
  EXPECT_LE(player.NextEventCheckTs(), NextDay(now));
  EXPECT_EQ(back.Get<Tables::IdleRewards>().LastCollectTs(), now);
  for (const auto& event : back.All<Tables::PlayerEventRef>())
    EXPECT_TRUE(event.IsDeleted() || event.StartedTs() <= now) << event.EventId();
  for (const auto& offer : back.All<Tables::PlayerOfferRef>())
    EXPECT_LE(offer.ExpireTs(), now + 60 * kDay) << offer.Offer();
  const auto& settings = Sample<Tables::GameSettings>();
  const auto energy = AmountOf(back, settings.ItemEnergyId());
  now += settings.EnergyRenewRateSeconds();
  EXPECT_EQ(AmountOf(client.Ask("api/player/getenergy"), settings.ItemEnergyId()), energy + 1);
}

TEST_F(ServerTest, ANewDayReplacesMissionsThatArentLocked) {
  client.Start();
  const auto missions = [&] {
    std::vector<std::uint64_t> ids;
    for (const auto& each : client.Ask("api/missions/get").All<Tables::PlayerMissionRef>())
      ids.push_back(each.Id());
    return ids;
  };
  const auto before = missions();
  ASSERT_GT(before.size(), 1u);
  client.Ask("api/missions/lock", {{"mission_id", std::to_string(before[0])}, {"set", "1"}});
  now = NextDay(now);
  client.Ask("api/player/dailyrefresh");
  const auto after = missions();
  EXPECT_EQ(after.size(), before.size());
  for (const std::uint64_t id : before)
    EXPECT_EQ(std::ranges::count(after, id), id == before[0] ? 1 : 0);
}

TEST_F(VeteranServerTest, RunningMissionsDontReduceTheNewOnes) {
  client.Start();
  const auto count = [&](Tables::MissionStatus status) {
    return std::ranges::count(client.Ask("api/missions/get").All<Tables::PlayerMissionRef>(),
                              status, [](const auto& each) { return each.Status(); });
  };
  ASSERT_GT(count(Tables::MissionStatus::Started), 0);
  now = NextDay(now);
  client.Ask("api/player/dailyrefresh");
  EXPECT_EQ(count(Tables::MissionStatus::New),
            Sample<Tables::StaticMissionSettings>().Collection()[0]->MissionCount());
}

// Players can read the chance for each number of stars. New missions must follow these chances,
// although each mission also has a weight of its own.
TEST_F(VeteranServerTest, StarsOfMissionsFollowTheirChances) {
  client.Start();
  std::map<int, int> counts;
  constexpr int kDays = 200;
  for (int i = 0; i < kDays; ++i) {
    now = NextDay(now);
    client.Ask("api/player/dailyrefresh");
    for (const auto& each : client.Ask("api/missions/get").All<Tables::PlayerMissionRef>()) {
      if (each.Status() == Tables::MissionStatus::Finished)
        client.Ask("api/missions/claim", {{"mission_id", std::to_string(each.Id())}});
      if (each.Status() != Tables::MissionStatus::New) continue;
      ++counts[FindById(Sample<Tables::StaticMissions>(), each.MissionId())->Quality()];
    }
  }
  const auto settings = *Sample<Tables::StaticMissionSettings>().Collection()[0];
  const double percent = settings.MissionCount() * kDays / 100.0;
  EXPECT_NEAR(counts[1] / percent, settings.Star1Chance(), 5);
  EXPECT_NEAR(counts[2] / percent, settings.Star2Chance(), 5);
  EXPECT_NEAR(counts[3] / percent, settings.Star3Chance(), 5);
}

TEST_F(VeteranServerTest, PaidNewMissionsDifferFromTheOldOnes) {
  client.Start();
  const auto missions = [&] {
    std::vector<std::uint64_t> kinds;
    for (const auto& each : client.Ask("api/missions/get").All<Tables::PlayerMissionRef>())
      if (each.Status() == Tables::MissionStatus::New) kinds.push_back(each.MissionId());
    return kinds;
  };
  for (int i = 0; i < 10; ++i) {
    const auto before = missions();
    ASSERT_THAT(before, Not(IsEmpty()));
    client.Ask("api/missions/refresh");
    for (const std::uint64_t kind : missions())
      EXPECT_THAT(before, Not(Contains(kind)));
  }
}

TEST_F(VeteranServerTest, ChestsOpenByThemselves) {
  constexpr std::uint16_t kGoldenChest = 36;
  client.Start();
  const auto answer =
      client.Ask("api/items/collectmilestone", {{"type", "TowerKey"}, {"nos", "2"}});
  EXPECT_FALSE(answer.Get<Tables::Rewards>().Collection().empty()) << RefusalOf(answer);
  EXPECT_EQ(AmountOf(answer, kGoldenChest), 0u);
}

TEST_F(VeteranServerTest, MissionsNeedSuitableHeroesAndPayOnce) {
  now = NextDay(now) - 60;
  const auto login = client.Start();
  const auto& settings = Sample<Tables::GameSettings>();
  const auto mission = [&] {
    for (const auto& each : client.Ask("api/missions/get").All<Tables::PlayerMissionRef>()) {
      if (each.Status() == Tables::MissionStatus::New) return each;
    }
    return Tables::PlayerMissionRef();
  }();
  const auto kind = FindById(Sample<Tables::StaticMissions>(), mission.MissionId());
  ASSERT_TRUE(kind);
  const TestClient::Parameters named{{"mission_id", std::to_string(mission.Id())}};
  const auto start = [&](const std::string& heroes) {
    return client.Ask("api/missions/start", {named[0], {"heroes", heroes}});
  };

  // The ids of heroes with enough stars. Those who also have the right colour and class come first.
  std::vector<std::string> fitting;
  std::string away;
  for (const auto& hero : login.All<Tables::PlayerHeroRef>()) {
    const auto row = FindById(Sample<Tables::StaticHeroes>(), hero.HeroTpl());
    if (hero.MissionRefId() != 0) away = std::to_string(hero.Id());
    if (hero.MissionRefId() != 0 || row->IsTrainer() || hero.Stars() < kind->ReqMinStars())
      continue;
    const bool isWanted =
        (kind->ReqColor() == Tables::HeroColor::None || row->Color() == kind->ReqColor()) +
            (kind->ReqClass() == Tables::HeroClass::None || row->Class() == kind->ReqClass()) ==
        2;
    const auto id = std::to_string(hero.Id());
    isWanted ? static_cast<void>(fitting.insert(fitting.begin(), id)) : fitting.push_back(id);
  }
  std::string team = fitting[0];
  std::string withOneAway = away;
  std::string twice = fitting[0];
  for (int i = 1; i < kind->ReqHeroCount(); ++i) {
    team += "," + fitting[static_cast<std::size_t>(i)];
    withOneAway += "," + fitting[static_cast<std::size_t>(i)];
    twice += "," + fitting[0];
  }
  EXPECT_THAT(RefusalOf(start(team + "," + away)), HasSubstr("Heroes needed"));
  EXPECT_THAT(RefusalOf(start(withOneAway)), HasSubstr("is on a mission"));
  if (kind->ReqHeroCount() > 1) {
    EXPECT_THAT(RefusalOf(start(twice)), HasSubstr("is on a mission"));
  }
  const auto started = start(team);
  EXPECT_EQ(started.Get<Tables::PlayerMissionRef>().Status(), Tables::MissionStatus::Started);
  EXPECT_THAT(started.All<Tables::PlayerQuestRef>(), Not(IsEmpty()));
  client.Ask("api/missions/cancel", named);
  EXPECT_THAT(start(team).All<Tables::PlayerQuestRef>(), IsEmpty())
      << "quests count each mission once a day";
  now = NextDay(now);
  client.Ask("api/player/dailyrefresh");
  client.Ask("api/missions/cancel", named);
  EXPECT_THAT(start(team).All<Tables::PlayerQuestRef>(), Not(IsEmpty()))
      << "quests count the mission again on the next day";

  EXPECT_THAT(RefusalOf(client.Ask("api/missions/claim", named)), HasSubstr("not over"));
  const auto price = Tables::GemCostForTime(static_cast<float>(kind->Duration()), settings);
  const auto skipped = client.Ask("api/missions/skip", named);
  if (price > 0) {
    EXPECT_EQ(AmountOf(skipped, settings.ItemGemsId()) + static_cast<std::uint32_t>(price),
              AmountOf(login, settings.ItemGemsId()));
  }
  const auto claimed = client.Ask("api/missions/claim", named);
  EXPECT_EQ(claimed.Get<Tables::Rewards>().Collection().size(), kind->RewardItems().size());
  for (const auto& hero : claimed.All<Tables::PlayerHeroRef>())
    EXPECT_EQ(hero.MissionRefId(), 0u);
  EXPECT_THAT(RefusalOf(client.Ask("api/missions/claim", named)), HasSubstr("not over"));

  const auto onOffer = [&] {
    return std::ranges::count(client.Ask("api/missions/get").All<Tables::PlayerMissionRef>(),
                              Tables::MissionStatus::New,
                              [](const auto& each) { return each.Status(); });
  };
  const auto left = onOffer();
  client.Ask("api/missions/refresh");
  EXPECT_EQ(onOffer(), left) << "a refresh must not add missions";
}

// The missions were removed from the tables while they were running, and one of their heroes was
// given away.
TEST_F(VeteranServerTest, RemovedMissionsStillReturnTheirHeroes) {
  const auto awayIn = [](const Received& answer) {
    return std::ranges::count_if(answer.All<Tables::PlayerHeroRef>(),
                                 [](const auto& hero) { return hero.MissionRefId() != 0; });
  };
  const auto login = client.Start();
  ASSERT_GT(awayIn(login), 1);
  const auto heroes = login.All<Tables::PlayerHeroRef>();
  const auto given = std::ranges::find_if(heroes, [](const auto& hero) {
    return hero.MissionRefId() != 0 && !hero.IsLocked() && hero.TeamPositions()[0] == 0;
  });
  ASSERT_NE(given, heroes.end());
  EXPECT_EQ(RefusalOf(client.Ask("api/heroes/teamlevelup",
                                 {{"components", std::to_string(given->Id())}})),
            "not refused");
  server->ReplaceTable("StaticMissions", WrittenBytes<Tables::StaticMissions>("{}"));
  now += 7 * 24 * 60 * 60;
  std::set<std::uint64_t> finished;
  for (const auto& mission : client.Ask("api/missions/get").All<Tables::PlayerMissionRef>()) {
    if (mission.Status() == Tables::MissionStatus::Finished) finished.insert(mission.Id());
  }
  for (const std::uint64_t id : finished) {
    const auto claimed = client.Ask("api/missions/claim", {{"mission_id", std::to_string(id)}});
    EXPECT_EQ(RefusalOf(claimed), "not refused");
  }
  EXPECT_EQ(awayIn(client.Start()), 0);
}

// Returns the newest record of a quest, because daily quests get another one each day.
Tables::PlayerQuestRef QuestOf(const Received& answer, int id) {
  Tables::PlayerQuestRef newest;
  for (const auto& quest : answer.All<Tables::PlayerQuestRef>())
    if (quest.QuestId() == id) newest = quest;
  return newest;
}

TEST_F(ServerTest, QuestsCountWhatPlayersDoAndPayOnce) {
  client.Start();
  constexpr int kFirstVictory = 901;
  constexpr int kDailyHarvest = 921;
  const TestClient::Parameters victory{{"quest_id", std::to_string(kFirstVictory)}};
  EXPECT_THAT(RefusalOf(client.Ask("api/quests/collect", victory)), HasSubstr("not done"));
  client.Begin("Campaign", 1);
  EXPECT_TRUE(QuestOf(client.End(true), kFirstVictory).IsFinished());
  const auto collected = client.Ask("api/quests/collect", victory);
  EXPECT_EQ(collected.Get<Tables::Rewards>().Collection().size(), 2u);
  EXPECT_TRUE(QuestOf(collected, kFirstVictory).IsDeleted())
      << "a collected quest is replaced by the next one";
  EXPECT_THAT(RefusalOf(client.Ask("api/quests/collect", victory)),
              HasSubstr("no longer available"));

  // Daily quests and their points start again each day.
  const TestClient::Parameters harvest{{"quest_id", std::to_string(kDailyHarvest)}};
  const TestClient::Parameters step{{"type", "DailyQuest"}, {"nos", "1"}};
  EXPECT_TRUE(QuestOf(client.Ask("api/idle/collect"), kDailyHarvest).IsFinished());
  EXPECT_THAT(RefusalOf(client.Ask("api/items/collectmilestone", step)), HasSubstr("reached"));
  client.Ask("api/quests/collect", harvest);
  EXPECT_EQ(
      client.Ask("api/items/collectmilestone", step).Get<Tables::PlayerMilestoneRef>().TakenBits(),
      1u);
  EXPECT_THAT(RefusalOf(client.Ask("api/items/collectmilestone", step)), HasSubstr("already"));
  now += kDay;
  EXPECT_FALSE(QuestOf(client.Ask("api/player/dailyrefresh"), kDailyHarvest).IsFinished());
  EXPECT_THAT(RefusalOf(client.Ask("api/items/collectmilestone", step)), HasSubstr("reached"));
}

TEST_F(ServerTest, QuestsWaitUntilTheirPlaceIsUnlocked) {
  const auto hasArenaQuest = [](const Received& answer) {
    return std::ranges::any_of(answer.All<Tables::PlayerQuestRef>(), [](const auto& quest) {
      const auto kind = FindById(Sample<Tables::StaticQuests>(), quest.QuestId());
      return kind->Place() == Tables::QuestPlace::Arena;
    });
  };
  EXPECT_FALSE(hasArenaQuest(client.Start()));
  const int opensAt = Sample<Tables::GameSettings>().FeatureUnlockLevelArena();
  for (int level = 1; level < opensAt; ++level) {
    client.Begin("Campaign", level);
    EXPECT_EQ(hasArenaQuest(client.End(true)), level + 1 == opensAt) << level;
  }
}

TEST_F(ServerTest, AMainQuestCountsEarlierDeeds) {
  client.Start();
  const int arenaOpensAt = Sample<Tables::GameSettings>().FeatureUnlockLevelArena();
  for (int level = 1; level < arenaOpensAt; ++level) {
    client.Begin("Campaign", level);
    client.End(true);
  }
  const auto ladder =
      client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
  client.Begin("PvP", 1, {{"opponent_id", std::to_string(ladder.Ladder()[0]->AId())}});
  constexpr int kFirstFight = 906;
  EXPECT_EQ(QuestOf(client.End(true), kFirstFight).QuestId(), 0)
      << "earlier quests have to be collected first";
  client.Ask("api/quests/collect", {{"quest_id", "901"}});
  EXPECT_TRUE(
      QuestOf(client.Ask("api/quests/collect", {{"quest_id", "902"}}), kFirstFight).IsFinished());
}

TEST_F(ServerTest, ComingBackInAnotherWeekBringsAGift) {
  EXPECT_THAT(client.Start().All<Tables::Rewards>(), IsEmpty());
  now += 7 * kDay;
  EXPECT_THAT(client.Start().All<Tables::Rewards>(), testing::SizeIs(1));
  EXPECT_THAT(client.Start().All<Tables::Rewards>(), IsEmpty());
}

TEST_F(ServerTest, TutorialProgressIsSavedWithItsRequest) {
  options.HasTutorials = true;
  Restart(true);
  EXPECT_THAT(client.Start().All<Tables::PlayerTutorialRef>(), IsEmpty());
  const auto ask = [&](const std::string& path, const char* step, const char* status) {
    return client
        .Ask(path, {{"tutorial_type", "Initial"},
                    {"tutorial_status", status},
                    {"tutorial_step_no", step},
                    {"tutorial_total_steps", "5"},
                    {"tutorial_save_step", "1"},
                    {"tutorial_return_to_step_no", "3"}})
        .Get<Tables::PlayerTutorialRef>();
  };
  const auto saved = ask("api/dailybonus/claim", "2", "done");
  EXPECT_EQ(saved.Step(), 3);
  EXPECT_EQ(saved.ClientVersion(), "1.0.1");
  EXPECT_FALSE(saved.Completed());
  EXPECT_EQ(ask("api/dailybonus/claim", "5", "done").Type(), std::nullopt)
      << "a refused request must not save the tutorial's progress";
  EXPECT_FALSE(ask("api/player/void", "5", "start").Completed());
  EXPECT_TRUE(ask("api/player/void", "5", "done").Completed());

  const auto summoned = client.Ask("api/heroes/summon",
                                   {{"summon_id", "601"}, {"ntimes", "1"}, {"currency_id", "0"}});
  EXPECT_EQ(summoned.Get<Tables::PlayerTutorialRef>().Type(), "Initial2")
      << "the tutorial is completed by a summon without help";
}

TEST_F(ServerTest, TheCalendarRestartsWhenAllItsStepsAreTaken) {
  client.Start();
  const auto collect = [this](int no) {
    return RefusalOf(client.Ask("api/items/collectmilestone",
                                {{"type", "DailyBonus"}, {"nos", std::to_string(no)}}));
  };
  const std::map<int, int> steps{{7, 1}, {14, 2}, {28, 3}};  // the number of each step, by its day
  for (int day = 1; day <= 2 * 28; ++day) {
    client.Ask("api/dailybonus/claim");
    const int dayOfRound = (day - 1) % 28 + 1;
    if (steps.contains(dayOfRound)) {
      EXPECT_EQ(collect(steps.at(dayOfRound)), "not refused") << day;
    } else if (dayOfRound < 7) {
      EXPECT_THAT(collect(1), HasSubstr("reached")) << day;
    }
    now += kDay;
    client.Ask("api/player/dailyrefresh");
  }
}

TEST_F(ServerTest, EachDayHasOneGift) {
  client.Start();
  EXPECT_EQ(client.Ask("api/dailybonus/claim").Get<Tables::Player>().LastClaimedDailyBonus(), 1);
  EXPECT_THAT(RefusalOf(client.Ask("api/dailybonus/claim")), HasSubstr("tomorrow"));
  for (int day = 2; day <= 15; ++day) {
    now += kDay;
    client.Ask("api/player/dailyrefresh");
    const auto gift = client.Ask("api/dailybonus/claim");
    EXPECT_EQ(gift.Get<Tables::Player>().LastClaimedDailyBonus(), day == 15 ? 1 : day);
    EXPECT_FALSE(gift.Get<Tables::Rewards>().Collection().empty());
  }
}

}  // namespace
}  // namespace Brannick::Server
