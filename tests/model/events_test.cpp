/*
 * Feeds event tables into the model and checks what its caches make of them: which events are
 * listed, which data each kind carries, and how progress, energy and wheel results change. An
 * event combines a static record with the player's own record, joined by EventId, and the two may
 * arrive in either order. Time comes from a clock that stands still unless a test moves it, so
 * limits can be tested to the second. Several tests hold on to an object while new tables arrive,
 * since the caches update some objects in place.
 */
#include "model/events/events.h"

#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "model/events/collect_heroes_event.h"
#include "model/events/events_progress.h"
#include "model/events/fight_events.h"
#include "model/events/spins.h"
#include "model/events/summon_event.h"
#include "model/heroes/heroes_inventory.h"
#include "model/levels/level.h"
#include "tests/support/model/model_services.h"
#include "tests/support/model/still_clock.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct EventsTest : testing::Test, ModelServices {
  // Events are switched on here because the cache stays empty without this setting.
  EventsTest() { Receive<Tables::GameSettings>("{EventsEnabled: 1}"); }

  EventsCache& Events() { return DataRoot.EventsCache(); }
  template <class Kind>
  std::shared_ptr<Kind> Data(uint64_t id) {
    // Gives null if the data is of another kind. The event itself has to exist, since GetEvent
    // returns null for an unknown id.
    return std::dynamic_pointer_cast<Kind>(Events().GetEvent(id)->Data());
  }
  static std::vector<uint64_t> Ids(const EventsCache::List& events) {
    std::vector<uint64_t> ids;
    for (const auto& event : events)
      ids.push_back(event->Id());
    return ids;
  }

  StillClock Clock{400};
};

TEST_F(EventsTest, AreListedWhileTheyRun) {
  // The player is at campaign level 5, between the limits of 4 and 6 used below.
  LogIn("{Id: 1, NoCampaign: 5}");
  // The time is 400. Event 1 starts exactly now and counts as running, while event 2 ends exactly
  // now and doesn't. Events 5 to 7 need level 6, and events 7 and 8 allow at most level 4.
  Store<Tables::StaticEvents>(R"({Collection: [
      {Id: 1, StartTs: 400, EndTs: 500}, {Id: 2, StartTs: 100, EndTs: 400},
      {Id: 3, EndTs: 450}, {Id: 4, EndTs: 900},
      {Id: 5, EndTs: 900, ReqMinCampaignLevel: 6, WelcomePopupId: 7},
      {Id: 6, EndTs: 900, ReqMinCampaignLevel: 6},
      {Id: 7, EndTs: 900, ReqMinCampaignLevel: 6, ReqMaxCampaignLevel: 4, WelcomePopupId: 7},
      {Id: 8, EndTs: 900, ReqMaxCampaignLevel: 4}, {Id: 9, EndTs: 900, NewbieFixedOrder: 1}]})");
  // Only events 1 to 3 get a record of the player. Event 4 runs as well, but is found only by the
  // query for events without one.
  Store<Tables::PlayerEventRef>("{Id: 1, EventId: 1}");
  Store<Tables::PlayerEventRef>("{Id: 2, EventId: 2}");
  Store<Tables::PlayerEventRef>("{Id: 3, EventId: 3}");
  Notify();
  EXPECT_THAT(Ids(Events().GetAllActive(&Clock)), ElementsAre(1, 3));
  // Without a clock the time isn't checked, so the ended event 2 is listed again.
  EXPECT_THAT(Ids(Events().GetAllActive(nullptr)), ElementsAre(1, 2, 3));
  // Event 5 is shown before its level is reached because it has a welcome popup. Event 6 has none,
  // and event 7 has one but its upper limit is already passed.
  EXPECT_THAT(Ids(Events().GetAllEventsToShow(&Clock)), ElementsAre(1, 3, 5));
  EXPECT_THAT(Ids(Events().GetAllActiveWithoutReference(&Clock, false)), ElementsAre(4));
  // The flag adds events for new players, here event 9.
  EXPECT_THAT(Ids(Events().GetAllActiveWithoutReference(&Clock, true)), ElementsAre(4, 9));
  // Event 3 ends at 450, before event 1 at 500.
  EXPECT_EQ(Events().GetEventThatWillBeOverSoon(&Clock)->Id(), 3U);

  // An event for new players hides all others, and starts when the player starts it.
  Receive<Tables::PlayerEventRef>("{Id: 4, EventId: 9, StartedTs: 300}");
  // The player has started the event, but its record has no duration yet, so it isn't active.
  EXPECT_FALSE(Events().IsNewbieEventActive(&Clock));
  Receive<Tables::StaticEvents>(
      "{Collection: [{Id: 9, StartTs: 800, EndTs: 900, NewbieFixedOrder: 1, Duration: 48}]}");
  // The duration is in hours and counts from the player's own start: 300 + 48 * 3600 = 173100. The
  // record's StartTs of 800 and EndTs of 900 play no part, so the event is shown at 400.
  EXPECT_EQ(Events().GetEvent(9)->EndTs(), 300 + 48 * 3600);
  EXPECT_THAT(Ids(Events().GetAllEventsToShow(&Clock)), ElementsAre(9));

  // Settings without EventsEnabled switch the events off, and the lookups then return null or an
  // empty list.
  Receive<Tables::GameSettings>("{}");
  EXPECT_EQ(Events().GetEvent(9), nullptr);
  EXPECT_THAT(Events().GetAllEventsToShow(&Clock), IsEmpty());
  EXPECT_EQ(Events().GetEventThatWillBeOverSoon(&Clock), nullptr);
}

