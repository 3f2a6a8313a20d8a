#include <gmock/gmock.h>

#include "app/contract/main_screen.h"
#include "app/contract/panel_instance.h"
#include "app/contract/screen_place.h"
#include "base/format.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/server_state.h"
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
// What the openers do; without one they are silent.
struct Scene {
  std::vector<std::string> Wanted;  // who asks for a turn when the player arrives
  std::map<std::string, std::function<bool(TestOpener&)>> Turns;
  std::vector<std::string> Log;
  std::string Playing;  // on the tab itself
};
Scene* scene = nullptr;

class TestOpener : public HomePopupOpener {
 public:
  using HomePopupOpener::OpenAfter;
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
  bool IsPlaying() const override { return scene && scene->Playing == _name; }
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
struct EventTestOpener : TestOpener {
  EventTestOpener() : TestOpener("event", HomePopupPriority::EventWelcome) {}
};
struct PrizeTestOpener : TestOpener {
  PrizeTestOpener() : TestOpener("prize", HomePopupPriority::EventRewards) {}
};
struct LineTestOpener : TestOpener {
  LineTestOpener() : TestOpener("line", HomePopupPriority::LevelLineup) {}
};
const Platform::Registered<ChestTestOpener, DailyTestOpener, OfferTestOpener, EventTestOpener,
                           PrizeTestOpener, LineTestOpener>
    registered;
const PlacedOn<ChestTestOpener> chest("HomePopups");
const PlacedOn<DailyTestOpener> daily("HomePopups");
const PlacedOn<OfferTestOpener> offer("HomePopups");
const PlacedOn<EventTestOpener> event("HomePopups");
const PlacedOn<PrizeTestOpener> prize("HomePopups");
const PlacedOn<LineTestOpener> line("HomePopups");

class PopupQueueTest : public ScreenTest {
 protected:
  PopupQueueTest() { scene = &_scene; }
  ~PopupQueueTest() override { scene = nullptr; }

  // From another screen.
  void Arrive() {
    Open(PanelType::Quests);
    Open(MainScreenTabToOpenSetupConfig{MainScreenType::Home});
    Driver.Step(5);
  }
  void WaitMinutes() {
    Receive<Tables::WorldState>(Base::Format(
        "{{ServerTimestamp: {0}}}", Services.ProjectedServerTime()->GetTimeSeconds() + 300));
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
    return *main->Object().template GetBelow<Opener>(true);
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
  // All three would like another turn, but nobody has arrived anew.
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(TakeLog(), IsEmpty());
}

TEST_F(PopupQueueTest, WaitsUntilTheTabHasArrived) {
  OpenTab(MainScreenType::Shop);
  ASSERT_TRUE(Driver.RunUntilIdle());
  _scene.Wanted = {"chest"};
  EXPECT_TRUE(Driver.Tap("BottomMenu/Home"));
  Driver.Step(5);
  EXPECT_FALSE(IsAsked());
  EXPECT_TRUE(Driver.RunUntil([this] { return IsAsked(); }, 1));
}

TEST_F(PopupQueueTest, NeitherCoversNorCountsWhatPlaysOnTheTab) {
  _scene.Wanted = {"event", "chest", "daily"};
  Arrive();
  for (int i = 0; i < 3; ++i)
    CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("daily", "chest", "event"));
  _scene.Wanted = {"offer", "line"};
  _scene.Turns["line"] = [this](TestOpener&) {
    _scene.Playing = "line";
    return false;
  };
  WaitMinutes();
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("line"));
  Open(PanelType::HelpPopup);  // as a new level does, by itself
  _scene.Playing.clear();
  CloseQuestion();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
}

TEST_F(PopupQueueTest, WaitsUntilAMessageIsRead) {
  _scene.Wanted = {"offer"};
  Screens().Toast("T_EVENT_ENDED");
  Arrive();
  EXPECT_FALSE(IsAsked());
  Find<DailyTestOpener>().RequestPopupOpening();  // the server has told of it by now
  ASSERT_TRUE(Driver.RunUntil([this] { return IsAsked(); }));
  EXPECT_THAT(TakeLog(), ElementsAre("daily"));
}

