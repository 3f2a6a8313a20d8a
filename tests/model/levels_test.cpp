/*
 * Checks what the level models derive from the static tables and the player's progress: order,
 * state, rewards, tiers, open expeditions and dialogues. The fixture stores its tables first and
 * then logs in a player who stands at campaign level 12 and gold expedition 5. Tests then replace
 * a table or log in again and ask the same objects once more, to see that they follow. Levels
 * connect the parts, as they refer to loots, items and tiers by id.
 */
#include <gmock/gmock.h>

#include "data/tables/player/player.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/items.h"
#include "model/heroes/enemies_templates.h"
#include "model/items/item_template.h"
#include "model/levels/dialogues.h"
#include "model/levels/expeditions.h"
#include "model/levels/level_tiers.h"
#include "model/levels/levels.h"
#include "model/player/player_records.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using Tables::LevelType;
using testing::ElementsAre;
using testing::Pair;

// The campaign levels and the tiers are stored out of order on purpose, so that sorting shows.
// Tier 4 has no levels. Hero 9 and item 8 have no records, yet they can still be named as rewards.
struct LevelsTest : testing::Test, ModelServices {
  LevelsTest() {
    Store<Tables::StaticItems>("{Collection: [{Id: 7}]}");
    Store<Tables::StaticLoots>(R"({Collection: [
        {Id: 1, Collection: [{ItemId: 7, Chance: 0.25}]},
        {Id: 2, Collection: [{ItemId: 7, Chance: 0.5}]}]})");
    Store<Tables::StaticLevels>(R"({Collection: [
        {Type: ExpeditionGold, No: 5, ExpeditionRewardItems: [{ItemId: 7, Amount: 2}],
         ExpeditionRewardHero: 9, ExpeditionRewardHeroAmount: 1,
         ExpeditionFirstWinRewardItem: 8, ExpeditionFirstWinRewardAmount: 3},
        {Type: Campaign, No: 41, TierId: 3}, {Type: Campaign, No: 11, TierId: 2},
        {Type: Campaign, No: 12, TierId: 2, RewardLootIds: [1, 2]}, {Type: Campaign, No: 1, TierId: 1},
        {Type: Tower, No: 1, TowerRewardItems: [{ItemId: 7, Amount: 5}], ExpeditionRewardHero: 9},
        {Type: NewbieEventCollect, No: 1203}]})");
    Store<Tables::StaticLevelTiers>(R"({Collection: [
        {Id: 3, No: 30}, {Id: 1, No: 10, Description: "Woods"}, {Id: 2, No: 20}, {Id: 4, No: 5}]})");
    LogIn("{Id: 1, NoCampaign: 12, NoExpeditionGold: 5}");
  }
  std::shared_ptr<Level> Get(LevelType type, uint16_t number) {
    return DataRoot.Levels().TryGetLevel(type, number);
  }
  // Turns rewards into short texts such as "item 7 x5". A reward with a hero template counts as a
  // hero, and anything else as an item.
  static std::vector<std::string> TextsOf(const std::vector<RewardEntrySlot>& rewards) {
    std::vector<std::string> texts;
    for (const RewardEntrySlot& each : rewards) {
      texts.push_back((each.HeroTemplateId ? "hero " + std::to_string(each.HeroTemplateId)
                                           : "item " + std::to_string(each.ItemTemplateId)) +
                      " x" + std::to_string(each.Amount));
    }
    return texts;
  }
};