TEST_F(EventsTest, KeepTheOrderInWhichTheyFirstArrived) {
  LogIn("{Id: 1}");
  Receive<Tables::StaticEvents>("{Collection: [{Id: 1001, EndTs: 900}, {Id: 1002, EndTs: 900}]}");
  // The player's record for 2001 arrives before the event itself, which must not be listed until
  // its static record is there.
  for (const char* const id : {"1001", "1002", "2001"})
    Receive<Tables::PlayerEventRef>(std::string("{Id: ") + id + ", EventId: " + id + "}");
  EXPECT_THAT(Ids(Events().GetAllEventsToShow(&Clock)), ElementsAre(1001, 1002));
  // 1001 is missing here but stays listed. 2001 comes first in this table, yet it is placed behind
  // 1002, which was known before.
  Receive<Tables::StaticEvents>("{Collection: [{Id: 2001, EndTs: 900}, {Id: 1002, EndTs: 900}]}");
  EXPECT_THAT(Ids(Events().GetAllEventsToShow(&Clock)), ElementsAre(1001, 1002, 2001));
}

TEST_F(EventsTest, HaveTheDataOfTheirKind) {
  // Event 6 has no type. It still gets a data object, but with an unknown panel and no components.
  Receive<Tables::StaticEvents>(R"({Collection: [
      {Id: 1, Type: Fight}, {Id: 2, Type: Spin, SpinId: 4}, {Id: 3, Type: Summon},
      {Id: 4, Type: BestScore, NewbieFixedOrder: 1}, {Id: 5, Type: CollectHero}, {Id: 6}]})");
  std::vector<PanelType> panels;
  for (const auto& [id, event] : Events().Data())
    panels.push_back(event->Data()->PanelType());
  EXPECT_THAT(panels, ElementsAre(PanelType::BattleEventPanel, PanelType::SpinEventPanel,
                                  PanelType::SummonEventPanel, PanelType::BestScoreEventPanel,
                                  PanelType::CollectHeroesEventPanel, PanelType::Unknown));
  EXPECT_EQ(Data<FightEventDataBase>(1)->LevelType(), Tables::LevelType::Event);
  // A best score event is a fight event too, and NewbieFixedOrder gives it a level type of its
  // own.
  EXPECT_EQ(Data<FightEventDataBase>(4)->LevelType(), Tables::LevelType::NewbieEventBestScore);
  EXPECT_TRUE(Events().GetEvent(1)->GetComponent<EventMilestonesData>());
  EXPECT_TRUE(Events().GetEvent(5)->GetComponent<EventHomeBadgeData>());
  EXPECT_FALSE(Events().GetEvent(6)->GetComponent<EventDataComponent>());

  // Built by hand, without any tables behind it. It must still answer: its end of 0 is before 400,
  // and it has no components.
  PlayerEvent ended;
  ended.CustomEndTs = 0;
  EXPECT_FALSE(ended.IsActive(&Clock));
  EXPECT_FALSE(ended.GetComponent<EventDataComponent>());

  // The spin is looked up again at each call. The same data object returns null first and finds
  // the wheel once its table has arrived.
  const auto spin = Data<SpinEventData>(2);
  EXPECT_EQ(spin->Spin(), nullptr);
  Receive<Tables::StaticSpins>("{Collection: [{Id: 4, SpinSlots: [{ItemId: 1}, {ItemId: 2}]}]}");
  EXPECT_EQ(spin->Spin()->Rewards().size(), 2U);
}

