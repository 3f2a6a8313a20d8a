// The setup and the end of battles, and changes to teams, battle items and messages.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "data/tables/catalogue.h"
#include "server/calendar.h"
#include "tests/server/server_test.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

std::string WavesOf(const Tables::BattleSetup& setup) {
  std::string text;
  for (const auto& enemy : setup.Defenders())
    text += std::to_string(enemy.Wave()) + ":" + std::to_string(enemy.EnemyId()) + "@" +
            std::to_string(enemy.PosX()) + "+" + std::to_string(enemy.Width()) + " ";
  return text;
}

TEST_F(ServerTest, SetsUpBothSidesOfABattle) {
  client.Start();
  const auto setup = client.Begin("Campaign", 1);
  const auto hero = *setup.Attackers()[0];
  EXPECT_EQ(hero.Name(), "Odrun");
  EXPECT_EQ(hero.PosX(), 1);
  EXPECT_EQ(hero.Atk(), 120u);
  EXPECT_EQ(hero.Mana(), 85);
  EXPECT_EQ(hero.SkillId(), 301);
  EXPECT_EQ(hero.SkillLevelMax(), 10);
  EXPECT_EQ(setup.Attackers().size(), 5u);
  EXPECT_EQ(setup.AttackersItems().size(), 2u);
  EXPECT_EQ(setup.Params()->PlayerAttackLinearCoeff(), 150);

  EXPECT_EQ(WavesOf(setup), "2:202@0+7 1:201@0+7 0:231@3+4 0:201@0+7 ");
  const auto wolf = *setup.Defenders()[1];
  EXPECT_EQ(wolf.Name(), "Grey wolf");
  EXPECT_EQ(wolf.Hp(), 209u);
  EXPECT_NE(wolf.Class(), Tables::HeroClass::None);

  // Players may look at levels that they haven't reached.
  const TestClient::Parameters preview{{"is_preview", "1"}};
  const auto bosses = client.Begin("Campaign", 10, preview);
  EXPECT_EQ(WavesOf(bosses), "2:210@4+4 2:205@2+6 2:221@0+8 1:210@0+8 0:205@0+8 ");
  EXPECT_GT(bosses.Defenders()[2]->Hp(), 2 * bosses.Defenders()[0]->Hp());
  EXPECT_EQ(WavesOf(client.Begin("BossHunt", 1, preview)), "0:223@0+7 ");
  const auto hidden = client.Begin("Campaign", 16, preview);
  EXPECT_TRUE(hidden.Defenders()[0]->IsObstacle());
  EXPECT_EQ(hidden.Defenders()[0]->PosY(), 0);
  EXPECT_GT(hidden.Defenders()[3]->PosY(), 0);
  EXPECT_EQ(client.Begin("Campaign", 9, preview).Params()->Gravity(), 0)
      << "this level has its own gravity rule";

  const auto goals = client.Begin("TestingBlast", 1);
  EXPECT_THAT(goals.Defenders(), IsEmpty());
  EXPECT_EQ(goals.Params()->GameController(), 1);
  EXPECT_THAT(goals.Params()->GoalItemsCount(), ElementsAre(12, 12));
}

TEST_F(ServerTest, ALoneEnemyOfTheFirstLevelsCoversTheWholeBoard) {
  client.Start();
  for (int level = 1; level <= 5; ++level) {
    std::set<int> waves;
    const auto setup = client.Begin("Campaign", level, {{"is_preview", "1"}});
    for (const auto& enemy : setup.Defenders()) {
      if (enemy.IsObstacle()) continue;
      EXPECT_EQ(enemy.Width(), 7) << level;
      EXPECT_TRUE(waves.insert(enemy.Wave()).second) << level;
    }
    EXPECT_THAT(waves, SizeIs(3)) << level;
  }
}

TEST_F(ServerTest, ConsecutiveWavesDiffer) {
  client.Start();
  for (int level = 1; level <= 60; ++level) {
    std::map<int, std::multiset<int>> waves;
    std::set<int> withSomebody;
    const auto setup = client.Begin("Campaign", level, {{"is_preview", "1"}});
    for (const auto& enemy : setup.Defenders()) {
      waves[enemy.Wave()].insert(enemy.EnemyId());
      if (!enemy.IsObstacle()) withSomebody.insert(enemy.Wave());
    }
    EXPECT_THAT(withSomebody, SizeIs(3)) << level;
    EXPECT_NE(waves[0], waves[1]) << level;
    EXPECT_NE(waves[1], waves[2]) << level;
  }
}

