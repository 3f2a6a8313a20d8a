#include "model/events/rankings.h"

#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "model/events/arena.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum Tables::PvpLeague;

struct RankingsTest : testing::Test, ModelServices {
  RankingsTest() { LogIn("{Id: 5}"); }

  RankingsCache& Rankings() { return DataRoot.RankingsCache(); }

  static constexpr int32_t NoRanking = -100;
  std::vector<int32_t> Positions;
  RankingsCache::OnFinish OnFinish = [this](const auto& ranking) {
    Positions.push_back(ranking ? ranking->CurrentPlayerPosition() : NoRanking);
  };
};

TEST_F(RankingsTest, AreKeptByEventAndLeague) {
  const RankingsCache::Key key{Tables::RankingType::Event, 7, 2};
  const auto answerWith = [this](const std::string& ladder) {
    Server.On("api/rankings/get",
              {AnsweringCommunicator::Written<Tables::RankingLadder>(
                  "{Type: Event, EventId: 7, League: 2, Ladder: [" + ladder + "]}")});
  };
  answerWith("{PlayerId: 4, Score: 9}, {PlayerId: 5}, {PlayerId: 6}");
  Rankings().GetRanking(key, Services, OnFinish, false);
  EXPECT_THAT(Positions, IsEmpty());
  Rankings().GetRanking(key, Services, OnFinish, true);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(),
              ElementsAre(testing::EndsWith("type=Event&event_id=7&league=2")));
  EXPECT_THAT(Positions, ElementsAre(2));

  const auto ranking = Rankings().GetRanking(key);
  ASSERT_TRUE(ranking);
  EXPECT_EQ(Rankings().GetRanking({Tables::RankingType::Event, 7}), nullptr);
  EXPECT_TRUE(ranking->IsPlayerOnSecondPosition());
  EXPECT_FALSE(ranking->IsPlayerOnLastPosition());
  EXPECT_EQ(ranking->GetPositionAroundPlayer(-1), ranking->GetFirstPosition());
  EXPECT_EQ(ranking->GetPositionAroundPlayer(5), nullptr);
  EXPECT_EQ(ranking->PvpLeague(), Tables::PvpLeague::None);

  // The callback gets the known ranking at once. Later it gets the server's answer in the same
  // object.
  const auto first = ranking->GetFirstPosition();
  answerWith("{PlayerId: 4, Score: 9}, {PlayerId: 6}");
  Rankings().GetRanking(key, Services, OnFinish, true);
  Server.AnswerAll();
  EXPECT_THAT(Positions, ElementsAre(2, 2, -1));
  EXPECT_EQ(ranking->PositionsCount(), 2);
  EXPECT_EQ(ranking->GetPositionAroundPlayer(0), nullptr);
  EXPECT_TRUE(ranking->GetFirstPosition()->IsSame(first.get()));
  EXPECT_FALSE(ranking->GetSecondPosition()->IsSame(first.get()));

  Server.On("api/rankings/get");
  Rankings().ClearRanking(key);
  Rankings().GetRanking(key, Services, OnFinish, true);
  Server.AnswerAll();
  EXPECT_THAT(Positions, ElementsAre(2, 2, -1, NoRanking))
      << "each caller gets an answer, even without a ranking";
}

TEST_F(RankingsTest, OfTheArenaAlwaysComeFromTheServer) {
  Server.On("api/rankings/get",
            {AnsweringCommunicator::Written<Tables::RankingLadder>(
                "{Type: PvP, MainLeague: \"Gold2\", PvpDay: 3, Ladder: [{AId: -8}]}")});
  for (int i = 0; i < 2; ++i)
    Rankings().GetRanking({Tables::RankingType::PvP}, Services, OnFinish, true);
  Server.AnswerAll();
  EXPECT_THAT(Positions, ElementsAre(-1, -1));
  const auto ranking = Rankings().UpdateCache(DataRoot.RankingLadder());
  EXPECT_EQ(ranking->PvpLeague(), Gold2);
  EXPECT_EQ(ranking->GetFirstPosition()->PvPId(), -8);
}

TEST_F(RankingsTest, LeaguesAreOrdered) {
  Receive<Tables::StaticPvpLeagues>(R"({Collection: [
      {Id: 1, Type: Bronze1, HeaderId: 11, Rewards: [{PlaceMin: 2, PlaceMax: 10, Promotion: true,
           RewardItems: [{ItemId: 2, Amount: 3}], RewardHeroes: [5, 9, 5]},
          {PlaceMin: 11}, {PlaceMax: 5}, {PlaceMin: 1, PlaceMax: 1, Promotion: true,
           Degradation: true}, {PlaceMin: 11, PlaceMax: 20, Degradation: true}]},
      {Id: 2, Type: Wooden1, HeaderId: 12}, {Id: 3, Type: Silver1, HeaderId: 13}]})");
  PvpLeagueTemplatesCache& leagues = DataRoot.PvpLeagueTemplatesCache();
  const auto league = leagues.GetOrDefault(Bronze1, true);
  EXPECT_EQ(league->PreviousLeague()->Type(), Wooden1);
  EXPECT_EQ(league->NextLeague()->Type(), Silver1);
  EXPECT_EQ(league->NextLeague()->NextLeague(), nullptr);
  EXPECT_EQ(league->PreviousLeague()->PreviousLeague(), nullptr);
  EXPECT_EQ(leagues.GetOrDefault(Gold1, true)->NextLeague(), nullptr);
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Warning: Could not find PvP league template | PvP league type: Gold1"));

  EXPECT_EQ(league->GetRewardsForPlace(10)->PlaceMin(), 2);
  EXPECT_FALSE(league->GetRewardsForPlace(21));
  const auto first = RewardsRankingSlotData::ForRange(league, 0);
  EXPECT_TRUE(first.IsTopInLeague());
  EXPECT_EQ(first.ModifiedLeagueImageId(), std::nullopt);
  const auto second = RewardsRankingSlotData::ForPlace(league, 7);
  EXPECT_EQ(second.ModifiedLeagueImageId(), 13U);
  EXPECT_EQ(second.Rewards(), (std::vector<RewardEntrySlot>{{.ItemTemplateId = 2, .Amount = 3},
                                                            {.HeroTemplateId = 5, .Amount = 2},
                                                            {.HeroTemplateId = 9, .Amount = 1}}));
  EXPECT_EQ(RewardsRankingSlotData::ForRange(league, 2).ModifiedLeagueImageId(), 12U);
  EXPECT_THAT(RewardsRankingSlotData::ForRange(league, 3).Rewards(), IsEmpty());
}

TEST_F(RankingsTest, ArenaDaysListDefeatedOpponents) {
  Receive<Tables::PlayerPvpRef>("{Id: 1, PvpDay: 4, Defeated: [8, -9]}");
  const auto day = DataRoot.PlayerPvpDataCache().GetOrDefault(4);
  EXPECT_TRUE(day->IsPlayerUnranked());
  EXPECT_TRUE(day->IsEnemyDefeated(-9));
  EXPECT_FALSE(day->IsEnemyDefeated(9));
  EXPECT_EQ(DataRoot.PlayerPvpDataCache().GetOrDefault(5), nullptr);
}

}  // namespace
}  // namespace Brannick::Model