TEST_F(LevelsTest, AreOrderedByTypeAndNumber) {
  std::vector<int> numbers;
  for (const auto& level : DataRoot.Levels().AllLevels())
    numbers.push_back(level->LevelNo());
  // The campaign levels come out as 1, 11, 12, 41 though they were stored as 41, 11, 12, 1. The
  // groups of other types aren't mixed in.
  EXPECT_THAT(numbers, ElementsAre(5, 1, 11, 12, 41, 1, 1203));
  EXPECT_EQ(Get(LevelType::Campaign, 13), nullptr);
  EXPECT_EQ(Get(LevelType::PvP, 1), nullptr);
  EXPECT_EQ(Get(LevelType::NewbieEventCollect, 1203)->GetLevelNoToDisplay(), 3);
  EXPECT_EQ(Get(LevelType::Campaign, 11)->CurrentState(), CampaignProvinceLevelState::Completed);
  EXPECT_EQ(Get(LevelType::Campaign, 12)->CurrentState(), CampaignProvinceLevelState::Current);
  // The state compares numbers with the player's campaign level of 12, so 41 comes next even
  // though the numbers between are missing.
  EXPECT_EQ(Get(LevelType::Campaign, 41)->CurrentState(), CampaignProvinceLevelState::Next);

  const auto campaign = DataRoot.Levels().GetLevelsByType(LevelType::Campaign);
  EXPECT_FALSE(campaign->IsExpedition());
  EXPECT_EQ(campaign->Id(), 41);
  // The new table replaces the old one as a whole. The campaign group that is still held loses its
  // levels and reports no type.
  Receive<Tables::StaticLevels>("{Collection: [{Type: Tower, No: 1}]}");
  EXPECT_EQ(DataRoot.Levels().AllLevels().size(), 1U);
  EXPECT_EQ(campaign->Type(), LevelType::None);
}

TEST_F(LevelsTest, AMissingLootIsLoggedOnce) {
  // Drops what the fixture has logged, so the check below sees only lines from the new levels.
  // Loot 9 is then named three times but reported once.
  Logger->TakeLines();
  Receive<Tables::StaticLevels>(R"({Collection: [{Type: Campaign, No: 1, RewardLootIds: [1, 9]},
                                                 {Type: Campaign, No: 2, RewardLootIds: [9, 9]}]})");
  EXPECT_EQ(Get(LevelType::Campaign, 2)->LootProbabilities().size(), 0U);
  EXPECT_THAT(Logger->TakeLines(), ElementsAre("Warning: Could not find loot with ID 9"));
}

TEST_F(LevelsTest, HaveRewards) {
  EXPECT_THAT(Get(LevelType::Campaign, 12)->LootProbabilities(), ElementsAre(Pair(7, 0.75f)));
  EXPECT_EQ(Get(LevelType::Campaign, 12)->GetLevelRewards().size(), 2U);
  // The tower level names a hero too, but only its tower items are guaranteed.
  EXPECT_THAT(TextsOf(Get(LevelType::Tower, 1)->GetGuaranteedRewards()), ElementsAre("item 7 x5"));

  const auto expedition = Get(LevelType::ExpeditionGold, 5);
  EXPECT_THAT(TextsOf(expedition->GetGuaranteedRewards()),
              ElementsAre("item 7 x2", "item 8 x3", "hero 9 x1"));
  // The first win's reward goes away in two ways: through the flag in the player's record, or when
  // the player's number passes this level, as 6 does for level 5 below.
  Receive<Tables::PlayerLevelRef>(
      "{Id: 1, Type: ExpeditionGold, No: 5, IsFirstWinExpeditionRewardTaken: true}");
  EXPECT_EQ(expedition->GetGuaranteedRewardItems().size(), 1U);
  Receive<Tables::PlayerLevelRef>("{Id: 1, Type: ExpeditionGold, No: 5}");
  EXPECT_EQ(expedition->GetGuaranteedRewardItems().size(), 2U);
  LogIn("{Id: 1, NoExpeditionGold: 6}");
  EXPECT_EQ(expedition->GetGuaranteedRewardItems().size(), 1U);

  Receive<Tables::StaticLoots>("{Collection: [{Id: 1, Collection: [{ItemId: 7, Chance: 1}]}]}");
  // Loot 2 isn't in the new table but still gives its 0.5, so the sum is 1 + 0.5. It isn't capped
  // at 1.
  EXPECT_THAT(Get(LevelType::Campaign, 12)->LootProbabilities(), ElementsAre(Pair(7, 1.5f)));
}

