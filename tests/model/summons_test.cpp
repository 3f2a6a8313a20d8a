#include "model/summons/summons.h"

#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/events.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/events/events.h"
#include "model/events/summon_event.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using enum SummonType;

struct SummonsTest : testing::Test, ModelServices {
  SummonsTest() {
    Store<Tables::StaticHeroes>("{Collection: [{Id: 3, Name: \"Ada\", StarsMin: 4}]}");
    Store<Tables::StaticLoots>(R"({Collection: [
        {Id: 1, Collection: [{HeroId: 3}]}, {Id: 2, Collection: [{HeroId: 3}, {HeroId: 3}]}]})");
    Store<Tables::StaticSummons>(R"({Collection: [
        {Id: 10, Type: Daily, Loot: 1, Name: "Old"}, {Id: 11, Type: Elemental, LootRed: 1,
         LootBlue: 2, BannerFileBlue: 77}, {Id: 12, Type: Epic, Loot: 1}, {Id: 13, Loot: 1},
        {Id: 14, Type: Daily, Loot: 1, Name: "Daily"}]})");
    Store<Tables::WorldState>(R"({ServerTimestamp: 1000, NextHeroOfTheMonth: 2000,
        HeroOfTheMonthId: 3, HeroOfTheMonthFile: 5, HeroOfTheMonthTitle: "Best"})");
    LogIn("{Id: 1, SummonColor: Blue, NextSummonColorTs: 1000, NextSummonDailyTs: 1500}");
  }
  PlayerSummonsCollection& Summons() { return Player.SummonsCollection(); }
  std::vector<SummonType> Types() {
    std::vector<SummonType> types;
    for (const auto& summon : Summons().AllSummons())
      types.push_back(summon->Type());
    return types;
  }
};

TEST_F(SummonsTest, AreListedWithTheirRewards) {
  ASSERT_THAT(Types(), ElementsAre(Monthly, Epic, Elemental, Daily));
  const auto summons = Summons().AllSummons();
  std::vector<std::string> titles;
  std::vector<SummonTimerType> timers;
  for (const auto& summon : summons) {
    titles.push_back(summon->Title() + "," + summon->Description());
    timers.push_back(summon->TimerType());
  }
  EXPECT_THAT(titles, ElementsAre("Ada,Best", ",", ",", "Daily,"));
  EXPECT_THAT(timers, ElementsAre(SummonTimerType::EndsIn, SummonTimerType::Inactive,
                                  SummonTimerType::Inactive, SummonTimerType::NextFree));
  EXPECT_EQ(summons[0]->MonthlyStars(), 4);
  EXPECT_EQ(summons[2]->ExampleHeroes().size(), 2U);
  EXPECT_EQ(summons[2]->ElementalBannerFileId(), 77U);
  EXPECT_EQ(summons[2]->GetElementalSummonFileId(Tables::HeroColor::None), 0U);

  // A new colour makes the elemental summon on the screen invalid.
  LogIn("{Id: 1, SummonColor: Red}");
  EXPECT_FALSE(Summons().CheckIsSlotDataValid(*summons[2]));
  EXPECT_TRUE(Summons().CheckIsSlotDataValid(*summons[3]));
  Receive<Tables::StaticSummons>("{Collection: [{Id: 14, Type: Daily, Currency1Price: 7}]}");
  EXPECT_EQ(summons[3]->Entity().Currency1Price(), 7U) << "the summon follows its new record";
}

