#pragma once

#include "data/tables/player/progress.h"
#include "data/tables/static/quests.h"
#include "tests/support/app/screen_test.h"

// For screens that celebrate what the player does. The banners of his quests wait meanwhile, and
// have to come again also when the server has refused.
class DeedTest : public ScreenTest {
 protected:
  // At the end of a test, for this is another player.
  testing::AssertionResult QuestBannersCome() {
    using namespace Brannick;
    LogIn("{Id: 1, NoCampaign: 200}");
    Receive<Tables::StaticQuests>(
        "{Collection: [{Id: 9, Type: DailyQuest, Description: \"Send gifts\", ProgressLimit: 9}]}");
    Receive<Tables::PlayerQuestRef>("{Id: 9, QuestId: 9, Progress: 1}");
    return Driver.RunUntil([this] { return Driver.IsSeen("Quests/Banner/Task"); }, 2);
  }
};
