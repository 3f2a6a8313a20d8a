#include <gmock/gmock.h>

#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/player.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/quests.h"
#include "tests/support/app/screen_test.h"

namespace Brannick::Ui {
namespace {

class QuestsPanelTest : public ScreenTest {
 protected:
  QuestsPanelTest() {
    ReceiveSample<Tables::StaticItems>();
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticQuests>();
    ReceiveSample<Tables::StaticMilestones>();
    int id = 0;
    for (const auto& quest : Sample<Tables::StaticQuests>().Collection()) {
      const bool isDone = ++id % 4 == 0;
      Store<Tables::PlayerQuestRef>(
          Base::Format("{{Id: {0}, QuestId: {1}, Progress: {2}, IsFinished: {3}, IsCollected: {4}}}",
                       id, quest.Id(), isDone ? quest.ProgressLimit() : quest.ProgressLimit() / 2,
                       isDone ? "true" : "false", id % 8 == 0 ? "true" : "false"));
    }
    for (const auto& item : Sample<Tables::StaticItems>().Collection()) {
      if (item.Type() == Tables::ItemType::QuestDailyPoints) _points = item.Id();
    }
    Store<Tables::PlayerItemRef>(PointsItem(45));
    Notify();
    const auto now = static_cast<int64_t>(Services.ProjectedServerTime()->Now());
    LogIn(Base::Format("{{Id: 1, NextDailyJobsTs: {0}, NextWeeklyJobsTs: {1}}}", now + 50'000,
                       now + 250'000));
    Open(PanelType::Quests);
    EXPECT_TRUE(Driver.RunUntilIdle());
  }
  std::string PointsItem(int amount) const {
    return Base::Format("{{Id: 1, ItemTpl: {0}, Amount: {1}}}", _points, amount);
  }

  uint16_t _points = 0;
};

TEST_F(QuestsPanelTest, HasAListForEachTab) {
  Driver.Picture("quests_main.png");
  EXPECT_TRUE(Driver.Tap("Tabs/Daily"));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("quests_daily.png");
  EXPECT_EQ(Driver.TextOf("DailyQuestsContainer/Points/Amount"), "45");
}

}  // namespace
}  // namespace Brannick::Ui