TEST_F(SummonsTest, LeaveOutAMissingKindAndWaitForLoots) {
  Receive<Tables::StaticSummons>(
      "{Collection: [{Id: 14, Type: Daily, Loot: 9}, {Id: 12, Type: Epic, Loot: 1}]}");
  EXPECT_THAT(Types(), ElementsAre(Monthly, Epic, Daily));
  const auto before = Summons().AllSummons()[2];
  Receive<Tables::StaticLoots>(
      "{Collection: [{Id: 9, Collection: [{HeroId: 3}]}, {Id: 1, Collection: [{HeroId: 3}]}]}");
  const auto after = Summons().AllSummons()[2];
  EXPECT_EQ(after->ExampleHeroes().size(), 1U);
  EXPECT_EQ(Summons().AllSummons()[2], after);

  // The data of a new hero of the month may arrive later.
  Receive<Tables::WorldState>("{HeroOfTheMonthId: 4}");
  EXPECT_EQ(Summons().AllSummons()[0]->Title(), "");
  Receive<Tables::StaticHeroes>("{Collection: [{Id: 3}, {Id: 4, Name: \"Bo\"}]}");
  EXPECT_EQ(Summons().AllSummons()[0]->Title(), "Bo");
}

TEST_F(SummonsTest, KnowTheirEvent) {
  Store<Tables::GameSettings>("{EventsEnabled: 1}");
  Store<Tables::StaticEvents>("{Collection: [{Id: 6, Type: Summon, SummonId: 12, EndTs: 9000}]}");
  Notify();
  const auto before = Summons().AllSummons()[1];
  EXPECT_FALSE(before->EventData());
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 6}");
  const auto summon = Summons().AllSummons()[1];
  ASSERT_TRUE(summon->EventData());
  EXPECT_EQ(summon->EventData()->GetSummon(Services), summon);
  EXPECT_TRUE(summon->IsSameType(*before));
  EXPECT_FALSE(summon->IsSameAs(*before));
  Receive<Tables::GameSettings>("{EventsEnabled: 0}");
  EXPECT_FALSE(Summons().AllSummons()[1]->EventData());
}

TEST_F(SummonsTest, FollowChangesInTheNextFrameIfThereAreSubscribers) {
  struct Listener : Base::Living {
    void OnUpdated(const Ostrel::Core::EventArgs&) { ++Updates; }
    int Updates = 0;
  } listener;
  Summons().DataUpdatedEvent.SubscribeOnceAsWeak({&listener, &Listener::OnUpdated});
  const auto shown = Summons().AllSummons()[0];
  LogIn("{Id: 1, SummonColor: Red}");
  LogIn("{Id: 1, SummonColor: Green}");
  EXPECT_EQ(Summons().AllSummons()[0], shown);
  for (int frame = 0; frame < 3; ++frame)
    Runtime.Step(0.1);
  EXPECT_EQ(listener.Updates, 1);
  EXPECT_NE(Summons().AllSummons()[0], shown);

  LogIn("{Id: 1, SummonColor: Green, NextSummonDailyTs: 1005}");
  for (int second = 0; second < 9; ++second)
    Runtime.Step(1);
  EXPECT_EQ(listener.Updates, 3) << "the third update came when the daily summon became free";
}

// If the summons read their event before the login, the points that the player won earlier would be
// shown again after his first summon.
TEST(SummonsBeforeLoginTest, WaitForThePlayerBeforeTheyReadTheirEvent) {
  struct Listener : Base::Living {
    void OnUpdated(const Ostrel::Core::EventArgs&) {}
  } listener;
  ModelServices game;
  auto& summons = game.Player.SummonsCollection();
  summons.DataUpdatedEvent.SubscribeOnceAsWeak({&listener, &Listener::OnUpdated});
  game.Store<Tables::GameSettings>("{EventsEnabled: 1}");
  game.Store<Tables::WorldState>("{ServerTimestamp: 1000}");
  game.Store<Tables::StaticSummons>("{Collection: [{Id: 12, Type: Epic}]}");
  game.Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 6, Type: Summon, SummonId: 12, EndTs: 9000}]}");
  game.Runtime.Step(0.1);
  game.Runtime.Step(0.1);
  game.Store<Tables::PlayerEventRef>("{Id: 1, EventId: 6, Score: 11}");
  game.LogIn("{Id: 1}");
  game.Runtime.Step(0.1);
  game.Runtime.Step(0.1);
  const auto event = summons.AllSummons()[1]->EventData();
  ASSERT_TRUE(event);
  EXPECT_EQ(event->SavedProgress, 11U);
}

}  // namespace
}  // namespace Brannick::Model
