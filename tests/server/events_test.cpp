#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <numeric>
#include <optional>
#include <set>

#include "base/format.h"
#include "data/tables/catalogue.h"
#include "server/calendar.h"
#include "server/rewards.h"
#include "server/static_data.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"
#include "tests/support/tables/written_tables.h"

namespace Brannick::Server {
namespace {

using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

const Tables::GameSettings& settings = Sample<Tables::GameSettings>();

std::string RefusalOf(const Received& answer) {
  return answer.Get<Tables::Alert>().Msg().value_or("not refused");
}

class EventsTest : public VeteranServerTest {
 protected:
  // Returns the player's record of an event. `kind` is the event's id in the sample game, such as
  // 801.
  static Tables::PlayerEventRef Find(const Received& answer, std::uint32_t kind) {
    for (const auto& event : answer.All<Tables::PlayerEventRef>()) {
      if (event.EventId() % 1000 == kind && !event.IsDeleted()) return event;
    }
    return {};
  }
};

TEST_F(EventsTest, StartAgainEveryFewDaysAndPayEachStepOnce) {
  const auto login = client.Start();
  const auto event = Find(login, 803);
  for (int i = 0; i < 5; ++i)
    client.Ask("api/heroes/extendcapacity");
  client.Ask("api/heroes/summon", {{"summon_id", "602"}, {"ntimes", "10"}, {"currency_id", "11"}});
  const TestClient::Parameters step{
      {"type", "Event"}, {"nos", "1"}, {"event_id", std::to_string(event.EventId())}};
  EXPECT_THAT(client.Ask("api/items/collectmilestone", step).All<Tables::Rewards>(), SizeIs(1));
  EXPECT_THAT(RefusalOf(client.Ask("api/items/collectmilestone", step)), HasSubstr("already"));

  now += 20 * kDay;  // several rounds later
  const auto later = client.Start();
  const auto next = Find(later, 803);
  EXPECT_NE(next.EventId(), event.EventId());
  EXPECT_EQ(next.Score(), 0u);
  for (const auto& track : later.All<Tables::PlayerMilestoneRef>()) {
    if (track.Type() == Tables::MilestoneType::Event) {
      EXPECT_EQ(track.TakenBits(), 0u);
    }
  }
  const auto hashes = client.Ask("unlogged/getstaticdata/StaticEvents/0");
  std::set<std::uint64_t> known;
  for (const auto& row : hashes.Get<Tables::StaticEvents>().Collection())
    known.insert(row.Id());
  EXPECT_TRUE(known.contains(next.EventId()));
}

TEST_F(EventsTest, ANewRoundStartsWithoutPoints) {
  const auto playStage = [this](const Received& login) {
    client.Begin("EventBestScore", 1, {{"event_id", std::to_string(Find(login, 804).EventId())}});
    return Find(client.End(true), 804).Score();
  };
  const auto heroesOf = [](const Received& login) {
    const auto scores = Find(login, 805).CollectHeroScores();
    return std::accumulate(scores.begin(), scores.end(), 0);
  };
  const auto first = client.Start();
  const auto score = playStage(first);
  EXPECT_GT(score, 0u);
  EXPECT_GT(heroesOf(first), 0);

  now += 20 * kDay;
  const auto later = client.Start();
  EXPECT_EQ(heroesOf(later), 0) << "heroes only count in one round";
  for (const auto& level : later.All<Tables::PlayerLevelRef>())
    EXPECT_EQ(level.BestScore(), 0u);
  EXPECT_EQ(playStage(later), score);
}

TEST_F(EventsTest, AFightCountsForTheEventInWhichItBegan) {
  const auto event = Find(client.Start(), 804);
  const auto rows = client.Ask("unlogged/getstaticdata/StaticEvents/0").Get<Tables::StaticEvents>();
  now = FindById(rows, event.EventId())->EndTs() - 60;
  client.Begin("EventBestScore", 1, {{"event_id", std::to_string(event.EventId())}});
  now += 120;
  client.Ask("api/events/getevents");  // the game may ask for events during the fight
  EXPECT_THAT(client.Ask("api/campaign/revive").All<Tables::Alert>(), IsEmpty());
  const auto won = client.End(true);
  const auto score = won.Get<Tables::BattleBestScoreDetails>().Win();
  EXPECT_GT(score, 0u);
  const auto rewards = won.All<Tables::PlayerAwaitingRewardRef>();
  const auto isOfEvent = [&](const auto& reward) { return reward.EntityId() == event.EventId(); };
  const auto place = std::ranges::find_if(rewards, isOfEvent);
  ASSERT_NE(place, rewards.end()) << "the event's reward comes at the end of the battle";
  EXPECT_GE(place->Score(), score);
}

TEST_F(EventsTest, RewardsAndChestsOfSeveralStepsAreAddedUp) {
  const std::string event = std::to_string(Find(client.Start(), 805).EventId());
  const auto paid =
      client.Ask("api/items/collectmilestone",
                 {{"type", "Event,Event,Event,Event"}, {"nos", "2,3,4,5"}, {"event_id", event}});
  std::set<std::uint64_t> things;
  for (const auto& entry : paid.Get<Tables::Rewards>().Collection())
    EXPECT_TRUE(entry.ItemRefId() == 0 || things.insert(entry.ItemRefId()).second);
  EXPECT_THAT(things, SizeIs(testing::Ge(4u)));
}

class RoundsTest : public EventsTest {
 protected:
  using Items = std::map<std::uint32_t, std::uint32_t>;  // amounts by item id