TEST_F(EventsTest, ProgressKeepsTheValuesBeforeTheLastChange) {
  struct Shown {
    uint64_t Previous;
    uint64_t Current;
    int32_t Position;
    bool operator==(const Shown&) const = default;
  };
  // Asks the cache each time instead of keeping the object, because reading the progress is part
  // of what is tested.
  const auto progress = [this] { return DataRoot.EventsProgressCache().GetEventProgress(7); };
  const auto shown = [&] {
    return Shown{progress()->PreviousScore(), progress()->CurrentScore(),
                 progress()->LastPlayerRankingPosition()};
  };
  LogIn("{Id: 5}");
  // The first record has nothing before it, so the previous score equals the current one.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, LeagueIndex: 2, Score: 120}");
  EXPECT_EQ(shown(), (Shown{120, 120, PlayerEventProgress::kNoRanking}));

  const RankingsCache::Key key{Tables::RankingType::Event, 7, 2};
  // The player's id is 5, which is second in the ladder, so the position is 1, counted from 0.
  Receive<Tables::RankingLadder>(
      "{Type: Event, EventId: 7, League: 2, Ladder: [{PlayerId: 4}, {PlayerId: 5}]}");
  EXPECT_TRUE(DataRoot.RankingsCache().GetRanking(key));
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, LeagueIndex: 2, Score: 150}");
  // The position comes from the ladder that was known before this update. The update itself drops
  // that ladder from the cache, so the position has to be taken first.
  EXPECT_EQ(shown(), (Shown{120, 150, 1}));
  EXPECT_FALSE(DataRoot.RankingsCache().GetRanking(key));

  // If the progress is read while a change is still being announced, the change only counts once.
  struct Reader : Base::Living {};
  // Exists only to own the subscription below, which doesn't keep it alive. It has to stay in
  // scope until the announcement.
  Reader reader;
  const auto read = [&](const Data::DataUpdatedEventArgs&) { progress(); };
  DataRoot.DataNeedsUpdateEvent.SubscribeOnceAsWeak({&reader, read});
  // The ladder is sent again since the last update dropped it. Otherwise no position would be left
  // to remember.
  Receive<Tables::RankingLadder>(
      "{Type: Event, EventId: 7, League: 2, Ladder: [{PlayerId: 4}, {PlayerId: 5}]}");
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, LeagueIndex: 2, Score: 170}");
  EXPECT_EQ(shown(), (Shown{150, 170, 1}));

  // The previous values are always those before the last update from the server, even if this
  // update changed nothing.
  Receive<Tables::PlayerEventRef>("{Id: 1, EventId: 7, LeagueIndex: 2, Score: 170}");
  EXPECT_EQ(shown(), (Shown{170, 170, PlayerEventProgress::kNoRanking}));
  // If the server has sent several records for the same event, the last one counts.
  Receive<Tables::PlayerEventRef>("{Id: 3, EventId: 7, CollectHeroScores: [2, 5]}");
  // Scores are looked up by number. Numbers without a score, here 0 and 3, give 0.
  EXPECT_EQ(progress()->GetCollectHeroesScore(2), 5);
  EXPECT_EQ(progress()->GetCollectHeroesScore(0), 0);
  EXPECT_EQ(progress()->GetCollectHeroesScore(3), 0);
}

TEST_F(EventsTest, AllowOnlySomeHeroes) {
  Store<Tables::StaticHeroes>(R"({Collection: [{Id: 1, Color: Red, Class: Tank},
      {Id: 2, Color: Blue, Class: Healer}, {Id: 3, Color: Green, Class: Attacker}]})");
  for (const char* const hero :
       {"{Id: 1, HeroTpl: 1}", "{Id: 2, HeroTpl: 2}", "{Id: 3, HeroTpl: 3}", "{Id: 4, HeroTpl: 4}"})
    Store<Tables::PlayerHeroRef>(hero);
  Store<Tables::StaticEvents>(R"({Collection: [{Id: 1, Type: Fight, AllowRedHeroes: true,
      AllowBlueHeroes: true, DenyTankClass: true}]})");
  Notify();
  const auto event = Data<FightEventDataBase>(1);
  // The first entry is for an empty slot, which isn't allowed.
  std::vector<bool> allowed = {event->IsBattleHeroAllowed(nullptr)};
  for (const auto& [id, hero] : DataRoot.HeroesInventory().Data())
    allowed.push_back(event->IsBattleHeroAllowed(hero.get()));
  // Hero 1 has an allowed color but is a tank, hero 2 is allowed, hero 3 is green, and hero 4
  // refers to a static hero that doesn't exist.
  EXPECT_THAT(allowed, ElementsAre(false, false, true, false, false));

  std::vector<std::string> requirements;
  for (const auto& [color, denied] : event->GetBattleRequirements())
    requirements.push_back(Base::EnumText(color) + " " + Base::EnumText(denied));
  // Each requirement is either an allowed color or a denied class, and the unused half reads NULL.
  EXPECT_THAT(requirements, ElementsAre("Red NULL", "Blue NULL", "NULL Tank"));
}

