/*
 * Tests how the outcome of a battle survives the end of the game. Each test drives one
 * BattleReports through a fight or a report, then StartAnew builds a new one over the same
 * Services, so whatever the new object tells must come from what the old one left there. The fake
 * server decides whether the report was answered, refused or left hanging. News is told once: a
 * further StartAnew finds none.
 */
#include "battle/setup/start/battle_reports.h"

#include <gmock/gmock.h>

#include "battle/setup/start/battle_end_request.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "tests/support/battle_setup/setup_services.h"

namespace Brannick::Setup {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr auto kReport = "api/campaign/battleend";

struct BattleReportsTest : testing::Test, SetupServices {
  // What the player hears in the next run.
  const std::optional<LastBattle>& StartAnew() {
    Reports = std::make_unique<BattleReports>(Services);
    bool isFinished = false;
    Reports->FinishLastBattle([&] { isFinished = true; });
    Server.AnswerAll();
    EXPECT_TRUE(isFinished);
    return Reports->News();
  }
  // Sends one request and returns the text of that same object, so a later repetition can be
  // compared word for word.
  std::string Report(bool isWin) {
    const auto battle = MakeBattle(SampleBattle());
    const auto& end =
        isWin ? battle->BattleEndWinProviderRequest : battle->BattleEndLoseProviderRequest;
    const auto request = end->GetRequest();
    Reports->Send(request);
    return AnsweringCommunicator::TextOf(*request);
  }

  std::unique_ptr<BattleReports> Reports = std::make_unique<BattleReports>(Services);
};

TEST_F(BattleReportsTest, AFightThatNobodyLeftWasCutShort) {
  EXPECT_FALSE(StartAnew());
  Reports->OnFightBegun();
  ASSERT_TRUE(StartAnew());
  EXPECT_FALSE(Reports->News()->IsWon);
  EXPECT_FALSE(StartAnew()) << "he has heard it";
  // A fight that is begun and then left leaves nothing to tell.
  Reports->OnFightBegun();
  Reports->OnFightLeft();
  EXPECT_FALSE(StartAnew());
}

TEST_F(BattleReportsTest, AReportWithoutAnswerComesAgainInTheSameWords) {
  Server.On(kReport, {AnsweringCommunicator::Written<Tables::Rewards>(
                         "{Collection: [{ItemRefId: 5, Amount: 7}]}")});
  const std::string report = Report(true);
  Reports->OnFightLeft();  // the game ends before the answer
  // Empties the list of requests, so the check below sees just the one that the new run sends.
  Server.TakeRequests();
  ASSERT_TRUE(StartAnew());
  EXPECT_THAT(Server.TakeRequests(), ElementsAre(report));
  EXPECT_TRUE(Reports->News()->IsWon);
  // The 7 comes from the answer scripted above, so the rewards are read from the repeated report.
  EXPECT_EQ(Reports->News()->Rewards(DataRoot).at(0).Amount, 7U);
  EXPECT_FALSE(StartAnew());
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
}

TEST_F(BattleReportsTest, AServerInTroubleHasNotTakenTheReport) {
  Server.Refuse(kReport);
  Report(true);
  EXPECT_FALSE(StartAnew()) << "nobody knows yet what becomes of it";
  Server.On(kReport);
  ASSERT_TRUE(StartAnew());
  EXPECT_TRUE(Reports->News()->IsWon);
}

TEST_F(BattleReportsTest, ADefeatIsReportedWithoutAWord) {
  Server.On(kReport);
  Report(false);
  EXPECT_FALSE(StartAnew());
}

// Or he would never come into the game again.
TEST_F(BattleReportsTest, AReportThatTheServerCantTakeIsGivenUp) {
  Server.On(kReport);
  Report(true);
  // Three runs end without an answer, since AnswerAll isn't called here. The fourth sends nothing
  // and tells of a loss, although the report was a win.
  for (int run = 0; run < 3; ++run)
    BattleReports(Services).FinishLastBattle({});
  Server.TakeRequests();
  ASSERT_TRUE(StartAnew());
  EXPECT_FALSE(Reports->News()->IsWon);
  EXPECT_THAT(Server.TakeRequests(), IsEmpty());
}

}  // namespace
}  // namespace Brannick::Setup
