#include "model/quests/quests.h"

#include <gmock/gmock.h>

#include "data/tables/static/texts.h"
#include "tests/support/model/model_services.h"

namespace Brannick::Model {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct QuestsTest : testing::Test, ModelServices {
  QuestsTest() {
    Store<Tables::StaticQuests>(R"({Collection: [
        {Id: 1, Type: DailyQuest, DisplayOrder: 5, Name: "One"},
        {Id: 2, Type: DailyQuest, DisplayOrder: 1, TranslatedName: 9},
        {Id: 3, Type: Quest, DisplayOrder: 2, RewardHero: 4, RewardHeroAmount: 6, RewardItem: 5},
        {Id: 4, Type: DailyQuest, DisplayOrder: 1}]})");
    for (const char* const quest :
         {"{Id: 101, QuestId: 1, IsFinished: true, IsCollected: true}", "{Id: 2, QuestId: 2}",
          "{Id: 1, QuestId: 3, IsFinished: true, Progress: 7}", "{Id: 104, QuestId: 4}",
          "{Id: 105, QuestId: 4, IsDeleted: true}"})
      Store<Tables::PlayerQuestRef>(quest);
    Notify();
  }
  PlayerQuests& Quests() { return DataRoot.PlayerQuests(); }
  static std::vector<int> Ids(const PlayerQuests::Cards& cards) {
    std::vector<int> ids;
    for (const auto& card : cards)
      ids.push_back(card->QuestId);
    return ids;
  }
};

TEST_F(QuestsTest, FinishedOnesComeFirst) {
  EXPECT_THAT(Ids(Quests().GetQuests()), ElementsAre(3, 1, 2, 4));
  EXPECT_THAT(Ids(Quests().GetQuests(Tables::QuestType::DailyQuest)), ElementsAre(1, 2, 4));
  EXPECT_THAT(Quests().GetQuests(Tables::QuestType::WeeklyQuest), IsEmpty());
  EXPECT_EQ(Quests().GetFinishedQuestCount(Tables::QuestType::DailyQuest), 1);
  EXPECT_FALSE(Quests().IsAnyQuestReadyToClaim(Tables::QuestType::DailyQuest));
  EXPECT_TRUE(Quests().IsAnyQuestReadyToClaim(Tables::QuestType::Quest));
  const auto card = Quests().GetQuests()[0];
  EXPECT_EQ(card->RewardCount(), 6U);
  Receive<Tables::PlayerQuestRef>("{Id: 1, QuestId: 3, IsFinished: true, Progress: 9}");
  EXPECT_EQ(card->Progress, 7);

  // The game's quests may change while it runs, and so may its language.
  Receive<Tables::StaticQuests>("{Collection: [{Id: 1, Type: Quest, DisplayOrder: 1}]}");
  EXPECT_THAT(Ids(Quests().GetQuests(Tables::QuestType::Quest)), ElementsAre(1, 3));
  const auto translated = Quests().GetQuests(Tables::QuestType::DailyQuest)[0];
  Receive<Tables::StaticClientStrings>("{Collection: [{Key: \"T\", Id: 9, Value: \"Two\"}]}");
  EXPECT_EQ(translated->Title(), "Two");
}

TEST_F(QuestsTest, AreFoundByTheirOwnIds) {
  EXPECT_TRUE(Quests().IsQuestFinished(1));
  EXPECT_TRUE(Quests().IsQuestCollected(1));
  EXPECT_FALSE(Quests().IsQuestFinished(2));
  EXPECT_FALSE(Quests().IsQuestFinished(101));
}

TEST_F(QuestsTest, BelongToMilestones) {
  EXPECT_THAT(Quests().GetQuests(Tables::MilestoneType::Quest), IsEmpty());
  Receive<Tables::StaticMilestones>(R"({Collection: [
      {Id: 1, Type: Quest, RequiredPointsQuest: 1, RequiredPoints: 100},
      {Id: 2, Type: Quest, RequiredPointsQuest: 3, RequiredPoints: 50},
      {Id: 3, Type: Quest, RequiredPointsQuest: 8}, {Id: 4, Type: Mission}]})");
  EXPECT_THAT(Ids(Quests().GetQuests(Tables::MilestoneType::Quest)), ElementsAre(3, 1));
  Receive<Tables::PlayerQuestRef>("{Id: 106, QuestId: 3, Progress: 1}");
  EXPECT_EQ(Quests().GetQuests(Tables::MilestoneType::Quest)[0]->Progress, 7)
      << "the first record of the quest counts";
}

}  // namespace
}  // namespace Brannick::Model