// The tower's card shows only one enemy, who returns as a ghost again and again.
TEST_F(ServerTest, AFloorOfTheTowerHasOneKindOfEnemy) {
  client.Start();
  for (int floor = 1; floor <= 40; ++floor) {
    std::set<int> kinds;
    const auto setup = client.Begin("GhostTower", floor, {{"is_preview", "1"}});
    for (const auto& enemy : setup.Defenders())
      kinds.insert(enemy.EnemyId());
    EXPECT_THAT(kinds, SizeIs(1)) << floor;
  }
}

TEST_F(VeteranServerTest, TheTowerPaysAsManyKeysAsItsCardPromises) {
  client.Start();
  client.Begin("GhostTower", 17);
  const auto won = client.End(true, {{"destroyed_grid_items", "30,1"}});
  EXPECT_EQ(won.Get<Tables::Rewards>().Collection()[0]->Amount(), 5u)
      << "the ghost drops four keys, and one was on the board";
}

TEST_F(VeteranServerTest, OnlyBattlesThatCanBringHeroesAskForRoom) {
  client.Start();
  const auto ladder =
      client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
  const std::string opponent = std::to_string(ladder.Ladder()[1]->AId());
  for (const auto& [type, level, bringsHeroes] :
       std::vector<std::tuple<std::string, int, bool>>{{"PvP", 1, false},
                                                       {"GhostTower", 1, false},
                                                       {"Campaign", 1, false},
                                                       {"ExpeditionHeroShards", 5, true}}) {
    const auto setup = client.Begin(type, level, {{"is_preview", "1"}, {"opponent_id", opponent}});
    EXPECT_EQ(setup.Params()->DisableFullDeckPopup(), !bringsHeroes) << type;
  }
}

TEST_F(VeteranServerTest, AHeroPromisedByALevelNeedsNoRoom) {
  client.Start();
  const TestClient::Parameters ten{{"summon_id", "602"}, {"ntimes", "10"}, {"currency_id", "11"}};
  client.Ask("api/heroes/summon", ten);
  ASSERT_TRUE(client.Ask("api/heroes/summon", ten).Get<Tables::Alert>().Msg())
      << "the player has no room for more heroes";
  client.Begin("Campaign", 24);
  EXPECT_THAT(client.End(true).All<Tables::PlayerHeroRef>(), SizeIs(1));
}

TEST_F(ServerTest, ArenaOpponentsAreWeakerOnTheFirstDay) {
  client.Start();
  const auto strongest = [this] {
    const auto ladder =
        client.Ask("api/rankings/get", {{"type", "PvP"}}).Get<Tables::RankingLadder>();
    std::uint32_t power = 0;
    for (const auto& position : ladder.Ladder())
      if (position.AId() != 0) power = std::max(power, position.PvpDefPower());
    return power;
  };
  const std::uint32_t first = strongest();
  now += 24 * 60 * 60;
  client.Start();
  EXPECT_GT(strongest(), first * 5 / 4);
}

TEST_F(ServerTest, TheArenaRankingIsFinalBeforeTheDayEnds) {
  client.Start();
  now = NextDay(now) - 1;
  const auto ranking = client.Ask("api/rankings/get", {{"type", "PvP"}});
  const auto ladder = ranking.Get<Tables::RankingLadder>();
  EXPECT_EQ(ladder.Ladder()[0]->Score(), 12u)
      << "the best player has already won all fights of the day";
}

