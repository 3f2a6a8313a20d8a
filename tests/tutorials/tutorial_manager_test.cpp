/*
 * Plays scripted tutorials and checks how the manager moves through their steps: waiting, tapping,
 * pausing, failing and giving up. Begin writes settings, tutorials, steps and Lua scripts into
 * tables, then initializes the manager and starts the tutorial "Initial". Tests that change
 * StepsId, StartMoment or LuaConfig must do so before Begin, which copies them into the tables.
 * Afterwards they read State(), the log and the recorded panels.
 */
#include "tutorials/tutorial_manager.h"

#include <gmock/gmock.h>

#include "data/root/local_data_manager.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/tutorials.h"
#include "model/tutorials/tutorials.h"
#include "platform/scene/game_object.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A tutorial of three steps whose scripts each test writes.
struct TutorialManagerTest : testing::Test, ModelServices {
  TutorialManagerTest() {
    LogIn();
    TestGameMaster::Use(Services);
    Services.SetCoroutineRunner(&Runner);
    Services.SetTutorialManager(&Manager);
  }
  // Manager is a member and dies before the base that holds Services, so its pointer is taken out
  // first.
  ~TutorialManagerTest() override { Services.SetTutorialManager(nullptr); }

  // The arguments are the Lua of steps 1 and 2 and the config that step 1 receives. Scripts land
  // between double quotes and configs between single quotes, so a script must quote with ' and a
  // config with ".
  void Begin(const std::string& first, const std::string& second = "",
             const std::string& config = "{}") {
    const std::string common =
        "local tutorials = GameMaster.FindGameMaster().ServiceLocator.TutorialManager ";
    Store<Tables::GameSettings>("{TutorialEnabled: 1, TutorialLuaConfig: '" + LuaConfig + "'}");
    Store<Tables::StaticTutorials>(
        "{Collection: [{Id: 4, Name: \"Initial\", TutorialVersion: 2, ClientVersion: \"1.0\","
        " StepsId: [" +
        StepsId + "], LuaScriptId: 4}, {Id: 7, Name: \"Later\", ClientVersion: \"1.0\"}]}");
    Store<Tables::StaticTutorialSteps>(
        "{Collection: [{Id: 1, StepNo: 1, LuaScriptId: 1, "
        "LuaConfig: '" +
        config +
        "'}, {Id: 2, StepNo: 2, LuaScriptId: 2},"
        "{Id: 3, StepNo: 3, LuaScriptId: 3}]}");
    // Script 4 belongs to the tutorial rather than to a step, and stays wholly empty without a
    // StartMoment. Step 3 gets nothing but the common line, so it doesn't wait.
    Store<Tables::StaticTutorialLuaScripts>(
        "{Collection: [{Id: 1, Contents: \"" + common + first + "\"}, {Id: 2, Contents: \"" +
        common + second + "\"}, {Id: 3, Contents: \"" + common + "\"}, {Id: 4, Contents: \"" +
        (StartMoment.empty() ? "" : common + StartMoment) + "\"}]}");
    Notify();
    Manager.Initialize();
    Manager.StartTutorial("Initial", {});
  }
  // Gives "start 0" while the first step waits and "start 1" in the second, so the number counts
  // from 0, unlike StepNo in the tables.
  std::string State() const {
    const TutorialSaveData* const data = Manager.CurrentTutorialData();
    return data ? data->Status + " " + std::to_string(data->StepNo) : "none";
  }

  std::string StepsId = "1, 2, 3";
  std::string StartMoment;
  std::string LuaConfig = R"({"Types": {"Brannick.Vantic": ["Brannick.Vantic.GameMaster"]}})";
  TutorialManager Manager{Services};
};

// The config reaches OnStart and makes step 1 wait. Once it is released, steps 2 and 3 follow
// within the same call, since neither waits.
TEST_F(TutorialManagerTest, ContinuesUnlessAScriptWaits) {
  Begin("function OnStart(config) tutorials.ShouldWait = config.Waits == 'yes' end", "",
        R"({"Waits": "yes"})");
  EXPECT_EQ(State(), "start 0");
  Manager.SetShouldWait(false);
  EXPECT_EQ(State(), "none");
  EXPECT_TRUE(Manager.IsTutorialCompleted("Initial"));
}

