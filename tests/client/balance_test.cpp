// The balance of the sample game, tested by a simulated player who plays for a month.
#include <gmock/gmock.h>

#include <map>

#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "model/player/current_player.h"
#include "tests/support/application/simulated_player.h"

namespace {

using Brannick::Tables::LevelType;

constexpr int kNever = 1'000'000;

class BalanceTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(Game.Start()); }

  // Returns after how many minutes of play `what` first happened, or `kNever`.
  static int FirstTime(const SimulatedPlayer& player, const std::string& what) {
    const auto found = player.FirstTimes().find(what);
    return found == player.FirstTimes().end() ? kNever : found->second / 60;
  }

  RunningGame Game{{.SteadyStart = SimulatedPlayer::kMorning}};
};

// During these levels, nothing tells the player yet that heroes can be trained.
TEST_F(BalanceTest, TheFirstLevelsNeedNoTraining) {
  SimulatedPlayer player(Game);
  constexpr int kTries = 20;
  for (uint16_t level = 1; level <= 8; ++level)
    EXPECT_GE(player.TryOut(LevelType::Campaign, level, kTries), kTries - 2) << level;
}

// The player is lucky in one week and unlucky in another, so the limits are wide.
TEST_F(BalanceTest, ProgressInAMonthIsNeitherStuckNorTooFast) {
  SimulatedPlayer player(Game);
  player.PlayDay();
  for (const char* const deed : {"summon", "team level", "won in Campaign"})
    EXPECT_LE(FirstTime(player, deed), 15) << deed;
  EXPECT_GE(FirstTime(player, "out of energy"), 40);
  EXPECT_GT(player.LevelNo(LevelType::Campaign), 10) << "the player must get past the first boss";
  EXPECT_LT(player.LevelNo(LevelType::Campaign), 25);
  for (const char* const deed : {"event First Lights", "mission", "lost in Campaign"})
    EXPECT_LT(FirstTime(player, deed), kNever) << deed;

  std::map<uint16_t, SimulatedPlayer::Flow> items;
  int daysWithoutLevel = 0;
  for (int day = 2; day <= 7; ++day) {
    player.PlayDay();
    const auto fights = player.Today().Fights.find(LevelType::Campaign);
    daysWithoutLevel += fights == player.Today().Fights.end() || fights->second.Won == 0;
    for (const auto& [item, flow] : player.Today().Items) {
      items[item].Earned += flow.Earned;
      items[item].Spent += flow.Spent;
    }
  }
  EXPECT_LE(daysWithoutLevel, 3) << "the player is stuck in the campaign";
  EXPECT_GT(player.LevelNo(LevelType::Campaign), 18);
  EXPECT_LT(Game.Services()->DataRoot()->CurrentPlayer().Get().NoCampaignReward(), 60)
      << "the player has won the whole campaign";
  const auto& settings = Game.Services()->DataRoot()->GameSettings();
  for (const uint16_t item :
       {settings.ItemGoldId(), settings.ItemElixirId(), settings.ItemGemsId()}) {
    EXPECT_GT(2 * items[item].Spent, items[item].Earned) << item << " piles up";
  }
  for (const char* const deed :
       {"ascension", "skill level", "shop", "arena's shop", "mail", "quest", "mission's reward",
        "ranking's reward", "hours of work", "won in GhostTower", "won in PvP", "won in Event",
        "won in EventBestScore", "event Wheel of Plenty", "event Heroes Wanted",
        "event The Gathering"}) {
    EXPECT_LT(FirstTime(player, deed), kNever) << deed;
  }

  constexpr int kLastLevel = 60;
  constexpr int kLastFloor = 40;
  int standstill = 0;  // days in a row without a new campaign level
  std::map<uint16_t, int> dryDays;
  SimulatedPlayer::Battles arena;
  int milestones = 0;
  for (int day = 8; day <= 30; ++day) {
    const int level = player.LevelNo(LevelType::Campaign);
    player.PlayDay();
    const auto& today = player.Today();
    standstill = player.LevelNo(LevelType::Campaign) > level ? 0 : standstill + 1;
    if (level < kLastLevel) {
      EXPECT_LE(standstill, 5) << "at level " << level << ", day " << day;
    }
    for (const uint16_t item :
         {settings.ItemGoldId(), settings.ItemElixirId(), settings.ItemGemsId()}) {
      const auto flow = today.Items.find(item);
      const bool hasCome = flow != today.Items.end() && flow->second.Earned > 0;
      dryDays[item] = hasCome ? 0 : dryDays[item] + 1;
      EXPECT_LE(dryDays[item], 1) << item << " has run dry, day " << day;
      if (hasCome) items[item].Earned += flow->second.Earned;
      if (flow != today.Items.end()) items[item].Spent += flow->second.Spent;
    }
    if (const auto fights = today.Fights.find(LevelType::PvP); fights != today.Fights.end()) {
      arena.Won += fights->second.Won;
      arena.Lost += fights->second.Lost;
    }
    if (day > 23) milestones += today.Milestones;
    if (day == 21) {
      EXPECT_LE(player.LevelNo(LevelType::GhostTower), kLastFloor)
          << "the player has finished the tower";
    }
  }
  EXPECT_GT(player.LevelNo(LevelType::Campaign), 45);
  EXPECT_GT(player.FreePlaces(), 0) << "no room for new heroes";
  EXPECT_GT(arena.Won, arena.Lost);
  EXPECT_GT(arena.Lost, 0) << "the player wins every arena battle";
  EXPECT_GT(milestones, 7) << "the player no longer reaches milestones of events";
  for (const auto& [item, days] : dryDays)
    EXPECT_GT(2 * items[item].Spent, items[item].Earned) << item << " piles up";
  EXPECT_THAT(player.Refusals(), testing::IsEmpty());
}

}  // namespace
