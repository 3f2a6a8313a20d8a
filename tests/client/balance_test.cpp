// What the sample game promises its players, shown by somebody who plays it for a week.
#include <gmock/gmock.h>

#include <algorithm>

#include "data/root/data_root.h"
#include "data/tables/static/game_settings.h"
#include "tests/support/application/simulated_player.h"

namespace {

using Brannick::Tables::LevelType;

constexpr int kNever = 1'000'000;

class BalanceTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(Game.Start()); }

  // In minutes that he has played.
  static int FirstTime(const SimulatedPlayer& player, const std::string& what) {
    const auto found = player.FirstTimes().find(what);
    return found == player.FirstTimes().end() ? kNever : found->second / 60;
  }

  RunningGame Game{{.SteadyStart = SimulatedPlayer::kMorning}};
};

TEST_F(BalanceTest, AWeekIsNeitherStuckNorRushed) {
  SimulatedPlayer player(Game);
  const auto& settings = Game.Services()->DataRoot()->GameSettings();
  int daysWithoutLevel = 0;
  for (int day = 1; day <= 7; ++day) {
    SCOPED_TRACE(day);
    const uint16_t before = player.LevelNo(LevelType::Campaign);
    player.PlayDay();
    daysWithoutLevel = player.LevelNo(LevelType::Campaign) > before ? 0 : daysWithoutLevel + 1;
    EXPECT_LE(daysWithoutLevel, 2);
    // Nothing is missing for a day, and nothing is left over for days.
    for (const uint16_t item : {settings.ItemGoldId(), settings.ItemElixirId()}) {
      const auto& flow = player.Today().Items.at(item);
      EXPECT_GT(flow.Spent, 0) << item;
      EXPECT_LT(player.Amount(item), 3 * flow.Earned) << item;
    }
    if (day > 1) continue;
    for (const char* const deed : {"summon", "team level", "won in Campaign"})
      EXPECT_LE(FirstTime(player, deed), 15) << deed;
    EXPECT_GE(FirstTime(player, "out of energy"), 40);
    EXPECT_GT(player.LevelNo(LevelType::Campaign), 10) << "the first boss";
    EXPECT_LT(player.LevelNo(LevelType::Campaign), 20);
    for (const char* const deed : {"event First Lights", "mission", "lost in Campaign"})
      EXPECT_LT(FirstTime(player, deed), kNever) << deed;
  }
  for (const char* const deed :
       {"ascension", "skill level", "shop", "arena's shop", "mail", "quest", "mission's reward",
        "ranking's reward", "hours of work", "won in GhostTower", "won in PvP", "won in Event",
        "won in EventBestScore", "event Wheel of Plenty", "event Heroes Wanted",
        "event The Gathering"}) {
    EXPECT_LT(FirstTime(player, deed), kNever) << deed;
  }
  EXPECT_THAT(player.Refusals(), testing::IsEmpty());
}

}  // namespace