// However many steps follow each other, the stack doesn't grow.
TEST_F(TutorialManagerTest, MayHaveAnyNumberOfStepsThatDoNotWait) {
  struct Listener : Base::Living {
    // Notes where this call's own frame lies on the stack. If a step were started from inside the
    // one before, the address would move.
    void OnStep(const Ostrel::Core::EventArgs&) { Frames.push_back(__builtin_frame_address(0)); }
    std::vector<const void*> Frames;
  } listener;
  Manager.StepChanged.SubscribeOnceAsWeak({&listener, &Listener::OnStep});
  StepsId = "1, 2, 3, 3, 3";
  Begin("");
  EXPECT_EQ(State(), "none");
  ASSERT_EQ(listener.Frames.size(), 5);
  // Steps 2 and 5 lie three steps apart, so equal addresses show that nothing piled up between
  // them.
  EXPECT_EQ(listener.Frames[1], listener.Frames[4]);
}

// The click counts when the tag equals HandTag: "Other" leaves the step waiting, "Tab_Home" ends
// it. Step 2 waits too, or the tutorial would run on to its end.
TEST_F(TutorialManagerTest, WaitsForATap) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true tutorials.TutorialTag = 'Tab' "
      "tutorials.HandTag = 'Tab_Home' end",
      "function OnStart() tutorials.ShouldWait = true end");
  auto& tag = Platform::GameObject::Create("Tab").Add<Ui::TutorialTag>();
  tag.SetupTag("Other");
  tag.OnClick();
  EXPECT_EQ(State(), "start 0");
  tag.SetupTag("Tab_Home");
  tag.OnClick();
  EXPECT_EQ(State(), "start 1");
}

// OnStart itself succeeds; the error comes from the callback one second later, which Step(2)
// passes. Then the main screen must be shown exactly once.
TEST_F(TutorialManagerTest, EndsWhenAScriptFails) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true "
      "tutorials.Utils:WaitSeconds(1, function() error('late') end) end");
  EXPECT_EQ(State(), "start 0");
  Runtime.Step(2);
  EXPECT_EQ(State(), "none");
  EXPECT_THAT(Logger->TakeLines(), testing::Contains(HasSubstr("late")));
  const auto shown = Panels.Take();
  ASSERT_EQ(shown.size(), 1) << "the player would see no screen at all";
  EXPECT_EQ(shown[0].Type, PanelType::MainScreen);
}

// Here the error arises in a callback of script 4, not of the running step, so it is logged and
// step 1 goes on waiting.
TEST_F(TutorialManagerTest, ContinuesWhenAnotherScriptFails) {
  StartMoment = "tutorials.Utils:SubscribeOnPanelLoaded(5, function() error('other') end)";
  Begin("function OnStart() tutorials.ShouldWait = true end");
  Manager.NotifyPanelSwitch(static_cast<PanelType>(5));
  EXPECT_EQ(State(), "start 0");
  EXPECT_THAT(Logger->TakeLines(), testing::Contains(HasSubstr("other")));
}

// Whatever script the server sends, the player can use the whole game afterwards.
struct BadScriptTest : TutorialManagerTest, testing::WithParamInterface<const char*> {};
// Begin must return even for endless scripts. The second start has no effect, because the failed
// tutorial counts as completed.
TEST_P(BadScriptTest, EndsTheTutorialForGood) {
  Begin(GetParam());
  EXPECT_EQ(State(), "none");
  EXPECT_TRUE(Manager.IsTutorialCompleted("Initial"));
  EXPECT_FALSE(Logger->TakeLines().empty());
  Manager.StartTutorial("Initial", {});
  EXPECT_EQ(State(), "none");
}
// In order: a syntax error, an endless loop, memory that grows by 9999 characters a pass, an
// unknown function, an error at the finish, a finish requested from within OnFinish, and a pause
// and resume within OnStart.
INSTANTIATE_TEST_SUITE_P(
    Scripts, BadScriptTest,
    testing::Values(
        "function OnStart( end", "function OnStart() while true do end end",
        "function OnStart() local t = {} while true do t[#t + 1] = ('x'):rep(9999) end end",
        "function OnStart() tutorials.Nothing() end", "function OnFinish() error('no') end",
        "function OnFinish() tutorials:OnFinish() end",
        "function OnStart() tutorials:Pause() tutorials:Resume() end"));

// The lone brace can't be parsed, so the scripts have no list of types. Each also accepts an empty
// log.
TEST_F(TutorialManagerTest, EndsWithoutTheClassesThatItNeeds) {
  LuaConfig = "{";
  Begin("");
  EXPECT_EQ(State(), "none");
  EXPECT_TRUE(Manager.IsTutorialCompleted("Initial"));
  EXPECT_THAT(Logger->TakeLines(), testing::Each(testing::Not(HasSubstr("Exception"))));
}

