#pragma once

#include "data/tables/player/progress.h"
#include "data/tables/static/quests.h"
#include "tests/support/app/screen_test.h"

// For tests of screens that celebrate an action of the player. Banners for his quests wait while
// such a screen is open. They must appear again afterwards, even if the server has refused the
// action.
class DeedTest : public ScreenTest {
 protected:
  // Checks that quest banners appear. Call it at the end of a test, since it logs in another
  // player.
  testing::AssertionResult QuestBannersCome() {
    using namespace Brannick;
    LogIn("{Id: 1, NoCampaign: 200}");
    Receive<Tables::StaticQuests>(
        "{Collection: [{Id: 9, Type: DailyQuest, Description: \"Send gifts\", ProgressLimit: 9}]}");
    Receive<Tables::PlayerQuestRef>("{Id: 9, QuestId: 9, Progress: 1}");
    return Driver.RunUntil([this] { return Driver.IsSeen("Quests/Banner/Task"); }, 2);
  }
};