  template <class Pairs>
  static void Add(const Pairs& pairs, Items& items) {
    for (const auto& pair : pairs)
      items[pair.ItemId()] += pair.Amount();
  }

  void Play(const Tables::StaticEventEntity& event) {
    const std::string id = std::to_string(event.Id());
    if (event.Type() == Tables::EventType::Summon) {
      for (int hero = 0; hero < 5; ++hero)
        client.Ask("api/heroes/summon",
                   {{"summon_id", "602"}, {"ntimes", "1"}, {"currency_id", "11"}});
    } else if (event.Type() != Tables::EventType::CollectHero) {
      const bool hasStages = event.Type() == Tables::EventType::BestScore;
      for (int battle = 1; battle <= 4; ++battle) {
        client.Begin(hasStages ? "EventBestScore" : "Event", hasStages ? battle : 1,
                     {{"event_id", id}, {"team_no", "2"}});
        client.End(true);
      }
    }
  }

  std::optional<Tables::StaticEventEntity> RowOf(const Tables::PlayerEventRef& record) {
    return FindById(client.Ask("unlogged/getstaticdata/StaticEvents/0").Get<Tables::StaticEvents>(),
                    record.EventId());
  }

  // Adds the rewards that the event promises for the steps that the player has reached, and for his
  // rank.
  void AddPromised(const Tables::PlayerEventRef& record, const Tables::StaticEventEntity& event,
                   Items& promised) {
    for (const std::uint32_t id : event.Milestones()) {
      const auto step = FindById(Sample<Tables::StaticMilestones>(), id);
      const std::size_t no = step->No() - 1u;
      const bool isReached = event.Type() == Tables::EventType::CollectHero
                                 ? record.CollectHeroScores()[no] >= event.CollectHeroAmount()[no]
                                 : record.Score() >= step->RequiredPoints();
      if (isReached) Add(step->RewardItems(), promised);
    }
    const auto ladder = client.Ask("api/rankings/get",
                                   {{"type", "Event"}, {"event_id", std::to_string(event.Id())}});
    std::uint32_t rank = 0;
    for (const auto& position : ladder.Get<Tables::RankingLadder>().Ladder()) {
      ++rank;
      if (position.PlayerId() == 0) continue;
      for (const auto& range : event.Rewards()) {
        if (range.PlaceMin() <= rank && rank <= range.PlaceMax()) {
          Add(range.RewardItems(), promised);
        }
      }
    }
  }
  // Returns the rewards that all events which end at this time promise the player.
  Items PromisedAt(std::int64_t end) {
    Items promised;
    for (const auto& record : client.Start().All<Tables::PlayerEventRef>()) {
      const auto event = RowOf(record);
      if (event && event->EndTs() == end) AddPromised(record, *event, promised);
    }
    return promised;
  }