TEST_F(ServerTest, AnArenaOpponentIsTheSameInRankingPreviewAndFight) {
  client.Start();
  const auto ranking = client.Ask("api/rankings/get", {{"type", "PvP"}});
  const auto ladder = ranking.Get<Tables::RankingLadder>();
  EXPECT_EQ(ladder.PvpDay(), client.Ask("api/player/void").Get<Tables::WorldState>().PvpDay());
  const auto best = *ladder.Ladder()[0];
  const std::string id = std::to_string(best.AId());
  const auto preview = client.Ask("api/pvp/preview", {{"opponent_id", id}});
  EXPECT_EQ(preview.Get<Tables::BattleSetup>().DefendersName(), best.PlayerName());
  const auto fight = client.Begin("PvP", 1, {{"opponent_id", id}});
  EXPECT_EQ(fight.DefendersName(), best.PlayerName());
  std::uint32_t power = 0;
  for (const auto& hero : fight.Defenders())
    power += hero.Power();
  EXPECT_EQ(power, best.PvpDefPower());
  const auto won = client.End(true);
  EXPECT_THAT(won.Get<Tables::PlayerPvpRef>().Defeated(), ElementsAre(best.AId()));
  EXPECT_EQ(AmountOf(won, Sample<Tables::GameSettings>().PvpMedalItemId()), 1u);
  EXPECT_THAT(won.Get<Tables::Rewards>().Collection(), IsEmpty())
      << "the client shows the medal itself";
}

TEST_F(ServerTest, AVictoryIsRewardedOnce) {
  client.Start();
  client.Begin("Campaign", 1);
  const auto& settings = Sample<Tables::GameSettings>();
  const auto won = client.End(true);
  EXPECT_EQ(won.Get<Tables::Player>().NoCampaign(), 2);
  EXPECT_EQ(AmountOf(won, settings.ItemExpId()), 13u);
  EXPECT_GE(AmountOf(won, settings.ItemGoldId()), 1055u);
  const auto rewards = won.Get<Tables::Rewards>().Collection();
  EXPECT_GE(rewards.size(), 3u);

  // If an answer is lost, the client sends its request again and must get the same answer.
  EXPECT_EQ(client.AskAgain().Body, won.Body);
  const auto login = client.Start();
  EXPECT_EQ(login.Get<Tables::Player>().NoCampaign(), 2);
  EXPECT_EQ(AmountOf(login, settings.ItemGoldId()), AmountOf(won, settings.ItemGoldId()));

  const auto refused = client.End(true);
  EXPECT_EQ(refused.Get<Tables::Alert>().Type(), Tables::AlertType::Generic);
  EXPECT_THAT(refused.All<Tables::Player>(), IsEmpty());
}

// Some of these victories bring a chest with an item that the level gives, too.
TEST_F(ServerTest, AVictoryListsEachItemOnce) {
  for (const std::uint32_t seed : {1, 2, 3, 4, 5, 6, 7, 8}) {
    options.Seed = seed;
    Restart(true);
    client.Start();
    for (int level = 1; level <= 8; ++level) {
      client.Begin("Campaign", level);
      std::set<std::uint64_t> items;
      for (const auto& entry : client.End(true).Get<Tables::Rewards>().Collection())
        EXPECT_TRUE(entry.ItemRefId() == 0 || items.insert(entry.ItemRefId()).second) << level;
    }
  }
}

TEST_F(VeteranServerTest, WinningTheCampaignBringsOneLetter) {
  std::vector<int> letters;
  int level = client.Start().Get<Tables::Player>().NoCampaign();
  for (int i = 0; i < 40; ++i) {
    now += 20 * 60;  // to refill the energy
    client.Begin("Campaign", level);
    const auto won = client.End(true);
    if (!won.All<Tables::UnreadMessages>().empty()) letters.push_back(level);
    level = won.Get<Tables::Player>().NoCampaign();
  }
  EXPECT_THAT(letters, ElementsAre(60));
}

TEST_F(ServerTest, FightsNeedEnergyATeamAndAReachedLevel) {
  const auto login = client.Start();
  const auto refusal = [&](const char* type, int level, const TestClient::Parameters& more = {}) {
    TestClient::Parameters all{{"type", type}, {"level_no", std::to_string(level)}};
    all.insert(all.end(), more.begin(), more.end());
    if (more.empty()) all.emplace_back("team_no", "1");
    return client.Ask("api/campaign/battlebegin", all).Get<Tables::Alert>().Msg().value_or("");
  };
  EXPECT_THAT(refusal("Campaign", 2), HasSubstr("got that far"));
  client.Ask("api/heroes/teamedit", {{"team_no", "3"}});
  EXPECT_THAT(refusal("Campaign", 1, {{"team_no", "3"}}), HasSubstr("empty"));
  int closed = 0;
  for (const char* const type : {"ExpeditionElixir", "ExpeditionGem", "ExpeditionGold",
                                 "ExpeditionBattleItems", "ExpeditionHeroShards"}) {
    closed += refusal(type, 1) == "This expedition has ended.";
  }
  EXPECT_EQ(closed, 4) << "only one expedition is open each day";
  int fights = 0;
  while (fights < 100 && refusal("Campaign", 1).empty())
    ++fights;
  EXPECT_EQ(fights, 50 - 3);
  EXPECT_THAT(refusal("Campaign", 1), HasSubstr("energy"));
}