TEST_F(EventsTest, EnergyGrowsWithTime) {
  Store<Tables::StaticEvents>(R"({Collection: [{Id: 1, Type: BestScore, EnergyItemId: 9,
      EnergyAtStart: 10, EnergyIncrease: 2, EnergyIncreasePeriod: 10}]})");
  Notify();
  const auto event = Data<BestScoreEventData>(1);
  // Without a record of the player, the highest level is 1. It follows LevelNo later on.
  EXPECT_EQ(event->MaxLevelNo(), 1);
  // Rewrites the same item and event records each time, so no call depends on what an earlier one
  // has left.
  const auto energy = [&](int64_t now, int owned, int64_t lastGain = 1000) {
    Clock.Now = now;
    Store<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 9, Amount: " + std::to_string(owned) + "}");
    Store<Tables::PlayerEventRef>(
        "{Id: 1, EventId: 1, LevelNo: 3, LastEnergyGainTs: " + std::to_string(lastGain) + "}");
    Notify();
    const auto [increased, last, next] = event->EnergyIncreaseData->Calculate(&Clock);
    return std::vector<int64_t>{increased, last, next};
  };
  // Since 1000, three whole steps of 300 seconds have passed, each worth 2 energy. That gives 6, a
  // last gain at 1900 and the next one at 2200.
  EXPECT_THAT(energy(2000, 3), ElementsAre(6, 1900, 2200));
  // The limit is 10, so only 1 more fits. Less than a full step is used, so the last gain stays at
  // 1000.
  EXPECT_THAT(energy(2000, 9), ElementsAre(1, 1000, 1300));
  // Nothing is gained at the limit, and the next line shows the same if no gain has ever been
  // recorded. Both times are 0 then.
  EXPECT_THAT(energy(2000, 10), ElementsAre(0, 0, 0));
  EXPECT_THAT(energy(2000, 3, 0), ElementsAre(0, 0, 0));
  // If the clock shows a time before the last gain, no energy is gained.
  EXPECT_THAT(energy(500, 3), ElementsAre(0, 1000, 1300));
  Receive<Tables::GameSettings>("{EventsEnabled: 1, EventEnergyVer2: 1}");
  // With the newer rules, a step takes 600 seconds. Two of them fit into the 1300 seconds since
  // 1000, for 2 energy in all.
  EXPECT_THAT(energy(2300, 3), ElementsAre(2, 2200, 2800));

  EXPECT_EQ(event->MaxLevelNo(), 3);
  // HasEnoughCurrency gets the services, not the test's clock, so the server's time has to be
  // moved to 2300 as well.
  Receive<Tables::WorldState>("{ServerTimestamp: 2300}");
  Level level;
  level.UpdateData(DataRoot, Written<Tables::StaticLevelEntity>("{EnergyCost: 5}"));
  // The energy gained since the last record counts: 3 owned and 2 gained pay for 5, but not for 6.
  EXPECT_TRUE(event->HasEnoughCurrency(Services, level));
  level.UpdateData(DataRoot, Written<Tables::StaticLevelEntity>("{EnergyCost: 6}"));
  EXPECT_FALSE(event->HasEnoughCurrency(Services, level));
}

TEST_F(EventsTest, WheelsKeepTheirLastResult) {
  SpinsResultCache& results = DataRoot.SpinsResultCache();
  // The wheel can be asked for before a result has arrived. A jackpot marked as seen by then is
  // cleared by the first result.
  results.GetSpinResult(4)->LastSeenJackpotWon = Written<Tables::JackPotLog>("{}");
  Receive<Tables::SpinResult>("{Id: 4, JackPot: 10, JackPotLogs: [{Amount: 1}, {Amount: 2}]}");
  const auto result = results.GetSpinResult(4);
  EXPECT_FALSE(result->LastSeenJackpotWon);
  result->LastSeenJackpotWon = result->Logs()[1];
  // A result for another wheel in between must not touch wheel 4.
  Receive<Tables::SpinResult>("{Id: 5, JackPot: 30}");
  Receive<Tables::SpinResult>("{Id: 4, JackPot: 20, JackPotLogs: [{Amount: 3}]}");
  // The later result updates the same object in place, so whoever holds it sees the new jackpot.
  EXPECT_EQ(results.GetSpinResult(4), result);
  EXPECT_EQ(result->Jackpot(), 20U);
  EXPECT_EQ(result->Logs().size(), 1U);
  // The logs were replaced, but the last seen jackpot is kept even though it is no longer among
  // them.
  EXPECT_EQ(result->LastSeenJackpotWon->Amount(), 2U);
}

}  // namespace
}  // namespace Brannick::Model
