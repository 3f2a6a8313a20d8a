/*
 * Tests the tower screen: the floors listed around the player, the enemies on a card, the colours
 * barred from a floor and the chests paid with keys. The card and colour rules are also checked
 * directly, through EnemiesOnCard and ForbiddenColors. Chests need no tap to be claimed: new keys
 * make the client send a claim, the answer opens the rewards popup, and closing that popup lets
 * the next claim go out. The key tests follow this loop and stop it at different points.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_type.h"
#include "data/tables/player/inventory.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/level_grids.h"
#include "data/tables/static/levels.h"
#include "data/tables/static/quests.h"
#include "model/heroes/enemies_templates.h"
#include "model/levels/levels.h"
#include "screens/modes/tower_card.h"
#include "tests/screens/modes/mode_screen_test.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class TowerTest : public ModeScreenTest {
 protected:
  void OpenAt(int floor) {
    LogIn("{Id: 3, NoCampaign: 50, NoGhostTower: " + std::to_string(floor) + "}");
    Open(PanelType::TowerPanel);
    ASSERT_TRUE(Driver.RunUntilIdle());
  }
  // Returns the numbers of the floors in the list, from top to bottom.
  std::vector<int> Floors() {
    std::vector<int> floors;
    // A card's floor is the first number in its text. A card without a digit would make substr
    // throw, so each listed card must show a number.
    for (const std::string& card : Driver.ListOf("List/Content"))
      floors.push_back(std::stoi(card.substr(card.find_first_of("0123456789"))));
    return floors;
  }
};

TEST_F(TowerTest, ShowsTheFloorsAroundThePlayer) {
  // Forty floors are enough for the list to be cut at the bottom, to reach the top exactly and to
  // run past it.
  std::string levels;
  for (int i = 1; i <= 40; ++i)
    levels += "{Type: GhostTower, No: " + std::to_string(i) + "},";
  Receive<Tables::StaticLevels>("{Collection: [" + levels + "]}");
  OpenAt(12);
  // The list reaches five floors up and five down: 12 gives 17 to 7. At 3 it ends at floor 1, and
  // at 35 it just touches floor 40.
  EXPECT_THAT(Floors(), ElementsAre(17, 16, 15, 14, 13, 12, 11, 10, 9, 8, 7));
  EXPECT_TRUE(Driver.IsSeen("Fight")) << "the list starts at the player's floor";
  LogIn("{Id: 3, NoCampaign: 50, NoGhostTower: 3}");
  EXPECT_THAT(Floors(), ElementsAre(8, 7, 6, 5, 4, 3, 2, 1)) << "the list follows the player";
  LogIn("{Id: 3, NoCampaign: 50, NoGhostTower: 35}");
  EXPECT_THAT(Floors(), ElementsAre(40, 39, 38, 37, 36, 35, 34, 33, 32, 31, 30));
  // Floor 40 is in the list by now, but the end of the tower must not count as seen before the
  // player gets there.
  EXPECT_FALSE(Services.SeenBadges()->Data().SeenEndOfTowerLevels);
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  OpenAt(41);
  // Floor 41 has no level in the table. Its card announces that more is coming, and the five
  // floors below it are 40 to 36.
  EXPECT_THAT(Floors(), ElementsAre(41, 40, 39, 38, 37, 36));
  EXPECT_THAT(Driver.TextOf("List"), HasSubstr("Coming soon"));
  EXPECT_TRUE(Services.SeenBadges()->Data().SeenEndOfTowerLevels);
}

TEST_F(TowerTest, TheBossStandsLast) {
  Receive<Tables::StaticEnemies>(R"({Collection: [{Id: 1}, {Id: 2}, {Id: 3},
      {Id: 9, IsBoss: true}]})");
  // A card shows at most three enemies. Regular ones are repeated to fill it, so {1, 9} becomes 1,
  // 1, 9 and {2} becomes 2, 2, 2. A fourth enemy is dropped, but never the boss: {1, 9, 2, 3}
  // becomes 1, 2, 9. A boss alone isn't repeated, and no enemies give an empty card.
  const struct {
    std::vector<uint16_t> Fighting;
    std::vector<uint16_t> Shown;
  } cases[] = {{{1, 9, 2, 3}, {1, 2, 9}}, {{1, 9}, {1, 1, 9}}, {{1, 2, 3}, {1, 1, 2}},
               {{2}, {2, 2, 2}},          {{9}, {9}},          {{}, {}}};
  for (const auto& [fighting, expected] : cases) {
    Enemies enemies;
    for (const uint16_t id : fighting)
      enemies.push_back(DataRoot.EnemiesTemplates().GetOrDefault(id, true));
    std::vector<uint16_t> shown;
    for (const auto& enemy : EnemiesOnCard(enemies))
      shown.push_back(enemy->Data().Id());
    EXPECT_EQ(shown, expected);
  }
}

TEST_F(TowerTest, SomeColorsCantFightOnAFloor) {
  Receive<Tables::StaticLevelTiles>(
      "{Collection: [{Id: 1, TileCode: \"CI;Red\"}, {Id: 2, TileCode: \"CI;Blue\"}]}");
  // The level leads to grid 5, whose generator 4 can drop tiles 1 and 2, red and blue. No other
  // tile can appear on this floor, so the three remaining colours are forbidden.
  Receive<Tables::StaticLevelGrids>(R"({Collection: [{Id: 5, SizeX: 2, SizeY: 1,
      Generators: [{Id: 4, Tiles: [1, 2], Weights: [1, 1]}],
      Tiles: [{GeneratorId: 4, Layer1LevelTileEntityId: 1},
              {GeneratorId: 4, Layer1LevelTileEntityId: 2}]}]})");
  Receive<Tables::StaticLevels>("{Collection: [{Type: GhostTower, No: 1, LevelGridId: 5}]}");
  using enum Core::Battle::ElementColor;
  const auto level = DataRoot.Levels().TryGetLevel(Tables::LevelType::GhostTower, 1);
  EXPECT_THAT(ForbiddenColors(*level, DataRoot, Items), ElementsAre(Green, Yellow, Purple));
  OpenAt(1);
  // One entry for each of the three forbidden colours found above.
  EXPECT_EQ(Driver.ListOf("Current/Forbidden/Colors/Grid/Row").size(), 3U);
  Driver.Picture("tower_colors.png");
  EXPECT_TRUE(Driver.Tap("TowerLevelColorRestrictionGridCollectionSlot[0]/Hint"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Driver.Dump(), testing::HasSubstr("no tiles of this colour"));
}

// RequiredPoints are running totals, not prices: 10 keys reach the first chest, and 25 reach both
// the second and the third. The equal totals test a step of zero keys.
class TowerKeysTest : public TowerTest {
 protected:
  TowerKeysTest() {
    Receive<Tables::StaticLevels>("{Collection: [{Type: GhostTower, No: 1}]}");
    Receive<Tables::StaticMilestones>(R"({Collection: [
        {Id: 1, No: 1, Type: TowerKey, RequiredPoints: 10, RewardItems: [{ItemId: 2, Amount: 1}]},
        {Id: 2, No: 2, Type: TowerKey, RequiredPoints: 25, RewardItems: [{ItemId: 2, Amount: 1}]},
        {Id: 3, No: 3, Type: TowerKey, RequiredPoints: 25, RewardItems: [{ItemId: 2, Amount: 1}]}
    ]})");
  }
  void HaveKeys(int amount) {
    Receive<Tables::PlayerItemRef>("{Id: 1, ItemTpl: 20, Amount: " + std::to_string(amount) + "}");
  }
  // TakenBits has one bit for each chest, the lowest for the first: 1 means that the first is
  // taken, 3 the first two, 7 all three. The rewards must not be empty, because the test waits for
  // their popup.
  void ServerHasPaid(int bits) {
    using Answers = AnsweringCommunicator;
    Server.On("api/items/collectmilestone",
              {Answers::Written<Tables::PlayerMilestoneRef>(
                   "{Id: 1, Type: TowerKey, TakenBits: " + std::to_string(bits) + "}"),
               Answers::Written<Tables::Rewards>("{Collection: [{ItemRefId: 1, Amount: 1}]}")});
  }
};

TEST_F(TowerKeysTest, ChestsAreClaimedOneAfterTheOther) {
  OpenAt(1);
  EXPECT_EQ(Driver.TextOf("Keys/Track/Text"), "0 / 10");
  HaveKeys(27);
  // With 27 keys all three chests are due at once, yet the claims go out one by one. Each round
  // expects one claim that is already waiting, sent by HaveKeys in the first round and by closing
  // the popup in the later ones.
  for (const int bits : {1, 3, 7}) {
    EXPECT_FALSE(Driver.IsSeen("AllTaken/Sign")) << bits;
    ServerHasPaid(bits);
    EXPECT_THAT(Server.TakeRequests(), testing::SizeIs(1)) << bits;
    Server.AnswerAll();
    ASSERT_TRUE(Driver.RunUntil([this] { return Screens().IsVisible(PanelType::RewardsPopup); }));
    ASSERT_TRUE(Driver.RunUntilIdle());
    // The next chest is due already, but its claim has to wait until the player has closed the
    // popup.
    EXPECT_THAT(Server.TakeRequests(), IsEmpty());
    EXPECT_TRUE(Driver.Tap("Collect"));
    ASSERT_TRUE(Driver.RunUntilIdle());
  }
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  // The track counts from the previous chest: 27 - 25 = 2 keys collected, and 25 - 25 = 0 needed
  // for the last chest. A division by this step would be a division by zero.
  EXPECT_EQ(Driver.TextOf("Keys/Track/Text"), "2 / 0")
      << "both chests cost the same number of keys";
  EXPECT_TRUE(Driver.IsSeen("AllTaken/Sign"));
}

TEST_F(TowerKeysTest, ChestsWaitWhileAnotherScreenHidesTheTower) {
  OpenAt(1);
  Open(PanelType::Portal);
  ASSERT_TRUE(Driver.RunUntilIdle());
  Server.TakeRequests();
  // 12 keys are enough for the first chest, so the missing request is due to the portal in front
  // and not to a lack of keys. Going back to the tower sends the claim.
  HaveKeys(12);
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  Driver.PressBack();
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(), testing::SizeIs(1));
}

TEST_F(TowerKeysTest, ARefusedChestWaitsForMoreKeys) {
  Server.Refuse("api/items/collectmilestone");
  OpenAt(1);
  HaveKeys(12);
  EXPECT_THAT(Server.TakeRequests(), testing::SizeIs(1));
  Server.AnswerAll();
  // A change of another item also updates the inventory. It must not repeat the refused claim, or
  // the client would ask again with every reward. One more key, as below, does repeat it.
  Receive<Tables::PlayerItemRef>("{Id: 2, ItemTpl: 2, Amount: 5}");
  ASSERT_TRUE(Driver.RunUntilIdle());
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  HaveKeys(13);
  EXPECT_THAT(Server.TakeRequests(), testing::SizeIs(1));
  Server.On("api/items/collectmilestone");  // the server agrees, but gives nothing
  Server.AnswerAll();
  // The answer didn't mark the chest as taken. If the client claimed again at once, it would go on
  // asking for the same chest forever.
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
  // If the server refuses to open the first chest, the next one is still claimed.
  Server.On("api/items/collectmilestone",
            {Server.Written<Tables::PlayerMilestoneRef>("{Id: 1, Type: TowerKey, TakenBits: 1}")});
  // 25 keys also reach the second chest. One claim leaves with the keys and the other after the
  // answer, which makes two. The reply holds no rewards, so no tap on Collect is needed in
  // between.
  HaveKeys(25);
  Server.AnswerAll();
  EXPECT_THAT(Server.TakeRequests(), testing::SizeIs(2));
}

}  // namespace
}  // namespace Brannick::Ui