TEST_F(ServerTest, ItemsAndRevivesInAFightCostOnceAndAtOnce) {
  const auto login = client.Start();
  const auto gems = Sample<Tables::GameSettings>().ItemGemsId();
  std::uint64_t bomb = 0;
  for (const auto& item : login.All<Tables::PlayerItemRef>()) {
    if (item.Set1Pos() == 2) bomb = item.Id();  // the player has 3 of these bombs
  }
  const TestClient::Parameters use{{"item", std::to_string(bomb)}};
  const auto isRefused = [](const Received& answer) { return answer.Get<Tables::Alert>().Msg(); };
  EXPECT_TRUE(isRefused(client.Ask("api/campaign/battleitemuse", use)));
  EXPECT_TRUE(isRefused(client.Ask("api/campaign/revive")));
  client.Begin("Campaign", 1);
  EXPECT_EQ(client.Ask("api/campaign/battleitemuse", use).Get<Tables::PlayerItemRef>().Amount(),
            2u);

  EXPECT_TRUE(isRefused(client.End(true, {{"revives", "1"}})));
  const auto first = client.Ask("api/campaign/revive");
  EXPECT_EQ(AmountOf(first, gems), 160u);
  EXPECT_EQ(first.Get<Tables::NextReviveCost>().Cost(), 80u);
  EXPECT_EQ(AmountOf(client.Ask("api/campaign/revive"), gems), 80u);
  EXPECT_TRUE(isRefused(client.Ask("api/campaign/revive")))
      << "the player can't pay for the third revive";
  const auto end = client.End(true, {{"revives", "2"}, {"items", std::to_string(bomb) + ",2"}});
  for (const auto& item : end.All<Tables::PlayerItemRef>()) {
    if (item.Id() == bomb) {
      EXPECT_EQ(item.Amount(), 1u);
    }
  }
  client.Begin("Campaign", 2);
  EXPECT_EQ(client.Ask("api/campaign/battleitemuse", use).Get<Tables::PlayerItemRef>().Amount(),
            0u);
  EXPECT_TRUE(isRefused(client.Ask("api/campaign/battleitemuse", use)))
      << "the player has no such item left";
}

TEST_F(ServerTest, TheFightIsTheSameAsItsPreview) {
  client.Start();
  const TestClient::Parameters preview{{"is_preview", "1"}};
  const auto seed = client.Begin("Campaign", 1, preview).Seed();
  EXPECT_EQ(client.Begin("Campaign", 1, preview).Seed(), seed);
  EXPECT_EQ(client.Begin("Campaign", 1).Seed(), seed);
  EXPECT_NE(client.Begin("Campaign", 1, preview).Seed(), seed)
      << "the next battle has another seed";
}

TEST_F(ServerTest, ForgedReportsDontEndABattle) {
  const auto login = client.Start();
  std::uint64_t bomb = 0;
  for (const auto& item : login.All<Tables::PlayerItemRef>()) {
    if (item.Set1Pos() == 2) bomb = item.Id();
  }
  client.Begin("Campaign", 1);
  for (const TestClient::Parameters& forged :
       {TestClient::Parameters{{"h_moves_no", "0123456789abcdef"}},
        TestClient::Parameters{{"result", "deadbeef"}},
        TestClient::Parameters{{"level_no", "2"}}}) {
    const auto refused = client.End(true, forged);
    EXPECT_TRUE(refused.Get<Tables::Alert>().Msg()) << forged[0].first;
    EXPECT_THAT(refused.All<Tables::Player>(), IsEmpty()) << forged[0].first;
  }
  const auto lost = client.End(false, {{"items", std::to_string(bomb) + ",2"}});
  EXPECT_THAT(lost.All<Tables::Rewards>(), IsEmpty());
  EXPECT_EQ(lost.Get<Tables::PlayerItemRef>().Id(), bomb);
  EXPECT_EQ(lost.Get<Tables::PlayerItemRef>().Amount(), 1u);
}