TEST_F(PopupQueueTest, WaitsForWhatANewDayBrings) {
  const auto now = Services.ProjectedServerTime()->GetTimeSeconds();
  const auto tell = [this](const char* change, std::int64_t time) {
    LogIn(Base::Format("{{Id: 1, {0}: {1}}}", change, time));
  };
  for (const char* const change : {"NextDailyJobsTs", "NextEventCheckTs"}) {
    tell(change, now - 1);
    _scene.Wanted = {"offer"};
    Arrive();
    EXPECT_FALSE(IsAsked()) << change;
    Find<DailyTestOpener>().RequestPopupOpening();
    tell(change, now + 1000);
    ASSERT_TRUE(Driver.RunUntil([this] { return IsAsked(); })) << change;
    EXPECT_THAT(TakeLog(), ElementsAre("daily"));
    CloseQuestion();
    CloseQuestion();
    TakeLog();
  }
}

TEST_F(PopupQueueTest, LeavesTheLeastImportantForAnotherVisit) {
  _scene.Wanted = {"offer", "event", "chest", "daily"};
  Arrive();
  for (int i = 0; i < 3; ++i)
    CloseQuestion();
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(TakeLog(), ElementsAre("daily", "chest", "event"));
  Find<PrizeTestOpener>().RequestPopupOpening();
  Driver.Step(5);
  EXPECT_THAT(TakeLog(), ElementsAre("prize")) << "which is his already";
  CloseQuestion();
  _scene.Wanted.clear();
  WaitMinutes();
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
}

TEST_F(PopupQueueTest, CountsWhatAPopupBringsAndLeavesOneForEachVisit) {
  _scene.Wanted = {"offer", "event", "chest", "daily"};
  _scene.Turns["daily"] = [this](TestOpener& opener) {
    const bool hasOpened = opener.Ask();
    Screens().Open(PanelType::HelpPopup);
    return hasOpened;
  };
  Arrive();
  for (int i = 0; i < 3; ++i)
    CloseQuestion();
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(TakeLog(), ElementsAre("daily", "chest"));
  _scene.Wanted.clear();
  for (const char* const next : {"event", "offer"}) {
    WaitMinutes();
    Arrive();
    CloseQuestion();
    EXPECT_FALSE(IsAsked());
    EXPECT_THAT(TakeLog(), ElementsAre(next));
  }
}

TEST_F(PopupQueueTest, GoesOnWhenNothingComes) {
  _scene.Wanted = {"offer", "chest", "daily"};
  _scene.Turns["daily"] = [](TestOpener&) { return true; };  // so it says
  _scene.Turns["chest"] = [this](TestOpener& opener) {
    return opener.OpenAfter(opener.Send<Net::IdleRewardsPreviewRequest>().Then(
        [this] { _scene.Log.emplace_back("paid"); }));
  };
  Server.Refuse("api/idle/preview");
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("daily", "chest"));
  Server.AnswerAll();
  Driver.Step(5);
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  EXPECT_TRUE(IsAsked());
}

TEST_F(PopupQueueTest, OpensNothingOverAnotherTab) {
  _scene.Wanted = {"chest"};
  _scene.Turns["chest"] = [this](TestOpener& opener) {
    if (_scene.Log.size() > 1) return opener.Ask();
    return opener.OpenAfter(
        opener.Send<Net::IdleRewardsPreviewRequest>().Then([&opener] { opener.Ask(); }));
  };
  Server.On("api/idle/preview");
  Arrive();
  OpenTab(MainScreenType::Heroes);
  Server.AnswerAll();
  Driver.Advance(0.5);
  EXPECT_FALSE(IsAsked());
  EXPECT_THAT(_scene.Log, ElementsAre("chest", "chest left", "daily left", "event left",
                                      "line left", "offer left", "prize left"));
  // What has been missed comes when he is back.
  OpenTab(MainScreenType::Home);
  EXPECT_TRUE(Driver.RunUntil([this] { return IsAsked(); }, 1));
  // Another screen leads to a tab, though he had left the home tab last.
  Open(PanelType::Quests);
  OpenTab(MainScreenType::Heroes);
  EXPECT_FALSE(IsAsked());
}

TEST_F(PopupQueueTest, TakesRequestsAtAnyTime) {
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

// He arrives anew when a popup has led him to another screen.
TEST_F(PopupQueueTest, BeginsAnewAfterAnotherScreen) {
  _scene.Wanted = {"offer"};
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
  Open(PanelType::Quests);
  Driver.Step(5);
  Arrive();
  EXPECT_THAT(TakeLog(), IsEmpty()) << "he was invited a moment ago";
  WaitMinutes();
  Arrive();
  EXPECT_THAT(TakeLog(), ElementsAre("offer"));
}

}  // namespace
}  // namespace Brannick::Ui
