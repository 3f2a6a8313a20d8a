/*
 * Drives a confirmation popup, loaded from the packed layouts, and checks which answers reach the
 * callback and when the popup asks to be hidden. Taps and direct calls to the button handlers lead
 * to the config's callback, the fixture collects the answers, and the panel service records what
 * was hidden. Closing takes time, so the tests advance the clock before they expect a hidden
 * panel.
 */
#include "ui/toolkit/popups/confirmation_popup.h"

#include <gmock/gmock.h>

#include "data/tables/static/texts.h"
#include "platform/content/content.h"
#include "platform/device/host.h"
#include "platform/ui/canvas.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "tests/support/paths.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/platform/test_driver.h"
#include "tests/support/tables/sample_game.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using Result = ConfirmationPopup::Result;

class ConfirmationPopupTest : public testing::Test, protected ModelServices {
 protected:
  ConfirmationPopupTest() {
    Platform::Host::Current().UsePackedFiles(BuildFolder() / "packed");
    TestGameMaster::Use(Services);
    EXPECT_TRUE(DataRoot.Store(Tables::StaticClientStrings::TypeName,
                               SampleBytes(Tables::StaticClientStrings::TypeName)));
    DataRoot.ForceUpdateAllData();
    _popup = Platform::Template::Load("UI/Panels/ConfirmationPopup")
                 ->Instantiate(&Platform::Canvas::Create())
                 .Get<ConfirmationPopup>();
  }
  std::shared_ptr<ConfirmationPopup::Config> Question() {
    const auto question = std::make_shared<ConfirmationPopup::Config>();
    question->ResultCallback = [this](Result result) { _answers.push_back(result); };
    return question;
  }

  void Ask(const std::shared_ptr<ConfirmationPopup::Config>& question) {
    _popup->BeginOpening(PanelOpening(question).Setup);
  }

  Platform::TestDriver _driver{Runtime};
  ConfirmationPopup* _popup = nullptr;
  std::vector<Result> _answers;
};

TEST_F(ConfirmationPopupTest, OnlyTheFirstTapAnswers) {
  const auto question = Question();
  question->Text = "Buy it?";
  question->LeftButtonColor = ConfirmationPopup::ButtonColor::Green;
  Ask(question);
  ASSERT_TRUE(_driver.RunUntilIdle());
  // The config sets only the question's text, so the title and both labels are the defaults.
  EXPECT_EQ(_driver.TextOf("Window"), "Please confirm Buy it? No Yes");
  EXPECT_EQ(FindFlaws(), "");
  _driver.Picture("confirmation_popup.png");
  EXPECT_TRUE(_driver.Tap("Right"));
  _popup->OnLeftButtonClicked();  // ignored while the popup shrinks
  EXPECT_EQ(Panels.Hidden.size(), 0);
  _driver.Advance(1);
  EXPECT_THAT(_answers, ElementsAre(Result::RightButtonClicked));
  EXPECT_THAT(Panels.Hidden, ElementsAre(PanelType::ConfirmationPopup));
}

TEST_F(ConfirmationPopupTest, TheNextQuestionStaysOpen) {
  const auto question = Question();
  const auto insisting = std::make_shared<ConfirmationPopup::Config>();
  // The lambda holds the config by reference. A copy of the pointer inside the config would keep
  // the config alive forever.
  insisting->ResultCallback = [&](Result result) {
    Ask(result == Result::LeftButtonClicked ? insisting : question);
  };
  Ask(insisting);
  // The left answer asks the insisting question again, and the right one asks the plain question.
  // In both cases the callback asks anew, so the popup must not be hidden afterwards.
  _popup->OnLeftButtonClicked();
  _driver.Advance(1);
  _popup->OnRightButtonClicked();
  _driver.Advance(1);
  EXPECT_THAT(Panels.Hidden, testing::IsEmpty());
  _popup->OnSystemBackButtonPressed();
  _driver.Advance(0.1);
  Ask(question);  // a new question while the popup closes
  _driver.Advance(1);
  EXPECT_THAT(Panels.Hidden, testing::IsEmpty());
  EXPECT_TRUE(_driver.Tap("Right"));
  _driver.Advance(1);
  // The answers to the insisting question went to its own callback, so only the two given to the
  // plain question are here.
  EXPECT_THAT(_answers, ElementsAre(Result::BackButtonClicked, Result::RightButtonClicked));
  EXPECT_EQ(Panels.Hidden.size(), 1);
}

}  // namespace
}  // namespace Brannick::Ui
