#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/screen_place.h"
#include "data/tables/static/game_settings.h"
#include "net/requests/progress_requests.h"
#include "platform/fields/class_info.h"
#include "tests/support/app/screen_test.h"
#include "ui/cards/home/home_popups.h"
#include "ui/toolkit/popups/confirmation_popup.h"

namespace Brannick::Ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TestOpener;
// Tells the test's openers what to do, and records their calls. An opener opens a popup on the home
// tab when its turn comes. Without a scene, openers do nothing.
struct Scene {
  std::vector<std::string> Wanted;  // openers that want to open a popup when the player arrives
  std::map<std::string, std::function<bool(TestOpener&)>> Turns;
  std::vector<std::string> Log;
};
Scene* scene = nullptr;

class TestOpener : public HomePopupOpener {
 public:
  using HomePopupOpener::OpenNow;
  using HomePopupOpener::RequestPopupOpening;
  using SceneObject::Send;

  TestOpener(std::string name, HomePopupPriority priority)
      : HomePopupOpener(priority), _name(std::move(name)) {}

  void OnHomeTabOpened(const State& isOpened) override {
    if (!scene) return;
    if (!isOpened.Data()) return scene->Log.push_back(_name + " left");
    if (std::ranges::count(scene->Wanted, _name) != 0) RequestPopupOpening();
  }
  bool OpenPopup() override {
    scene->Log.push_back(_name);
    const auto turn = scene->Turns.find(_name);
    return turn == scene->Turns.end() ? Ask() : turn->second(*this);
  }
  bool Ask() { return OpenNow(ConfirmationPopup::Config{.Title = _name}); }

 private:
  std::string _name;
};

struct ChestTestOpener : TestOpener {
  ChestTestOpener() : TestOpener("chest", HomePopupPriority::IdleChest) {}
};
struct DailyTestOpener : TestOpener {
  DailyTestOpener() : TestOpener("daily", HomePopupPriority::DailyRewards) {}
};
struct OfferTestOpener : TestOpener {
  OfferTestOpener() : TestOpener("offer", HomePopupPriority::NewOffer) {}
};
const Platform::Registered<ChestTestOpener, DailyTestOpener, OfferTestOpener> registered;
const PlacedOn<ChestTestOpener> chest("HomePopups");
const PlacedOn<DailyTestOpener> daily("HomePopups");
const PlacedOn<OfferTestOpener> offer("HomePopups");

class PopupQueueTest : public ScreenTest {
 protected:
  PopupQueueTest() { scene = &_scene; }
  ~PopupQueueTest() override { scene = nullptr; }

  // Comes to the home tab from another screen.
  void Arrive() {
    Open(PanelType::Quests);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Step(5);
  }
  bool IsAsked() const { return Screens().IsVisible(PanelType::ConfirmationPopup); }
  void CloseQuestion() {
    ASSERT_TRUE(Driver.RunUntilIdle());
    Driver.PressBack();
    ASSERT_TRUE(Driver.RunUntilIdle());
    Driver.Step(5);
  }
  std::vector<std::string> TakeLog() { return std::exchange(_scene.Log, {}); }
  void OpenTab(MainScreenType tab) {
    Screens().Open(MainScreenTabToOpenSetupConfig{tab});
    Driver.Step(5);
  }
  template <class Opener>
  Opener& Find() {
    auto* const main = Screens().GetVisiblePanelByType(PanelType::MainScreen)->PanelBehaviour();
    return *main->Object().template GetInChildren<Opener>(true);
  }

  Scene _scene;
};

TEST_F(PopupQueueTest, ShowsOnePopupAfterTheOtherAndNoneTwice) {
  _scene.Wanted = {"offer", "chest", "daily"};
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("daily"));
  ASSERT_TRUE(IsAsked());
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("chest"));
  ASSERT_TRUE(IsAsked());
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  CloseQuestion();
  // All three openers still want to open a popup, but must wait until the player arrives again.
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(PopupQueueTest, WaitsUntilTheHomeTabStopsMoving) {
  OpenTab(MainScreenType::Shop);
  ASSERT_TRUE(Driver.RunUntilIdle());
  _scene.Wanted = {"chest"};
  EXPECT_TRUE(Driver.Tap("BottomMenu/Home"));
  Driver.Step(5);
  EXPECT_FALSE(IsAsked());
  EXPECT_TRUE(Driver.RunUntil([this] { return IsAsked(); }, 1));
}

TEST_F(PopupQueueTest, OpensNothingOverAnotherTab) {
  _scene.Wanted = {"chest"};
  _scene.Turns["chest"] = [this](TestOpener& opener) {
    if (_scene.Log.size() > 1) return opener.Ask();
    opener.Send<Net::IdleRewardsPreviewRequest>().Then([&opener] { opener.Ask(); });
    return true;
  };
  Server.On("api/idle/preview");
  Arrive();
  OpenTab(MainScreenType::Heroes);
  Server.AnswerAll();
  Driver.Advance(0.5);
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(_scene.Log, ElementsAre("chest", "chest left", "daily left", "offer left"));
  // The missed popup opens when the player is back.
  OpenTab(MainScreenType::Home);
  EXPECT_TRUE(Driver.RunUntil([this] { return IsAsked(); }, 1));
  // Another screen may lead to a different tab, although the home tab was open last.
  Open(PanelType::Quests);
  OpenTab(MainScreenType::Heroes);
  EXPECT_FALSE(IsAsked());
}

TEST_F(PopupQueueTest, AcceptsRequestsAtAnyTime) {
  Arrive();
  Find<OfferTestOpener>().RequestPopupOpening();
  Driver.Step(3);
  ASSERT_TRUE(IsAsked());
  Find<DailyTestOpener>().RequestPopupOpening();
  Find<DailyTestOpener>().RequestPopupOpening();
  Driver.Step(3);
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("daily"));
  CloseQuestion();
  EXPECT_THAT(TakeLog(), IsEmpty());
}

// If a popup has led the player to another screen, his return counts as a new arrival.
TEST_F(PopupQueueTest, StartsAgainAfterAnotherScreen) {
  _scene.Wanted = {"offer"};
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  Open(PanelType::Quests);
  Driver.Step(5);
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  CloseQuestion();
  Open(PanelType::HelpPopup);
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"))
      << "the popups start again after another screen was open";

  // The popups also start again if the hidden main screen is removed, or kept but disabled.
  for (const char* const settings : {"{}", "{PreserveScreensAndroidHd: \"MainScreen\"}"}) {
    Receive<Tables::GameSettings>(settings);
    Arrive();
    EXPECT_THAT(TakeLog(), ElementsAre("offer")) << settings;
  }
}

TEST_F(PopupQueueTest, WaitsForAPromisedPopup) {
  _scene.Wanted = {"chest", "daily"};
  _scene.Turns["daily"] = [](TestOpener&) { return true; };
  Arrive();
  Find<OfferTestOpener>().RequestPopupOpening();
  Driver.Advance(1);
  EXPECT_THAT(TakeLog(), ElementsAre("daily"));
  Open(PanelType::HelpPopup);
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("chest"));
}

}  // namespace
}  // namespace Brannick::Ui
