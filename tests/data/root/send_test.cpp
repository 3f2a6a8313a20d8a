/*
 * Checks how the answer to a request is judged a success or a refusal, and who gets to hear of it.
 * Listen() attaches three handlers that write to Heard, so a test can compare both the outcome and
 * the order of the calls. Nothing is heard before Server.AnswerAll(), which leaves a test time to
 * destroy the asking screen.
 */
#include "app/contract/send.h"

#include <gmock/gmock.h>

#include "data/tables/player/inventory.h"
#include "data/tables/player/rewards.h"
#include "data/tables/player/server_state.h"
#include "net/requests/progress_requests.h"
#include "net/requests/start_requests.h"
#include "tests/support/data_root/data_services.h"

namespace Brannick {
namespace {

using testing::ElementsAre;

struct SendTest : testing::Test, DataServices {
  struct Screen : Base::Living {};

  Sent Ask() { return Listen(Send<Net::EmptyRequest>(Services, Asker.get(), true)); }
  Sent Listen(const Reply& reply) {
    return reply.Then([this] { Heard.emplace_back("done"); })
        .Else([this](const auto& answer) {
          const auto type = answer.AlertType();
          Heard.push_back("refused: " + (type ? Base::EnumText(*type) : std::string("no reason")));
        })
        .Finally([this] { Heard.emplace_back("end"); });
  }
  std::vector<std::string> HearAnswer() {
    // Uses the answer registered last for Path. Emptying Heard on return lets a test call this
    // repeatedly.
    Ask();
    Server.AnswerAll();
    return std::exchange(Heard, {});
  }
  std::vector<std::string> HearAnswer(AnsweringCommunicator::Tables tables) {
    Server.On(Path, std::move(tables));
    return HearAnswer();
  }

  static constexpr std::string_view Path = "api/player/void";
  std::unique_ptr<Screen> Asker = std::make_unique<Screen>();
  std::vector<std::string> Heard;
};

TEST_F(SendTest, DistinguishesSuccessFromRefusal) {
  const auto alert =
      AnsweringCommunicator::Written<Tables::Alert>("{Msg: \"Sold out\", Type: EventEnded}");
  const auto rewards = AnsweringCommunicator::Written<Tables::Rewards>("{}");
  EXPECT_THAT(HearAnswer({}), ElementsAre("done", "end"));
  EXPECT_THAT(HearAnswer({alert}), ElementsAre("refused: EventEnded", "end"));
  // Rewards outweigh the alert and make the answer a success. The world state in the next case
  // doesn't, so the alert still counts as a refusal.
  EXPECT_THAT(HearAnswer({alert, rewards}), ElementsAre("done", "end"));
  const auto world = AnsweringCommunicator::Written<Tables::WorldState>("{}");
  EXPECT_THAT(HearAnswer({alert, world}), ElementsAre("refused: EventEnded", "end"));
  Server.Refuse(Path);
  EXPECT_THAT(HearAnswer(), ElementsAre("refused: no reason", "end"));

  // If a request expects rewards, but the answer contains only an alert for the player, the server
  // has refused the request.
  const auto item = AnsweringCommunicator::Written<Tables::PlayerItemRef>("{Id: 1}");
  for (const auto& [answer, end] :
       std::vector<std::pair<AnsweringCommunicator::Tables, std::string>>{
           {{item}, "done"},
           {{alert, item}, "refused: EventEnded"},
           {{alert, item, rewards}, "done"}}) {
    Server.On("api/dailybonus/claim", answer);
    Listen(Send<Net::ClaimDailyBonus>(Services, Asker.get()));
    Server.AnswerAll();
    // The variable end holds the expected first entry; the literal is what Finally() adds after
    // it.
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre(end, "end"));
  }
}

TEST_F(SendTest, ScreensThatAreGoneGetNoAnswers) {
  Server.On(Path);
  const Screen other;
  // Ask() has tied its handlers to Asker, and For() ties the one that follows to the other screen.
  // Once Asker is gone, even its Finally() stays silent.
  Ask().For(&other).Then([this] { Heard.emplace_back("other"); });
  Asker.reset();
  Server.AnswerAll();
  EXPECT_THAT(Heard, ElementsAre("other"));
}

}  // namespace
}  // namespace Brannick