TEST_F(ServerTest, EventsOpenWithTheCampaignAndCountBattles) {
  // The ids of the current rounds, by event. Each new round of an event gets another id.
  std::map<int, std::string> ids;
  std::set<std::uint32_t> events;
  const auto eventsOf = [&](const Received& answer) {
    for (const auto& event : answer.All<Tables::PlayerEventRef>()) {
      events.insert(event.EventId() % 1000);
      ids[event.EventId() % 1000] = std::to_string(event.EventId());
    }
    return events;
  };
  EXPECT_THAT(eventsOf(client.Start()), ElementsAre(803, 805, 806));
  for (int level = 1; level < 4; ++level) {
    client.Begin("Campaign", level);
    eventsOf(client.End(true));
  }
  EXPECT_THAT(events, ElementsAre(801, 802, 803, 804, 805, 806));
  EXPECT_THAT(client.Ask("api/events/getevents").All<Tables::PlayerEventRef>(), IsEmpty())
      << "only changed events are sent";

  client.Begin("EventBestScore", 1, {{"event_id", ids[804]}});
  const auto won = client.End(true);
  const auto details = won.Get<Tables::BattleBestScoreDetails>();
  EXPECT_EQ(details.Health(), 800u);
  const auto event = won.Get<Tables::PlayerEventRef>();
  EXPECT_EQ(event.LevelNo(), 2);
  EXPECT_EQ(event.Score(), details.Win() + details.Time() + details.Moves() + details.Health());
  EXPECT_EQ(won.Get<Tables::PlayerLevelRef>().BestScore(), event.Score());

  const TestClient::Parameters fight{
      {"type", "Event"}, {"level_no", "1"}, {"event_id", ids[801]}, {"team_no", "1"}};
  EXPECT_THAT(client.Ask("api/campaign/battlebegin", fight).Get<Tables::Alert>().Msg().value_or(""),
              HasSubstr("can’t take part"));
  const auto heroes = client.Ask("api/player/init").All<Tables::PlayerHeroRef>();
  client.Ask("api/heroes/teamedit", {{"team_no", "2"}, {"slot1", std::to_string(heroes[0].Id())}});
  client.Begin("Event", 1, {{"event_id", ids[801]}, {"team_no", "2"}});
  const auto lanterns = client.End(true, {{"destroyed_grid_items", "1,40,31,3"}});
  EXPECT_EQ(lanterns.Get<Tables::PlayerEventRef>().Score(), 13u);
  EXPECT_EQ(AmountOf(lanterns, 31), 13u);
  std::vector<std::uint32_t> told;
  for (const auto& reward : lanterns.Get<Tables::Rewards>().Collection())
    told.push_back(reward.Amount());
  EXPECT_THAT(told, UnorderedElementsAre(50u, 10u)) << "the client shows the keys itself";
}

TEST_F(ServerTest, ItemsThatRanOutKeepTheirSlot) {
  std::map<int, std::string> places;
  for (const auto& item : client.Start().All<Tables::PlayerItemRef>())
    places[item.Set1Pos()] = std::to_string(item.Id());
  client.Begin("Campaign", 1);
  for (int i = 0; i < 3; ++i)
    client.Ask("api/campaign/battleitemuse", {{"item", places[2]}});
  const auto placesIn = [&](const Received& answer) {
    std::map<std::string, int> now;
    for (const auto& item : answer.All<Tables::PlayerItemRef>())
      now[std::to_string(item.Id())] = item.Set1Pos();
    return now;
  };
  using testing::Contains;
  using testing::Pair;
  EXPECT_THAT(placesIn(client.Ask("api/items/selectbattleset", {{"set_no", "1"}})),
              ElementsAre(Pair(places[1], 0)))
      << "this set doesn't show the item, so it keeps its slot";
  EXPECT_THAT(
      placesIn(client.Ask("api/items/selectbattleset", {{"set_no", "1"}, {"slot2", places[1]}})),
      Contains(Pair(places[2], 0)))
      << "another item has taken its slot";
}