TEST_F(LevelsTest, BelongToTiers) {
  LevelTiersCache& tiers = DataRoot.LevelTiersCache();
  // The current tier comes from the player's level: 12 has TierId 2. The next one follows by the
  // tiers' No, where 30 comes after 20.
  EXPECT_EQ(tiers.GetCurrentTier()->Data().Id(), 2);
  EXPECT_EQ(tiers.GetNextTier()->Data().Id(), 3);
  // A tier shows its first level, 11 here. The last one is open-ended and shows one less with a
  // sign in front, 41 becoming ">40". A tier without levels shows 0.
  EXPECT_EQ(tiers.GetCurrentTier()->GetFormattedLevel(), "11");
  EXPECT_EQ(tiers.GetLastTier()->GetFormattedLevel(), ">40");
  EXPECT_EQ(tiers.GetTier(4)->GetFormattedLevel(), "0");
  EXPECT_EQ(tiers.GetTier(1)->Description(), "Woods");
  LogIn("{Id: 1, NoCampaign: 41}");
  EXPECT_EQ(tiers.GetNextTier(), nullptr);
  // No level 42 exists, so the player has left the last tier and there is neither a current nor a
  // next one.
  LogIn("{Id: 1, NoCampaign: 42}");
  EXPECT_EQ(tiers.GetCurrentTier(), nullptr);
  EXPECT_EQ(tiers.GetNextTier(), nullptr);
}

TEST_F(LevelsTest, ExpeditionsAreOpenOnSomeDays) {
  Store<Tables::StaticSettingsLevelTypes>("{Collection: [{Type: ExpeditionGold, Name: \"Mine\"}]}");
  Store<Tables::FutureExpeditions>("{Types: [Tower]}");
  // Being listed as active isn't enough, as the gem expedition shows. The tower has a level but is
  // only announced for the future, so it is listed without being active.
  Store<Tables::ActiveExpeditions>("{Types: [ExpeditionGem, ExpeditionGold]}");
  Notify();
  ExpeditionsCache& expeditions = DataRoot.ExpeditionsCache();
  // The gem expedition is missing, since it has no levels.
  ASSERT_EQ(expeditions.GetExpeditions().size(), 2U);
  EXPECT_EQ(expeditions.GetExpeditions()[0].Title, "Mine");
  EXPECT_EQ(expeditions.GetExpeditions()[0].Id, 8U);
  EXPECT_TRUE(expeditions.IsExpeditionActive(LevelType::ExpeditionGold));
  EXPECT_FALSE(expeditions.IsExpeditionActive(LevelType::Tower));
  EXPECT_FALSE(expeditions.IsExpeditionActive(LevelType::ExpeditionGem));
  // Without levels the two remaining expeditions disappear as well, though their types are still
  // listed.
  Receive<Tables::StaticLevels>("{}");
  EXPECT_TRUE(expeditions.GetExpeditions().empty());
}

TEST_F(LevelsTest, HaveOneDialogueEach) {
  Receive<Tables::StaticDialogues>(
      "{Collection: [{Id: 4, StageNo: 5}, {Id: 3, StageNo: 5}, {Id: 2, StageNo: 6}]}");
  // Clears the log after the table has arrived, so the error below must come from the lookup
  // itself. A stage without a dialogue gives null and no log line.
  Logger->TakeLines();
  EXPECT_EQ(DataRoot.DialoguesCache().GetDialogueAtStage(5)->Data().Id(), 4);
  EXPECT_EQ(DataRoot.DialoguesCache().GetDialogueAtStage(7), nullptr);
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre("Error: Multiple dialogues per stage no: 5, displaying only: 4"));
}

}  // namespace
}  // namespace Brannick::Model