// The report about an outdated tutorial must not end another tutorial that starts at once.
TEST_F(TutorialManagerTest, AnOutdatedTutorialDoesNotDisturbOthers) {
  Services.LocalData()->TutorialStartedId().Set({{"Later", 6}});
  StartMoment = "tutorials:StartTutorial('Initial')";
  Begin("function OnStart() tutorials.ShouldWait = true end");
  EXPECT_EQ(State(), "start 0");
  EXPECT_TRUE(Manager.IsTutorialCompleted("Later"));
}

TEST_F(TutorialManagerTest, ScriptsOpenScreensAtATab) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true "
      "GameMaster.FindGameMaster().ServiceLocator.PanelsManager:ShowPanel(4, nil, nil, 2) end");
  const auto shown = Panels.Take();
  ASSERT_EQ(shown.size(), 1);
  EXPECT_EQ(shown[0].Type, PanelType::MainScreen);
  EXPECT_EQ(Panels.LastTab, PanelTab(2));
}

// The script still holds the data after the stop, so the object must outlive the tutorial and keep
// the changed status.
TEST_F(TutorialManagerTest, ScriptsMayKeepTheProgressData) {
  Begin(
      "function OnStart() local data = tutorials.CurrentTutorialData data.Status = 'told' "
      "tutorials:StopTutorial() print(data.Type .. data.Status) end");
  EXPECT_THAT(Logger->TakeLines(), testing::Contains(HasSubstr("Initialtold")));
}

// Step 1 adds two actions for step 2. They run after that step's OnStart, the later one first.
TEST_F(TutorialManagerTest, CallsTheLastAddedActionOfAStepFirst) {
  Begin(
      "function OnStart() local utils = tutorials.Utils "
      "utils:InvokeInStep(2, function() print('told first') end) "
      "utils:InvokeInStep(2, function() print('told last') end) end",
      "function OnStart() print('told before') tutorials.ShouldWait = true end");
  std::vector<std::string> told = Logger->TakeLines();
  std::erase_if(told, [](const auto& line) { return line.find("told") == std::string::npos; });
  EXPECT_THAT(told, ElementsAre(HasSubstr("before"), HasSubstr("last"), HasSubstr("first")));
}

// Hear is added twice but is one function value, so it is called once. Panel 4 has no subscriber
// and must add no line.
TEST_F(TutorialManagerTest, CallsASubscribedFunctionOncePerScreen) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true local utils = tutorials.Utils "
      "local function Hear() print('heard ' .. utils:GetType(utils)) end "
      "utils:SubscribeOnPanelLoaded(5, Hear) utils:SubscribeOnPanelLoaded(5, Hear) "
      "utils:SubscribeOnPanelLoaded(5, function() print('another') end) end");
  // Empties the log, since the exact comparison below would trip over lines from the start.
  Logger->TakeLines();
  Manager.NotifyPanelSwitch(static_cast<PanelType>(4));
  Manager.NotifyPanelSwitch(static_cast<PanelType>(5));
  EXPECT_THAT(Logger->TakeLines(),
              ElementsAre(HasSubstr("heard Brannick.Vantic.UI.General.TutorialUtils"),
                          HasSubstr("another")));
}

// No object carries the tag "Nowhere", so the step can't go on. After 20 seconds it still waits;
// by 23 it has been given up, and the tooltip that the script switched off is on again.
TEST_F(TutorialManagerTest, EndsWithoutProgress) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true tutorials.TutorialTag = 'Nowhere' "
      "tutorials.ShowHeroCardTooltip = false end");
  for (int i = 0; i < 20; ++i)
    Runtime.Step(1);
  EXPECT_EQ(State(), "start 0");
  for (int i = 0; i < 3; ++i)
    Runtime.Step(1);
  EXPECT_EQ(State(), "none");
  EXPECT_TRUE(Manager.ShowHeroCardTooltip()) << "the next one may need them";
  EXPECT_THAT(Panels.Toasts, ElementsAre("T_TUTORIAL_ABORTED"));
}

// OnSkip reaches the script, which stops waiting, so step 2 comes up and waits in its turn.
TEST_F(TutorialManagerTest, CanBePausedAndSkipped) {
  Begin(
      "function OnStart() tutorials.ShouldWait = true end "
      "function OnSkip() tutorials.ShouldWait = false end",
      "function OnStart() tutorials.ShouldWait = true end");
  Manager.Pause();
  EXPECT_FALSE(Manager.IsAnyTutorialActive());
  Manager.StartTutorial("Later", {});
  EXPECT_FALSE(Manager.IsTutorialCompleted("Later")) << "the one put aside comes first";
  Manager.Resume();
  EXPECT_EQ(State(), "start 0");
  Manager.OnSkip();
  EXPECT_EQ(State(), "start 1");
}

}  // namespace
}  // namespace Brannick