TEST_F(ServerTest, TeamsAndBattleItemsAreEdited) {
  const auto heroes = client.Start().All<Tables::PlayerHeroRef>();
  client.Ask("api/heroes/teamedit", {{"team_no", "2"},
                                     {"slot1", std::to_string(heroes[3].Id())},
                                     {"slot2", "0"},
                                     {"slot3", std::to_string(heroes[0].Id())}});
  const auto teamOf = [this](const char* number) {
    std::vector<std::pair<int, int>> team;
    for (const auto& hero : client.Begin("Campaign", 1, {{"team_no", number}}).Attackers())
      team.emplace_back(hero.PosX(), hero.HeroId());
    return team;
  };
  const auto own =
      ElementsAre(std::pair(1, heroes[3].HeroTpl()), std::pair(3, heroes[0].HeroTpl()));
  EXPECT_THAT(teamOf("2"), own);
  client.Ask("api/heroes/teamedit", {{"team_no", "1"}, {"slot1", std::to_string(heroes[1].Id())}});
  EXPECT_THAT(teamOf("3"), ElementsAre(std::pair(1, heroes[1].HeroTpl())))
      << "a team that was never edited follows the first one";
  EXPECT_THAT(teamOf("2"), own);

  client.Ask("api/heroes/teamedit", {{"team_no", "3"}});
  client.Ask("api/heroes/teamedit", {{"team_no", "1"}, {"slot1", std::to_string(heroes[2].Id())}});
  EXPECT_THAT(teamOf("3"), ElementsAre(std::pair(1, heroes[2].HeroTpl())))
      << "a team that only lacks excluded heroes still follows the first one";

  const auto idOf = [&](std::size_t hero) { return std::to_string(heroes[hero].Id()); };
  client.Ask("api/heroes/teamedit",
             {{"team_no", "1"}, {"slot1", idOf(0)}, {"slot2", idOf(1)}, {"slot3", idOf(2)}});
  client.Ask("api/heroes/teamedit", {{"team_no", "3"}, {"slot2", idOf(3)}, {"slot4", idOf(2)}});
  client.Begin("GhostTower", 1, {{"team_no", "3"}, {"is_preview", "1"}});
  EXPECT_THAT(teamOf("3"),
              ElementsAre(std::pair(1, heroes[0].HeroTpl()), std::pair(2, heroes[3].HeroTpl()),
                          std::pair(4, heroes[2].HeroTpl())))
      << "heroes excluded from one battle are back in the next";

  client.Ask("api/items/selectbattleset", {{"set_no", "1"}});
  EXPECT_THAT(client.Begin("Campaign", 1).AttackersItems(), IsEmpty());
  EXPECT_EQ(client.Ask("api/heroes/teamdefenceset", {{"team_no", "3"}})
                .Get<Tables::Player>()
                .DefenceTeamNo(),
            3);
  EXPECT_TRUE(
      client.Ask("api/heroes/teamdefenceset", {{"team_no", "11"}}).Get<Tables::Alert>().Msg());
}

TEST_F(ServerTest, MessagesAreReadCollectedAndDeleted) {
  client.Start();
  const auto messages = client.Ask("api/messages/getmessages").All<Tables::PlayerMessageRef>();
  ASSERT_THAT(messages, SizeIs(4));
  const std::string id = std::to_string(messages[0].Id());
  const auto collected =
      client.Ask("api/messages/collect", {{"message_id", id}, {"mark_as_read", "True"}});
  EXPECT_EQ(AmountOf(collected, Sample<Tables::GameSettings>().ItemGoldId()), 1500u);
  EXPECT_EQ(collected.Get<Tables::Rewards>().Collection().size(), 2u);
  EXPECT_EQ(collected.Get<Tables::UnreadMessages>().Count(), 3);
  EXPECT_THAT(
      client.Ask("api/messages/collect", {{"message_id", "0"}}).Get<Tables::Rewards>().Collection(),
      IsEmpty());
  client.Ask("api/messages/delete", {{"message_id", id}});
  EXPECT_THAT(client.Ask("api/messages/getmessages").All<Tables::PlayerMessageRef>(), SizeIs(3));
}

}  // namespace
}  // namespace Brannick::Server