  // Takes all rewards that wait for the player, and returns them.
  Items TakeRewards() {
    Items paid;
    for (const auto& reward : client.Start().All<Tables::PlayerAwaitingRewardRef>()) {
      Add(reward.RewardItems(), paid);
      const TestClient::Parameters claim{{"reward_id", std::to_string(reward.Id())}};
      EXPECT_THAT(client.Ask("api/rewards/claimawaiting", claim).All<Tables::Rewards>(), SizeIs(1));
      EXPECT_THAT(RefusalOf(client.Ask("api/rewards/claimawaiting", claim)), HasSubstr("already"));
    }
    return paid;
  }
};

TEST_F(RoundsTest, PayNothingTwiceIfAFightOutlastsThem) {
  const auto login = client.Start();
  const std::string hero = std::to_string(login.All<Tables::PlayerHeroRef>()[0].Id());
  client.Ask("api/heroes/teamedit", {{"team_no", "2"}, {"slot1", hero}});
  const auto event = RowOf(Find(login, 801));
  ASSERT_TRUE(event);
  Play(*event);
  const std::string id = std::to_string(event->Id());
  for (const char* const chest : {"1", "2", "3"})
    client.Ask("api/items/collectmilestone", {{"type", "Event"}, {"nos", chest}, {"event_id", id}});
  now = event->EndTs() - 1;
  client.Begin("Event", 1, {{"event_id", id}, {"team_no", "2"}});
  now = event->EndTs() + 60;
  client.Ask("api/events/getevents");
  const auto won = client.End(true);
  for (const auto& reward : won.All<Tables::PlayerAwaitingRewardRef>())
    EXPECT_NE(reward.Place(), 0) << "the reward of a chest is paid twice";
  const auto next = Find(won, 801);
  EXPECT_NE(next.EventId(), event->Id());
  EXPECT_EQ(next.Score(), 0u);
}

// The player doesn't collect anything before an event ends.
TEST_F(RoundsTest, PayWhatTheyPromiseOnce) {
  server->ReplaceTable("StaticQuests", WrittenBytes<Tables::StaticQuests>("{}"));
  const auto heroes = client.Start().All<Tables::PlayerHeroRef>();
  client.Ask("api/heroes/teamedit", {{"team_no", "2"}, {"slot1", std::to_string(heroes[0].Id())}});
  for (int i = 0; i < 10; ++i)
    client.Ask("api/heroes/extendcapacity");
  // Takes the milestone rewards of quests. Otherwise, they would wait together with those of
  // events.
  for (const auto& step : Sample<Tables::StaticMilestones>().Collection()) {
    client.Ask("api/items/collectmilestone", {{"type", std::string(Base::EnumText(step.Type()))},
                                              {"nos", std::to_string(step.No())}});
  }
  for (const bool isFirst : {true, false}) {
    for (const std::uint32_t kind : {801, 803, 804, 805}) {
      const auto event = RowOf(Find(client.Start(), kind));
      ASSERT_TRUE(event);
      Play(*event);
      now = event->EndTs() - 1;
      TakeRewards();  // from events that have ended before
      const Items promised = PromisedAt(event->EndTs());
      EXPECT_EQ(promised.empty(), kind == 805 && !isFirst)
          << "heroes from an earlier round must not count again";
      now = event->EndTs();
      EXPECT_EQ(TakeRewards(), promised) << "event " << kind;
    }
  }
}

// The player summons heroes, but never opens the event to take its rewards.
TEST_F(RoundsTest, KeepAllUntakenRewards) {
  server->ReplaceTable("StaticMilestones",
                       WrittenBytes<Tables::StaticMilestones>(
                           "{Collection: [{Id: 2111, Type: Event, No: 1, RequiredPoints: 2, "
                           "Version: 2, RewardItems: [{ItemId: 2, Amount: 300}]}]}"));
  const auto event = RowOf(Find(client.Start(), 803));
  ASSERT_TRUE(event);
  for (int i = 0; i < 10; ++i)
    client.Ask("api/heroes/extendcapacity");
  Play(*event);
  now = event->EndTs();
  EXPECT_EQ(TakeRewards(), (Items{{2, 600}})) << "only two rounds are paid";
}

TEST_F(ServerTest, TheFirstEventLastsADayAndPaysForTheRank) {
  client.Start();
  client.Begin("NewbieEventBestScore", 101, {{"event_id", "806"}});
  client.End(true);
  now += kDay - 1;
  EXPECT_THAT(client.Start().All<Tables::PlayerAwaitingRewardRef>(), IsEmpty());
  const auto place = [this] {
    const auto ladder = client.Ask("api/rankings/get", {{"type", "Event"}, {"event_id", "806"}});
    const auto places = ladder.Get<Tables::RankingLadder>().Ladder();
    for (std::size_t i = 0; i < places.size(); ++i)
      if (places[i]->PlayerId() != 0) return i + 1;
    return places.size();
  }();
  now += 1;
  const auto later = client.Start();
  const auto spark = FindById(Sample<Tables::StaticEvents>(), 806)->EnergyItemId();
  EXPECT_EQ(AmountOf(later, spark), 0u) << "the event's energy is gone for good";
  const auto waiting = later.All<Tables::PlayerAwaitingRewardRef>();
  ASSERT_THAT(waiting, SizeIs(1));
  EXPECT_EQ(waiting[0].Place(), place);
  EXPECT_THAT(waiting[0].RewardItems(), Not(IsEmpty()));
}

// At first, players only see the event for new players. The other events already count heroes and
// summons, but must not give rewards for them.
TEST_F(ServerTest, EventsThatThePlayerNeverSawPayNothing) {
  server->ReplaceTable("StaticMilestones",
                       WrittenBytes<Tables::StaticMilestones>(
                           "{Collection: [{Id: 2111, Type: Event, No: 1, RequiredPoints: 1, "
                           "Version: 2, RewardItems: [{ItemId: 2, Amount: 300}]}]}"));
  server->ReplaceTable(
      "StaticSummons",
      WrittenBytes<Tables::StaticSummons>("{Collection: [{Id: 602, Type: Epic, Currency1ItemId: 5, "
                                          "Currency1Price: 1, Loot: 502}]}"));
  constexpr std::uint32_t kHeroesWanted = 803;
  constexpr std::uint32_t kGathering = 805;
  const auto find = [](const Received& answer, std::uint32_t kind) {
    for (const auto& event : answer.All<Tables::PlayerEventRef>())
      if (event.EventId() % 1000 == kind && !event.IsDeleted()) return event;
    return Tables::PlayerEventRef();
  };
  const auto heroesOf = [&find](const Received& login) {
    const auto scores = find(login, kGathering).CollectHeroScores();
    return std::accumulate(scores.begin(), scores.end(), 0);
  };
  const int heroes = heroesOf(client.Start());
  EXPECT_GT(heroes, 0);
  const auto summoned =
      client.Ask("api/heroes/summon", {{"summon_id", "602"},
                                       {"ntimes", "1"},
                                       {"currency_id", std::to_string(settings.ItemGemsId())}});
  EXPECT_EQ(find(summoned, kHeroesWanted).Score(), 1u);

  now += 8 * kDay;  // by then, a round of each event has ended
  const auto later = client.Start();
  EXPECT_THAT(later.All<Tables::PlayerAwaitingRewardRef>(), IsEmpty());
  EXPECT_GE(heroesOf(later), heroes) << "the heroes count in the first round that the player sees";
}

TEST_F(ServerTest, WinningAllStagesOfTheFirstEventReachesTheTopTen) {
  client.Start();
  now += kDay - 1;
  const auto ladder = client.Ask("api/rankings/get", {{"type", "Event"}, {"event_id", "806"}})
                          .Get<Tables::RankingLadder>();
  ASSERT_THAT(ladder.Ladder(), SizeIs(99));
  EXPECT_LE(ladder.Ladder()[9]->Score(), 14500u)
      << "five quick and healthy victories bring this score";
  EXPECT_LE(ladder.Ladder()[0]->Score(), 15500u) << "five perfect victories bring this score";
}

TEST_F(ServerTest, EverybodyInARankingOfBattlesHasWonOne) {
  client.Start();
  const auto ladder = client.Ask("api/rankings/get", {{"type", "Event"}, {"event_id", "806"}})
                          .Get<Tables::RankingLadder>();
  ASSERT_THAT(ladder.Ladder(), SizeIs(99)) << "the player has no position yet";
  for (const auto& position : ladder.Ladder())
    EXPECT_GE(position.Score(), 1000u);
}

TEST_F(EventsTest, RankingsGrowAndSurviveARestart) {
  const auto event = Find(client.Start(), 801);
  const TestClient::Parameters ask{{"type", "Event"},
                                   {"event_id", std::to_string(event.EventId())}};
  const auto ladder = [&] {
    const auto places = client.Ask("api/rankings/get", ask).Get<Tables::RankingLadder>().Ladder();
    std::vector<std::uint64_t> scores;
    std::set<std::string> names;
    for (const auto& place : places) {
      scores.push_back(place.Score());
      names.insert(place.PlayerName().value());
    }
    EXPECT_GE(names.size(), 95u);
    EXPECT_TRUE(std::ranges::is_sorted(scores, std::greater()));
    return scores;
  };
  const auto before = ladder();
  ASSERT_THAT(before, SizeIs(99));
  EXPECT_GE(before.back(), 20u) << "players in the ranking need at least 20 points";
  Restart();
  client.Start();
  EXPECT_EQ(ladder(), before);
  now += 3 * 60 * 60;
  EXPECT_GT(ladder().front(), before.front());
}

TEST_F(EventsTest, TheWheelPaysAndItsJackpotGrows) {
  const auto login = client.Start();
  const auto gems = settings.ItemGemsId();
  const TestClient::Parameters wheel{{"spin_id", "851"}, {"ntimes", "1"}};
  const auto first = client.Ask("api/spins/jpstate", wheel).Get<Tables::SpinResult>();
  EXPECT_THAT(first.Slots(), IsEmpty());
  const auto wins = first.JackPotLogs();
  ASSERT_EQ(wins.size(), 2u);
  EXPECT_NE(wins[0]->Amount(), wins[1]->Amount());
  const auto spin = client.Ask("api/spins/spin", wheel);
  ASSERT_THAT(spin.Get<Tables::SpinResult>().Slots(), SizeIs(1));
  EXPECT_THAT(spin.Get<Tables::Rewards>().Collection(), SizeIs(1));
  EXPECT_NE(AmountOf(spin, gems), AmountOf(login, gems));
  EXPECT_GT(spin.Get<Tables::SpinResult>().JackPot(), first.JackPot());
  EXPECT_THAT(RefusalOf(client.Ask("api/spins/spin", {{"spin_id", "851"}, {"ntimes", "5"}})),
              HasSubstr("once"));
}

TEST_F(EventsTest, TheWinnerGetsTheWholeJackpot) {
  client.Start();
  const auto makeWheel = [this](bool hasJackpot) {
    const auto wheel = Base::Format(
        "{{Collection: [{{Id: 851, SpinCost: 100, JackPotPercentage: 50, "
        "SpinSlots: [{{IsJackPot: {1}, ItemId: {0}, Amount: 1, Chance: 1}}]}}]}}",
        settings.ItemGemsId(), hasJackpot ? "true" : "false");
    server->ReplaceTable("StaticSpins", WrittenBytes<Tables::StaticSpins>(wheel));
  };
  makeWheel(true);
  const auto left = [this] {
    return client.Ask("api/spins/spin", {{"spin_id", "851"}, {"ntimes", "1"}})
        .Get<Tables::SpinResult>()
        .JackPot();
  };
  const auto after = left();
  EXPECT_EQ(left(), after) << "the player's own payments were part of the jackpot that he won";

  // Another player wins the jackpot every seven hours.
  const auto state = [this] {
    return client.Ask("api/spins/jpstate", {{"spin_id", "851"}}).Get<Tables::SpinResult>();
  };
  constexpr std::int64_t kRound = 7 * 60 * 60;
  now += kRound - now % kRound - 1;
  const auto shown = state();
  EXPECT_NE(shown.JackPotLogs()[0]->PlayerId(), 0u) << "both last wins are the player's";
  EXPECT_NE(shown.JackPotLogs()[1]->PlayerId(), 0u);
  now += 1;
  const auto next = state();
  EXPECT_NE(next.JackPotLogs()[0]->PlayerId(), 0u)
      << "one of the player's wins is still among the last two";
  EXPECT_EQ(next.JackPotLogs()[1]->PlayerId(), 0u);
  EXPECT_NEAR(next.JackPotLogs()[1]->Amount(), shown.JackPot(), 1);

  makeWheel(false);
  const auto before = left();
  EXPECT_EQ(left(), before + 50);
  now += kRound - 1;
  const auto withOwnPart = state().JackPot();
  now += 1;
  EXPECT_NEAR(state().JackPotLogs()[1]->Amount(), withOwnPart, 1);
  left();
  EXPECT_NEAR(state().JackPotLogs()[1]->Amount(), withOwnPart, 1)
      << "later payments must not change the logged amount";
}

TEST(WheelTest, DrawsPrizesByTheirChances) {
  const auto spin = *Sample<Tables::StaticSpins>().Collection()[0];
  std::mt19937 random(1);
  constexpr int kDraws = 10000;
  std::vector<int> drawn(spin.SpinSlots().size());
  for (int i = 0; i < kDraws; ++i)
    ++drawn[DrawSlot(spin, random)];
  double all = 0;
  for (const auto& slot : spin.SpinSlots())
    all += slot.Chance();
  for (std::size_t i = 0; i < drawn.size(); ++i) {
    const double expected = (*spin.SpinSlots()[i]).Chance() / all;
    EXPECT_NEAR(drawn[i] / double{kDraws}, expected, 0.015) << "slot " << i;
  }
}

TEST_F(VeteranServerTest, AnArenaDayPaysForTheRankOnce) {
  client.Start();
  const TestClient::Parameters ask{{"type", "PvP"}};
  const auto answer = client.Ask("api/rankings/get", ask);
  const auto ladder = answer.Get<Tables::RankingLadder>();
  EXPECT_EQ(answer.Get<Tables::PlayerPvpRef>().PvpDay(), ladder.PvpDay())
      << "the client needs the player's record with the ranking";
  ASSERT_THAT(ladder.Ladder(), SizeIs(20)) << "a league has 20 places";
  EXPECT_EQ(ladder.MainLeague(), "Wooden1");
  std::vector<std::string> opponents;
  for (const auto& place : ladder.Ladder()) {
    EXPECT_GT(place.PvpDefPower(), 0u) << place.PlayerName().value();
    if (place.AId() != 0) opponents.push_back(std::to_string(place.AId()));
  }
  for (int i = 0; i < 10; ++i) {
    client.Begin("PvP", 1, {{"opponent_id", opponents[static_cast<std::size_t>(i)]}});
    EXPECT_THAT(client.End(true).All<Tables::Alert>(), IsEmpty());
  }
  const auto fight = [&](const std::string& id) {
    return client.Ask("api/campaign/battlebegin",
                      {{"type", "PvP"}, {"level_no", "1"}, {"team_no", "1"}, {"opponent_id", id}});
  };
  EXPECT_THAT(RefusalOf(fight(opponents[0])), HasSubstr("left the arena"));
  EXPECT_THAT(RefusalOf(fight("5")), HasSubstr("left the arena"));
  EXPECT_THAT(RefusalOf(fight(opponents[12])), HasSubstr("Not enough"));

  now += 15 * kDay;
  auto rewards = client.Start().All<Tables::PlayerAwaitingRewardRef>();
  std::erase_if(rewards, [](const auto& reward) { return reward.Type() != "PvP"; });
  ASSERT_THAT(rewards, SizeIs(1));
  EXPECT_LE(rewards[0].Place(), 5);
  EXPECT_EQ(rewards[0].SourceId(), ladder.PvpDay());
  const TestClient::Parameters claim{{"reward_id", std::to_string(rewards[0].Id())}};
  EXPECT_TRUE(client.Ask("api/rewards/claimawaiting", claim)
                  .Get<Tables::PlayerAwaitingRewardRef>()
                  .IsDeleted());
  EXPECT_THAT(RefusalOf(client.Ask("api/rewards/claimawaiting", claim)), HasSubstr("already"));
  EXPECT_EQ(client.Ask("api/rankings/get", ask).Get<Tables::RankingLadder>().MainLeague(),
            "Wooden2");
}

// Returns the days for which the answer has arena awards, each with its number of victories.
std::vector<std::pair<std::uint64_t, std::uint64_t>> ArenaAwards(const Received& answer) {
  std::vector<std::pair<std::uint64_t, std::uint64_t>> found;
  for (const auto& reward : answer.All<Tables::PlayerAwaitingRewardRef>())
    if (reward.Type() == "PvP" && !reward.IsDeleted())
      found.emplace_back(reward.SourceId(), reward.Score());
  return found;
}

// At midnight, the server can't know whether a fight still goes on or the player has left it.
TEST_F(VeteranServerTest, AFightCountsForTheDayOnWhichItBegan) {
  client.Start();
  now = NextDay(now) - 60;
  const auto ladder =
      client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
  client.Begin("PvP", 1, {{"opponent_id", std::to_string(ladder.Ladder()[0]->AId())}});
  now += 120;
  EXPECT_THAT(ArenaAwards(client.Ask("api/player/dailyrefresh")),
              testing::ElementsAre(testing::Pair(ladder.PvpDay(), 0U)));
  const auto won = client.End(true);
  EXPECT_EQ(won.Get<Tables::PlayerPvpRef>().PvpDay(), ladder.PvpDay());
  EXPECT_THAT(ArenaAwards(won), testing::ElementsAre(testing::Pair(ladder.PvpDay(), 1U)));
}

TEST_F(VeteranServerTest, AClockThatWasBehindNeitherSkipsNorRepeatsArenaAwards) {
  const auto win = [this] {
    client.Start();
    const auto ladder =
        client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
    client.Begin("PvP", 1, {{"opponent_id", std::to_string(ladder.Ladder()[0]->AId())}});
    client.End(true);
    return ladder.PvpDay();
  };
  const auto first = win();
  now += kDay;
  client.Start();
  now -= 3 * kDay;
  const auto behind = win();
  now += 4 * kDay;
  EXPECT_THAT(ArenaAwards(client.Start()),
              testing::UnorderedElementsAre(testing::Pair(first, 1U), testing::Pair(behind, 1U)));
}

std::vector<std::uint32_t> ItemsOf(const auto& reward) {
  std::vector<std::uint32_t> items;
  for (const auto& item : reward.RewardItems())
    items.insert(items.end(), {item.ItemId(), item.Amount()});
  return items;
}

std::vector<std::uint32_t> PromisedIn(const std::string& league, std::uint32_t rank) {
  for (const auto& row : Sample<Tables::StaticPvpLeagues>().Collection()) {
    if (Base::EnumText(row.Type()) != league) continue;
    for (const auto& range : row.Rewards())
      if (range.PlaceMin() <= rank && rank <= range.PlaceMax()) return ItemsOf(range);
  }
  return {};
}

// Returns the power of the player's strongest opponent, divided by the player's own power.
double BestOpponent(const Tables::RankingLadder& ladder) {
  double own = 0;
  double best = 0;
  for (const auto& place : ladder.Ladder()) {
    if (place.AId() == 0) own = place.PvpDefPower();
    if (place.AId() != 0) best = std::max<double>(best, place.PvpDefPower());
  }
  return best / own;
}

TEST_F(VeteranServerTest, VictoriesLeadToTheHighestLeagueAndDefeatsDownAgain) {
  std::vector<double> best;  // the result of `BestOpponent` for each day
  const auto playDay = [&](bool isWinning) {
    client.Start();
    const auto ladder =
        client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
    best.push_back(BestOpponent(ladder));
    int fights = isWinning ? 10 : 1;
    for (const auto& place : ladder.Ladder()) {
      if (place.AId() == 0 || fights-- == 0) continue;
      const auto fight = client.Begin("PvP", 1, {{"opponent_id", std::to_string(place.AId())}});
      for (const auto& hero : fight.Defenders())
        EXPECT_LE(hero.SkillLevel(), hero.SkillLevelMax()) << hero.HeroId();
      client.End(isWinning);
      if (fights == 0) break;
    }
    now += kDay;
    const std::string league(ladder.MainLeague().value_or(""));
    for (const auto& reward : client.Start().All<Tables::PlayerAwaitingRewardRef>()) {
      if (reward.Type() == "PvP" && reward.SourceId() == ladder.PvpDay()) {
        EXPECT_EQ(ItemsOf(reward), PromisedIn(league, reward.Place())) << league;
      }
    }
    return league;
  };
  std::string league;
  for (int day = 0; day < 16; ++day)
    league = playDay(true);
  EXPECT_EQ(league, "Diamond3") << "this is the highest league";
  EXPECT_GT(best[1], 0.9) << "the opponents are too weak for the player";
  EXPECT_GT(best.back(), best[1] * 1.15) << "the opponents don't get stronger";
  playDay(false);
  EXPECT_EQ(playDay(false), "Diamond2");
}

TEST_F(VeteranServerTest, TheAnnouncedExpeditionOpensTomorrow) {
  for (int day = 0; day < 6; ++day) {
    const auto next = client.Start().Get<Tables::FutureExpeditions>().Types()[0];
    now += kDay;
    EXPECT_EQ(client.Ask("api/player/dailyrefresh").Get<Tables::ActiveExpeditions>().Types()[0],
              next);
  }
}

TEST_F(VeteranServerTest, TicketsSkipWonStagesOfExpeditions) {
  const auto login = client.Start();
  const auto tickets = settings.ItemExpeditionSkipTicketId();
  const std::string open(Base::EnumText(login.Get<Tables::ActiveExpeditions>().Types()[0]));
  const auto skip = [&](int level) {
    return client.Ask("api/campaign/expeditionskip",
                      {{"type", open}, {"level_no", std::to_string(level)}, {"team_no", "1"}});
  };
  EXPECT_THAT(RefusalOf(skip(6)), HasSubstr("Win this stage"));
  const auto skipped = skip(5);
  EXPECT_EQ(AmountOf(skipped, tickets), AmountOf(login, tickets) - 1);
  EXPECT_FALSE(skipped.Get<Tables::Rewards>().Collection().empty());

  const auto buy = [&](int amount) {
    return client.Ask("api/campaign/expeditionskipticketbuy", {{"amount", std::to_string(amount)}});
  };
  EXPECT_EQ(AmountOf(buy(2), settings.ItemGemsId()),
            AmountOf(login, settings.ItemGemsId()) - 20 - 25);
  EXPECT_THAT(RefusalOf(buy(9)), HasSubstr("no more"));

  server->ReplaceTable("StaticLevels",
                       WrittenBytes<Tables::StaticLevels>(Base::Format(
                           "{{Collection: [{{Type: {0}, No: 5, ExpeditionRewardHero: 103, "
                           "ExpeditionRewardHeroAmount: 100}}]}}",
                           open)));
  EXPECT_THAT(skip(5).All<Tables::PlayerHeroRef>(), SizeIs(100))
      << "the rewards are given even if there is no room for the heroes";
}

TEST_F(VeteranServerTest, FloorsRefuseHeroesWhoseColourTheyLack) {
  const auto login = client.Start();
  const auto fight = [&](const char* isPreview) {
    return client.Ask(
        "api/campaign/battlebegin",
        {{"type", "GhostTower"}, {"level_no", "13"}, {"team_no", "1"}, {"is_preview", isPreview}});
  };
  EXPECT_THAT(fight("1").All<Tables::Alert>(), IsEmpty());
  EXPECT_THAT(RefusalOf(fight("0")), HasSubstr("Vessa"))
      << "the board has no tiles of this hero's colour";
  const auto heroes = login.All<Tables::PlayerHeroRef>();
  client.Ask("api/heroes/teamedit", {{"team_no", "1"}, {"slot1", std::to_string(heroes[0].Id())}});
  EXPECT_THAT(fight("0").All<Tables::Alert>(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Server
