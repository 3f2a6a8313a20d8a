// The tutorials of a new player, with a real server.
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <optional>
#include <set>
#include <thread>

#include "app/contract/application_controller.h"
#include "app/contract/panel_instance.h"
#include "app/contract/tutorials.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/item.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/root/player_login_manager.h"
#include "data/root/projected_server_time.h"
#include "data/tables/player/progress.h"
#include "data/tables/player/server_state.h"
#include "data/tables/static/game_settings.h"
#include "model/events/events.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "model/tutorials/tutorial_steps.h"
#include "model/tutorials/tutorials.h"
#include "net/contract/network_communicator.h"
#include "net/requests/start_requests.h"
#include "platform/device/host.h"
#include "platform/frame/finally.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/input.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_view.h"
#include "scripting/lua_manager.h"
#include "tests/support/application/running_game.h"
#include "tests/support/application/steady_player.h"
#include "tests/support/framework/recording_logger.h"
#include "tests/support/tables/written_tables.h"
#include "tutorials/tutorial_views.h"
#include "ui/cards/screens.h"
#include "ui/toolkit/tutorials/tutorial_tag.h"

namespace Brannick {
namespace {

using Platform::Camera;
using Platform::Vector2;

constexpr int64_t kNoon = 1'797'422'400;
// A common phone, a tablet, a wide window and a small phone.
constexpr std::pair<int, int> kWindows[] = {{1080, 1920}, {1536, 2048}, {1920, 1080}, {360, 640}};
constexpr int kNerin = 124;  // the hero of the first summon
constexpr int kKesh = 106;   // the hero whom Nerin replaces in the team

// A new player who does what he is told: he taps where the hand points, and closes what he has
// read.
struct GuidedPlayer : RunningGame {
  explicit GuidedPlayer(const std::filesystem::path& folder = {}, int64_t now = kNoon)
      : RunningGame({.EnemyStrength = 0.3,
                     .IsGreeted = true,
                     .HasTutorials = true,
                     .SteadyStart = now,
                     .Folder = folder}) {
    Driver.BeforeFrame = [this, wait = Driver.BeforeFrame] {
      wait();
      _isRestarting &= Services() != nullptr;
      if (_isRestarting) std::this_thread::sleep_for(std::chrono::milliseconds(16));
    };
    // The time limit is high: during the start, the game's clock follows the real time, and the
    // machine may be busy.
    const auto isAsked = [&] { return Driver.IsSeen("PrivacyPolicy/Panel"); };
    EXPECT_TRUE(RunUntil([&] { return isAsked() || IsOver() || !Step().empty(); }, 600));
    if (isAsked()) static_cast<void>(Driver.Tap("Accept"));
  }

  // Restarts in real time, because the threads of the game have two seconds to end.
  void Restart(const std::function<void()>& restart) {
    _isRestarting = true;
    restart();
  }

  // Lets the server send a tutorial of one step, and starts it.
  void Teach(const std::string& name, const std::string& onStart) {
    const auto table = [](std::string_view type, const std::string& row) {
      return std::pair(std::string(type), WrittenBytes(type, "{Collection: [" + row + "]}"));
    };
    const std::string script =
        "local services = GameMaster.FindGameMaster().ServiceLocator "
        "local tutorials = services.TutorialManager function OnStart() " +
        onStart + " end";
    Server.SetScript(
        "api/player/void",
        {.Times = 1,
         .Tables = {table("StaticTutorials", "{Id: 99, Name: \"Lesson " + name +
                                                 "\", ClientVersion: \"1.0\", StepsId: [99]}"),
                    table("StaticTutorialSteps", "{Id: 99, StepNo: 1, LuaScriptId: 99}"),
                    table("StaticTutorialLuaScripts", "{Id: 99, Contents: \"" + script + "\"}")}});
    Services()->NetworkCommunicator()->SendRequest(
        std::make_shared<Net::EmptyRequest>(*Services()->LoginManager(), false));
    Driver.Advance(1);
    Services()->TutorialManager()->StartTutorial("Lesson " + name);
    Driver.Advance(1);
  }

  // Returns the running tutorial and its step, such as "Initial 2", or an empty string.
  std::string Step() const {
    const auto* const tutorials = Services() ? Services()->TutorialManager() : nullptr;
    const auto* const data = tutorials ? tutorials->CurrentTutorialData() : nullptr;
    return data ? data->Type + " " + std::to_string(data->StepNo + 1) : "";
  }
  bool IsOver() const {
    const auto* const tutorials = Services() ? Services()->TutorialManager() : nullptr;
    return tutorials && tutorials->IsTutorialCompleted("Initial2");
  }

  // Null while the game restarts.
  IPanelsManager* Screens() const { return Services() ? Services()->PanelsManager() : nullptr; }

  const TutorialHand* Hand() {
    auto* const object = Driver.Find("PanelsManager/TutorialHand");
    const auto* const hand = object ? object->Get<TutorialHand>() : nullptr;
    return hand && hand->IsShown() ? hand : nullptr;
  }
  Vector2 HandPlace() {
    return Camera::Main().WorldToScreenPoint(Hand()->Transform().Position()).Flat();
  }
  // Whether the hand points at the middle of the object that the step asks for.
  bool IsHandInPlace() {
    const std::string& wanted = Services()->TutorialManager()->HandTag();
    const auto tags = Driver.Find("PanelsManager")->GetAllInChildren<Ui::TutorialTag>(false);
    return std::ranges::any_of(tags, [&](const Ui::TutorialTag* tag) {
      const Platform::Transform& object = tag->Rect() ? *tag->Rect() : tag->Transform();
      const auto place = Camera::Main().WorldToScreenPoint(object.Position()).Flat();
      return tag->Tag() == wanted && (place - HandPlace()).Length() < 1;
    });
  }

  // Returns true if the step's text is visible, or if the step has none.
  bool IsTextSeen() {
    const auto* const data = Services()->TutorialManager()->CurrentTutorialData();
    const auto tutorial = Services()->DataRoot()->TutorialsCache().GetTutorial(data->Type);
    const auto step = tutorial->Steps()[static_cast<size_t>(data->StepNo)];
    return !step->Config().Contains("TextTag") || Driver.IsSeen("Bubble");
  }

  static Platform::Rect PlaceOf(const Platform::GameObject& object) {
    const auto corners = object.Transform().AsRectangle()->WorldCorners();
    const Vector2 size = (corners[2] - corners[0]).Flat();
    return {corners[0].X, corners[0].Y, size.X, size.Y};
  }
  // Returns the skip button, or null while there is nothing to skip.
  const Platform::GameObject* Skip() {
    const auto* const button = Driver.Find("PanelsManager/TutorialSkip");
    return button && button->Get<TutorialSkipButton>()->IsShown() ? button : nullptr;
  }
  bool IsOnSkip(Vector2 point) {
    const auto* const button = Skip();
    return button && PlaceOf(*button).Contains(Camera::Main().ScreenToWorldPoint(point).Flat());
  }
  bool IsAnyTarget(const std::function<bool(const Platform::Rect&)>& test) {
    const std::string& wanted = Services()->TutorialManager()->HandTag();
    const auto tags = Driver.Find("PanelsManager")->GetAllInChildren<Ui::TutorialTag>(false);
    return std::ranges::any_of(tags, [&](const Ui::TutorialTag* tag) {
      return tag->Tag() == wanted && test(PlaceOf(tag->Object()));
    });
  }
  bool IsOnTarget(Vector2 point) {
    const Vector2 place = Camera::Main().ScreenToWorldPoint(point).Flat();
    return IsAnyTarget([&](const Platform::Rect& target) { return target.Contains(place); });
  }
  // Whether the skip button covers nothing that has to be tapped.
  bool IsTargetFree() {
    const auto* const button = Skip();
    return !button || !IsAnyTarget([&](const Platform::Rect& target) {
      return target.Overlaps(PlaceOf(*button));
    });
  }

  // Taps, swipes and scrolls outside the hand's target, and checks that this does nothing.
  void Fidget() {
    const auto look = [&] {
      const Vector2 place = HandPlace();
      return std::tuple(Step(), std::lround(place.X), std::lround(place.Y));
    };
    const auto before = look();
    const Vector2 size = Platform::ScreenView::Current().ScreenSize();
    auto& input = Platform::Input::Current();
    for (const Vector2 part : {Vector2{0.1F, 0.04F}, {0.5F, 0.04F}, {0.06F, 0.5F}, {0.5F, 0.95F}}) {
      const Vector2 point{part.X * size.X, part.Y * size.Y};
      if (IsOnSkip(point) || IsOnTarget(point)) continue;
      Driver.TapAt(point);
      input.ReportPress(point);
      for (const float fraction : {0.1F, 0.2F, 0.3F, 0.4F}) {
        input.ReportMove(point + Vector2{size.X * fraction, 0});
        Driver.Step();
      }
      input.ReportRelease();
      input.ReportScroll({0, 300});
      Driver.Step();
    }
    Driver.PressBack();
    Driver.Advance(0.3);
    ASSERT_TRUE(Hand()) << Driver.Dump();
    EXPECT_EQ(look(), before) << "input outside the hand's target must not change the screen";
  }
  // Calls `Fidget` once in each step, as soon as the hand rests, and then changes the window's
  // shape. Returns true when the hand rests again after that.
  bool HasTriedEverything() {
    if (!Window) return true;
    const Vector2 place = HandPlace();
    if (std::exchange(_handPlace, place) != place) return false;
    if (_triedStep == Step()) {
      EXPECT_TRUE(IsHandInPlace()) << Step();
      EXPECT_TRUE(IsTextSeen()) << Step();
      EXPECT_TRUE(IsTargetFree()) << Step();
      EXPECT_TRUE(!Skip() || Team().size() == 5)
          << "skipping would leave the player without a full team at " << Step();
      std::string name = "tutorial_" + Step() + "_" + std::to_string(*Window) + ".png";
      std::ranges::replace(name, ' ', '_');
      Driver.Picture(name);
      return true;
    }
    _triedStep = Step();
    Fidget();
    Window = (*Window + 1) % std::size(kWindows);
    const auto [width, height] = kWindows[*Window];
    Platform::Host::Current().Device().Screen.Resize(width, height);
    return false;
  }

  void Act() {
    const auto top = Screens() ? Screens()->GetTopMostPanel() : nullptr;
    if (top && top->Type() == PanelType::Reload) {  // after a lost connection
      return Restart([&] { static_cast<void>(Driver.Tap("GameReloadPanel/OkButtonClicked")); });
    }
    if (Step().empty() || !top) return;
    using enum PanelType;
    EXPECT_THAT(top->Type(), testing::AnyOf(MainScreen, Battle, BattleVictory, SummonPreview,
                                            SummonAnimation, Dialogue, Intro, TutorialTooltip,
                                            TutorialLegendTooltip, TutorialBlocksTooltip))
        << "unexpected screen at " << Step();
    if (Hand()) {
      if (!HasTriedEverything()) return;
      Driver.Advance(0.6);  // the button may still be sliding in, away from a slow finger
      if (!Hand()) return;
      Platform::Input::Current().ReportPress(HandPlace());
      Driver.Advance(Window ? 0.5 : 0.01);  // slow hands can do every lesson, too
      Driver.Release();
      return;
    }
    for (const char* const read :
         {"TutorialTooltipWithMessage/Bubble/Button", "TutorialLegendTooltip/Bubble/Button",
          "DialogueSingleChoiceDisplay[0]", "IntroPanel/Skip"}) {
      if (Driver.IsSeen(read)) return static_cast<void>(Driver.Tap(read));
    }
    if (top->Type() == Battle) return Fight();
    if (top->Type() == Dialogue || top->Type() == SummonAnimation) {
      Driver.TapAt(Platform::ScreenView::Current().ScreenSize() * 0.5F);
    }
  }
  // Taps one tile, a different one at each call.
  void Fight() {
    const int slot = _triedSlots++ % 42;
    static_cast<void>(
        Driver.Tap("Slot (" + std::to_string(slot % 7) + ";" + std::to_string(slot / 7) + ")"));
  }
  testing::AssertionResult WinAlone() {
    return RunUntil(
        [&] {
          static_cast<void>(Driver.Tap("NewBattleItemPopup/Continue"));
          Fight();
          return Screens()->IsVisible(PanelType::BattleVictory);
        },
        400);
  }
  testing::AssertionResult FollowUntil(const std::function<bool()>& condition) {
    int frames = 0;
    return RunUntil(
        [&] {
          if (condition()) return true;
          if (++frames % 20 == 0) Act();
          return testing::Test::HasFailure();
        },
        400);
  }

  std::vector<int> Team() const {
    std::vector<int> heroes;
    for (const auto& place : Services()->DataRoot()->HeroesTeams().GetTeam(1).Slots())
      if (place.HasHero()) heroes.push_back(place.Hero()->Template()->Data().Id());
    return heroes;
  }

  // Checks for a won battle, one new hero and a changed team.
  void CheckResult() const {
    const auto& player = Services()->DataRoot()->CurrentPlayer();
    EXPECT_EQ(player.GetLevelNo(Tables::LevelType::Campaign), 2);
    EXPECT_EQ(Services()->DataRoot()->HeroesInventory().Data().size(), 6U);
    EXPECT_EQ(Team().size(), 5U);
    EXPECT_THAT(Team(), testing::Contains(kNerin));
    EXPECT_THAT(Team(), testing::Not(testing::Contains(kKesh)));
    EXPECT_EQ(Server.Complaints(), std::vector<std::string>());
  }

  // The index of the window's shape in `kWindows`. If null, the window keeps its shape, and the
  // player only does what he is told.
  std::optional<size_t> Window;

 private:
  bool _isRestarting = false;
  int _triedSlots = 0;
  Vector2 _handPlace;
  std::string _triedStep;
};

// Returns an answer that refuses the request.
Server::Script Refusal() {
  const auto alert = WrittenBytes<Tables::Alert>("{Msg: \"Not now\"}");
  return {.Times = 1,
          .Text = "FB\n" + std::to_string(alert.size()) + "\nAlert:0\n" +
                  std::string(alert.begin(), alert.end())};
}

// The window changes its shape at every step. Each test begins with another shape, so that together
// they show each step in each shape.
struct GuidedPlayerTest : testing::TestWithParam<size_t> {};
INSTANTIATE_TEST_SUITE_P(Windows, GuidedPlayerTest, testing::Range<size_t>(0, std::size(kWindows)));

TEST_P(GuidedPlayerTest, WinsABattleSummonsAHeroAndChangesTheTeam) {
  GuidedPlayer player;
  player.Window = GetParam();
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

// In the first battle, a barricade stands beside the wolf.
TEST(TutorialsTest, LightUpOnlyTilesThatHitTheWolf) {
  GuidedPlayer player;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial 5" && player.Hand(); }));
  const auto* const battle = player.Runtime.FindAll<BattleScene::VanticGameController>().front();
  const auto& wave = battle->GameConfig().EnemiesWaves().CurrentWave();
  int lit = 0;
  for (const auto* const tile : player.Runtime.FindAll<BattleScene::VanticItemBase>()) {
    if (!tile->Picture().IsHighlighted()) continue;
    ++lit;
    for (const auto* const enemy : wave.GetHeroes(tile->Position().X))
      EXPECT_FALSE(enemy->IsObstacle()) << "column " << tile->Position().X;
  }
  EXPECT_GT(lit, 1);
}

// The game ends once in each step, while the step's request is on its way.
TEST(TutorialsTest, ContinueAfterTheGameWasKilled) {
  const auto folder =
      std::filesystem::path(testing::TempDir()) / ("killed_tutorials_" + std::to_string(getpid()));
  std::set<std::string> killedAt;
  for (bool isOver = false; !isOver && !HasFailure();) {
    GuidedPlayer player(folder, kNoon + 60 * std::ssize(killedAt));
    ASSERT_TRUE(player.FollowUntil([&] {
      return player.IsOver() || (!player.Step().empty() && !killedAt.contains(player.Step()));
    })) << player.Step();
    isOver = player.IsOver();
    if (isOver) player.CheckResult();
    killedAt.insert(player.Step());
    player.Act();
  }
  EXPECT_GT(killedAt.size(), 20U);
  std::filesystem::remove_all(folder);
}

TEST(TutorialsTest, StayCompletedOnAnotherDevice) {
  const auto folder =
      std::filesystem::path(testing::TempDir()) / ("other_device_" + std::to_string(getpid()));
  // Removes the folder after the player is destroyed, since he still writes into it then.
  const Platform::Finally removal([&] { std::filesystem::remove_all(folder); });
  std::string token;
  {
    GuidedPlayer player(folder / "old");
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial 2" && player.Hand(); }));
    ASSERT_TRUE(player.Driver.Tap("PanelsManager/TutorialSkip"));
    ASSERT_TRUE(player.CloseAllPopups());
    token = player.Services()->LoginManager()->Token();
  }
  std::filesystem::create_directories(folder / "new");
  std::filesystem::rename(folder / "old/server", folder / "new/server");
  GuidedPlayer player(folder / "new", kNoon + 600);
  ASSERT_TRUE(player.RunUntil([&] { return !player.Step().empty(); }, 600))
      << "a new player gets the tutorial";
  player.Restart([&] {
    const auto server = player.Services()->LocalData()->ServerType().Get();
    player.Services()->LoginManager()->ChangeLogin(token, server);
  });
  const auto isRunning = [&] {
    const auto* const panels = player.Services() ? player.Services()->PanelsManager() : nullptr;
    return panels && panels->IsVisible(PanelType::MainScreen);
  };
  ASSERT_TRUE(player.RunUntil([&] { return !isRunning(); }, 600));
  ASSERT_TRUE(player.RunUntil(isRunning, 600));
  EXPECT_EQ(player.Services()->LoginManager()->Token(), token);
  EXPECT_TRUE(player.CloseAllPopups());
  EXPECT_EQ(player.Step(), "");
  EXPECT_TRUE(player.Services()->TutorialManager()->IsTutorialCompleted("Initial"));
  EXPECT_TRUE(player.Driver.Tap("BottomMenu/Shop"));
}

TEST(TutorialsTest, KeepTheListStillWhileTheyPointAtAHero) {
  GuidedPlayer player;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial2 9" && player.Hand(); }));
  player.Driver.Advance(1);
  const auto& finger = player.Driver.Find("TutorialHand/Finger")->Transform();
  const auto isTapping = [&, before = finger.LocalPosition()] {
    return finger.LocalPosition() != before;
  };
  EXPECT_TRUE(player.RunUntil(isTapping, 2));
  const Vector2 place = player.HandPlace();
  const auto drag = [&](Vector2 from) {
    auto& input = Platform::Input::Current();
    input.ReportPress(from);
    for (int i = 1; i <= 8; ++i) {
      input.ReportMove(from + Vector2{0, 40.0F * static_cast<float>(i)});
      player.Driver.Step();
    }
    input.ReportRelease();
    player.Driver.Advance(1);
  };
  const auto tags = player.Driver.Find("BattlePanel")->GetAllInChildren<Ui::TutorialTag>(false);
  const auto card = std::ranges::find(tags, player.Services()->TutorialManager()->HandTag(),
                                      [](const Ui::TutorialTag* tag) { return tag->Tag(); });
  ASSERT_NE(card, tags.end());
  const auto height = [&] { return (*card)->Transform().Position().Y; };
  const float before = height();
  drag(place);
  ASSERT_TRUE(player.Hand());
  EXPECT_EQ(height(), before);
  Platform::Input::Current().ReportPress(place);
  player.Driver.Advance(1);
  EXPECT_FALSE(player.Screens()->IsVisible(PanelType::HeroCardTooltipPopup))
      << "no tooltip opens above the list";
  Platform::Input::Current().ReportRelease();
  ASSERT_TRUE(player.Driver.Tap("PanelsManager/TutorialSkip"));
  drag(place);
  EXPECT_NE(height(), before) << "the list can be scrolled again";
}

// The player can't swipe the tab away, not even before the tab has come to rest.
TEST(TutorialsTest, KeepTheTabStillWhileTheyPointAtIt) {
  GuidedPlayer player;
  const auto isAt = [&](std::string_view step) { return player.Step() == step && player.Hand(); };
  ASSERT_TRUE(player.FollowUntil([&] { return isAt("Initial 2"); }));
  const float handX = player.HandPlace().X;
  for (const std::string_view step : {"Initial 2", "Initial2 8"}) {
    ASSERT_TRUE(player.FollowUntil([&] { return isAt(step); }));
    player.Driver.Advance(0.1);
    ASSERT_TRUE(player.Driver.Drag("HomeScreenPanel/Battle", {-250, 0}));
    player.Driver.Advance(1);
    ASSERT_TRUE(isAt(step));
    EXPECT_NEAR(player.HandPlace().X, handX, 1) << step;
  }
}

// Uses an advanced player, since he can open all screens of this test. Events with stages are an
// exception, since they show their rules instead of an explanation.
TEST(TutorialsTest, ExplainAScreenAtItsFirstVisitOnly) {
  RunningGame game({.IsVeteran = true, .IsGreeted = true, .HasTutorials = true});
  ASSERT_TRUE(game.Start());
  // A message on the main screen tells the player about the new screens.
  ASSERT_TRUE(game.RunUntilShown(PanelType::TutorialTooltip));
  game.Driver.Advance(0.3);  // the message fades in
  game.Driver.Picture("new_ways.png");
  ASSERT_TRUE(game.Driver.Tap("TutorialTooltipWithMessage/Bubble/Button"));
  ASSERT_TRUE(game.CloseAllPopups()) << "the explanation is shown again";
  const auto& services = *game.Services();
  IPanelsManager& screens = *services.PanelsManager();
  // Closes the screen's popups first, since the explanation must come after them.
  const auto isExplained = [&](PanelType screen) {
    const auto top = [&] { return screens.GetTopMostPanel()->Type(); };
    const auto isRead = [&] { return !game.Driver.IsSeen("TutorialTooltipWithMessage/Bubble"); };
    for (game.Driver.Advance(1); top() != screen && isRead(); game.Driver.Advance(1))
      game.Driver.PressBack();
    return !isRead();
  };
  std::vector<PanelOpening> openings = {PanelType::TowerPanel, PanelType::Portal,
                                        PanelType::ArenaRanking, PanelType::Missions};
  for (const auto& event :
       services.DataRoot()->EventsCache().GetAllActive(services.ProjectedServerTime()))
    openings.push_back({event->Data()->PanelType(), Ui::EventConfig{event}});
  EXPECT_GT(openings.size(), 8U);
  for (const PanelOpening& opening : openings) {
    const std::string name(Base::EnumName(opening.Type));
    SCOPED_TRACE(name);
    for (const bool isFirst : {true, false}) {
      screens.Open(opening);
      ASSERT_TRUE(game.RunUntilShown(opening.Type));
      const bool isTold = isFirst && opening.Type != PanelType::BestScoreEventPanel;
      EXPECT_EQ(isExplained(opening.Type), isTold);
      game.Driver.Picture("first_visit_" + name + (isFirst ? "" : "_again") + ".png");
      if (isTold) {
        EXPECT_TRUE(game.Driver.Tap("TutorialTooltipWithMessage/Bubble/Button"));
        game.Driver.Advance(0.5);
        EXPECT_EQ(screens.GetTopMostPanel()->Type(), opening.Type)
            << "the explanation was opened above a popup";
      }
      game.Driver.PressBack();
      ASSERT_TRUE(game.RunUntilShown(PanelType::MainScreen));
    }
  }
}

// The explanation comes in the first level that needs the rule, and closes by itself.
TEST(TutorialsTest, ExplainARuleWithoutInterruptingThePlayer) {
  for (const bool pauses : {false, true}) {
    GuidedPlayer player;
    ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
    auto& driver = player.Driver;
    const auto isTold = [&] { return driver.IsSeen("TutorialTooltipWithMessage/Bubble"); };
    ASSERT_TRUE(player.RunUntil([&] {
      static_cast<void>(driver.Tap("NewBattleItemPopup/Continue"));
      return isTold();
    }));
    driver.Advance(0.5);
    driver.Picture("tutorial_rule.png");
    if (pauses) {
      EXPECT_TRUE(driver.Tap("BattlePanel/Pause"));
    } else {
      player.Fight();
    }
    EXPECT_TRUE(player.RunUntil([&] { return !isTold(); }, 2));
    EXPECT_EQ(player.Step(), "");
    EXPECT_TRUE(player.Services()->TutorialManager()->IsTutorialCompleted("Colours"));
    EXPECT_TRUE(driver.IsSeen("BattlePanel/Auto"));
    if (!pauses) continue;
    EXPECT_EQ(player.Runtime.Time().TimeScale, 0);
    EXPECT_TRUE(driver.Tap("VanticPausePanel/Window/Leave")) << "the player can leave the battle";
  }
}

// The lesson highlights tiles of the board. A tap on any of them shows what the text means.
TEST(TutorialsTest, ExplainARuleWithTilesThatShowIt) {
  struct Lesson {
    uint16_t Level;
    std::string_view Rule;
    std::string_view Removed;
  };
  for (const auto& [level, rule, removed] :
       {Lesson{3, "Walls", "Wall"}, Lesson{5, "Bombs", "VerticalBomb"},
        Lesson{11, "Poison", "Poison"}}) {
    SCOPED_TRACE(rule);
    const auto folder = SteadyPlayer::FolderFor("lit_tiles");
    const Platform::Finally removal([&] { std::filesystem::remove_all(folder); });
    { const SteadyPlayer newcomer({.Folder = folder}); }
    SteadyPlayer::ChangeAccount(folder, [&](Server::Account& account) {
      account.Player->NoCampaign = level;
      std::erase_if(account.Tutorials, [&](const auto& tutorial) {
        return tutorial->Type == rule || tutorial->Type == "FirstLevels";
      });
    });
    SteadyPlayer player({.Folder = folder});
    for (const char* const button : {"Home/Battle", "Foot/Fight"})
      ASSERT_TRUE(player.Tap(button));
    ASSERT_TRUE(player.Until([&] {
      static_cast<void>(player.Driver.Tap("NewBattleItemPopup/Continue"));
      return player.Driver.IsSeen("TutorialTooltipWithMessage/Bubble");
    }));
    std::string lit;
    const auto count = [&] {
      int found = 0;
      for (const auto* const tile : player.Runtime.FindAll<BattleScene::VanticItemBase>()) {
        const auto [x, y] = tile->Position();
        if (tile->Picture().IsHighlighted())
          lit = "Slot (" + std::to_string(x) + ";" + std::to_string(y) + ")";
        found += tile->Item() && tile->Item()->ToString() == removed;
      }
      return found;
    };
    const int before = count();
    ASSERT_TRUE(player.Tap(lit));
    player.Driver.Advance(1);
    EXPECT_LT(count(), before);
  }
}

TEST(TutorialsTest, ContinueWhenTheServerFailsOnce) {
  GuidedPlayer player;
  for (const char* const path : {"api/campaign/battlebegin", "api/campaign/battleend",
                                 "api/heroes/summon", "api/heroes/teamedit", "api/player/void"}) {
    player.Server.SetScript(path, {.Times = 1, .Status = 503});
  }
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

TEST(TutorialsTest, ContinueAfterALostConnection) {
  GuidedPlayer player;
  for (const char* const step : {"Initial 2", "Initial2 5", "Initial2 8", "Initial2 11"}) {
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == step && player.Hand(); })) << step;
    player.Server.Stop();
    player.Act();
    player.Driver.Step();
    EXPECT_FALSE(player.Driver.Tap("PanelsManager/TutorialSkip"))
        << "the tutorial can't be skipped during a request";
    EXPECT_TRUE(player.RunUntilShown(PanelType::Reload));
    player.Server.Start();
    player.Driver.Advance(10);  // lets the server answer the remaining requests
    player.Act();
    ASSERT_TRUE(player.RunUntil([&] { return !player.Screens(); }));
  }
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

TEST(TutorialsTest, ContinueAfterARefusedFight) {
  GuidedPlayer player;
  for (const char* const step : {"Initial 2", "Initial 3", "Initial2 8", "Initial2 11"}) {
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == step && player.Hand(); })) << step;
    player.Server.SetScript("api/campaign/battlebegin", Refusal());
  }
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

// The game pauses a tutorial for some questions, such as whether to restore another player. In this
// test, the player finishes the tutorial's step during the pause.
TEST(TutorialsTest, ContinueAfterAnInterruptingQuestion) {
  GuidedPlayer player;
  for (const std::string_view step : {"Initial 3", "Initial2 5", "Initial2 11"}) {
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == step && player.Hand(); })) << step;
    player.Act();
    auto& tutorials = *player.Services()->TutorialManager();
    tutorials.Pause();
    ASSERT_TRUE(player.RunUntil([&] {
      if (step != "Initial2 5") return !player.Driver.IsSeen("Foot/Fight");
      static_cast<void>(player.Driver.Tap("SummonAnimationScreen"));
      return bool(player.Driver.Tap("Single/Claim"));
    }));
    tutorials.Resume();
    static_cast<void>(player.Driver.Tap("SummonPreviewScreen/Back"));
  }
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

// The free summon may have been used on another device.
TEST(TutorialsTest, EndWhenTheSummonIsRefused) {
  GuidedPlayer player;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial2 5" && player.Hand(); }));
  player.Server.SetScript("api/heroes/summon", Refusal());
  player.Act();
  ASSERT_TRUE(player.RunUntil([&] { return bool(player.Driver.Tap("SummonPreviewScreen/Back")); }));
  EXPECT_TRUE(player.RunUntil([&] { return player.Step().empty(); }, 3));
  ASSERT_TRUE(player.CloseAllPopups());
  EXPECT_TRUE(player.Driver.Tap("BottomMenu/Shop"));
}

// The server may not know that the player has skipped the first tutorial.
TEST(TutorialsTest, LeaveOutTheFirstOneOnceItsLevelIsWon) {
  GuidedPlayer player;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial 2" && player.Hand(); }));
  ASSERT_TRUE(player.Driver.Tap("PanelsManager/TutorialSkip"));
  for (const char* const button : {"Home/Battle", "Foot/Fight"})
    ASSERT_TRUE(player.RunUntil([&] { return bool(player.Driver.Tap(button)); })) << button;
  ASSERT_TRUE(player.WinAlone());
  player.Server.SetScript("api/player/init",
                          {.Tables = {{std::string(Tables::PlayerTutorialRef::TypeName),
                                       WrittenBytes<Tables::PlayerTutorialRef>(
                                           "{Id: 1, Type: \"Initial\", Step: 1}")}}});
  player.Restart([&] { player.Services()->ApplicationController()->ReloadGame("", true); });
  ASSERT_TRUE(player.RunUntil([&] { return !player.Services(); }, 600));
  ASSERT_TRUE(player.RunUntil([&] { return !player.Step().empty(); }, 600));
  EXPECT_EQ(player.Step(), "Initial2 1");
  EXPECT_TRUE(player.RunUntilShown(PanelType::Intro)) << "the story is told after the restart";
  ASSERT_TRUE(player.FollowUntil([&] { return player.IsOver(); }));
  player.CheckResult();
}

// The second tutorial is about the free summon and its hero.
TEST(TutorialsTest, LeaveOutTheSecondOneAfterASummonWithoutHelp) {
  GuidedPlayer player;
  auto& driver = player.Driver;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial 2" && player.Hand(); }));
  ASSERT_TRUE(driver.Tap("PanelsManager/TutorialSkip"));
  ASSERT_TRUE(player.CloseAllPopups());
  for (const char* const button :
       {"BottomMenu/Summon", "SummonCardInstanceBehaviour[3]", "SummonPreviewScreen/Summon",
        "Single/Claim", "SummonPreviewScreen/Back", "BottomMenu/Home", "Home/Battle",
        "Foot/Fight"}) {
    ASSERT_TRUE(player.RunUntil([&] {
      static_cast<void>(driver.Tap("SummonAnimationScreen"));  // opens the present with the hero
      return bool(driver.Tap(button));
    })) << button;
  }
  ASSERT_TRUE(player.WinAlone());
  ASSERT_TRUE(player.RunUntil([&] { return bool(driver.Tap("BattleVictoryPanel/Next")); }));
  ASSERT_TRUE(player.RunUntilShown(PanelType::Dialogue)) << "the next dialogue follows";
  driver.Advance(1);
  EXPECT_EQ(player.Step(), "");
}

TEST(TutorialsTest, FreeThePlayerWhenTheyAreSkipped) {
  for (const std::string_view step :
       {"Initial 3", "Initial 5", "Initial2 4", "Initial2 5", "Initial2 9"}) {
    SCOPED_TRACE(step);
    GuidedPlayer player;
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == step && player.Hand(); }));
    ASSERT_TRUE(player.Driver.Tap("PanelsManager/TutorialSkip"));
    EXPECT_EQ(player.Step(), "");
    if (step == "Initial 5") {
      player.Driver.PressBack();
      EXPECT_TRUE(player.RunUntilShown(PanelType::BattlePause))
          << "the player can pause the battle";
      for (const auto* const tile :
           Platform::Runtime::Current().FindAll<BattleScene::VanticItemBase>())
        EXPECT_FALSE(tile->Picture().IsHighlighted()) << "the tutorial no longer highlights tiles";
      continue;
    }
    if (player.Driver.Tap("BottomMenu/Home")) {
      const auto isGreeted = [&] {
        const auto top = player.Services()->PanelsManager()->GetTopMostPanel();
        return top && top->Type() != PanelType::MainScreen;
      };
      EXPECT_TRUE(player.RunUntil(isGreeted)) << "popups that were held back are shown now";
    }
    EXPECT_TRUE(player.CloseAllPopups()) << "the player gets back to the home screen";
    EXPECT_TRUE(player.Driver.Tap("BottomMenu/Shop"));
  }
}

// The hidden preview of a battle may also have a card of this hero.
TEST(TutorialsTest, PointAtTheVisibleCardOfAHero) {
  GuidedPlayer player;
  auto& driver = player.Driver;
  ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == "Initial 2" && player.Hand(); }));
  ASSERT_TRUE(driver.Tap("PanelsManager/TutorialSkip"));
  ASSERT_TRUE(player.CloseAllPopups());
  const auto openPreview = [&] {
    ASSERT_TRUE(driver.Tap("BottomMenu/Home"));
    ASSERT_TRUE(player.RunUntil([&] { return bool(driver.Tap("Home/Battle")); }));
    ASSERT_TRUE(player.RunUntil([&] { return driver.IsSeen("Foot/Fight"); }));
    driver.Advance(1);
  };
  const auto openHeroes = [&] {
    player.Screens()->Open(PanelType::MainScreen);
    ASSERT_TRUE(player.RunUntil([&] { return bool(driver.Tap("BottomMenu/Heroes")); }));
    driver.Advance(2);
  };
  openPreview();
  for (const char* const way : {"", "to the preview", "there and back"}) {
    SCOPED_TRACE(way);
    openHeroes();
    player.Teach(way,
                 "tutorials.ShouldWait = true tutorials.Blocker:ChangeActive(false) "
                 "tutorials.HandTag = 'HeroCard_106' tutorials.TutorialTag = 'HeroCard_106'");
    if (*way) openPreview();
    if (way == std::string_view("there and back")) openHeroes();
    ASSERT_TRUE(player.Hand());
    driver.TapAt(player.HandPlace());
    EXPECT_EQ(player.Step(), "");
  }
}

TEST(TutorialsTest, TheLegendReturnsToItsPositionEachTime) {
  RunningGame game;
  ASSERT_TRUE(game.Start());
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  game.Driver.Advance(5);
  const auto& legend = game.Driver.Find("Legend/ElementsTooltip")->Transform();
  const Platform::Vector3 home = legend.Position();
  for (int time = 0; time < 2; ++time) {
    game.Services()->PanelsManager()->Open(PanelType::TutorialLegendTooltip);
    game.Driver.Advance(0.3);
    game.Driver.Find("TutorialLegendTooltip")->Get<PanelBehaviour>()->Close();
    game.Driver.Advance(0.3);
    EXPECT_NE(legend.Position(), home);
  }
  game.Driver.Advance(2);
  EXPECT_EQ(legend.Position(), home);
}

// Scripts come from the server. Their faults must never harm the game.
TEST(TutorialsTest, ScriptsMayCallAnythingAtAnyMoment) {
  constexpr auto kCalls = std::to_array<const char*>({
      "tutorials.Utils:ChangeHeroMana(100, ElementColor.Red)",
      "tutorials.Utils:HighlightBattleHeroes(true)",
      "tutorials.Utils:HighlightBattleHeroes(false)",
      "tutorials.Utils:HighlightTiles(0, 0)",
      "tutorials.Utils:HighlightTiles(-1, 1000)",
      "tutorials.Utils:IsPlayersTurn()",
      "tutorials:ForceUpdateHand()",
      "tutorials.ShowHand = true tutorials.HandTag = 'nowhere' tutorials:ForceUpdateHand()",
      "tutorials.ShowBattleHints = true tutorials.ShowHeroCardTooltip = true",
      "tutorials:SetShowSkipButton(true) "
      "tutorials.SkipButton:UpdatePosition(TutorialSkipButtonPosition.TopLeft) "
      "tutorials:SetShowSkipButton(false)",
      "tutorials.Blocker:ChangeActive(true) tutorials.Blocker:MakeClear()",
      "tutorials.Blocker:ChangeActive(false)",
      "tutorials:StartTutorial('none')",
      "tutorials:SaveAndStopTutorial('none')",
      "tutorials:StopTutorial()",
      "tutorials:PlayTutorialStep() tutorials:OnFinish() tutorials:OnSkip()",
      "tutorials:Pause() tutorials:Resume()",
      "local dialogues = services.DialogueManager "
      "dialogues:ShowDialogue(dialogues.Provider:GetDialogueById(1)) "
      "panels:HidePanel(PanelType.Dialogue)",
      "services.DialogueManager:ShowDialogue(1, true, function() end, true) "
      "panels:HidePanel(PanelType.Dialogue)",
      "panels:ShowPanel(PanelType.Settings, nil, function(screen) assert(screen) end) "
      "panels:HidePanel(PanelType.Settings, function(screen) end)",
      "tutorials.Hand:UpdatePosition() tutorials.Hand:Deactivate(true) "
      "tutorials.SkipButton:Activate(0) tutorials.SkipButton:OnClick()",
      "services.DialogueManager:ShowAwaitingDialog()",
      "services.TimeScaleWrapper:PauseTime() services.TimeScaleWrapper:RestoreOriginalTimeScale()",
      "panels.MainScreen:SetScrollEnabled(false) panels.MainScreen:SetScrollEnabled(true)",
      "panels:GetVisiblePanelByType(PanelType.Battle).PlayerHeroesInventory"
      ":SetScrollVerticalEnabled(true)",
      "local battle = panels:GetVisiblePanelByType(PanelType.Battle).VanticBattleGameConfig "
      "print(battle and battle.LevelType, battle and battle.LevelNo)",
  });
  RunningGame game({.EnemyStrength = 0.1});
  ASSERT_TRUE(game.Start());
  const auto callAll = [&] {
    for (const char* const call : kCalls) {
      Scripting::LuaManager scripts(std::make_shared<Ostrel::Core::RecordingLogger>());
      scripts.Initialize(
          game.Services()->DataRoot()->GameSettings().TutorialLuaConfig().value_or(""));
      scripts.ExecuteScript(
          std::string("local services = GameMaster.FindGameMaster().ServiceLocator "
                      "local tutorials = services.TutorialManager "
                      "local panels = services.PanelsManager ") +
          call);
      game.Driver.Step();
    }
  };
  callAll();
  ASSERT_TRUE(game.Driver.Tap("Home/Battle"));
  ASSERT_TRUE(game.RunUntilShown(PanelType::Battle));
  callAll();
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("Foot/Fight"); }));
  callAll();
  ASSERT_TRUE(game.RunUntil([&] { return bool(game.Driver.Tap("Foot/Fight")); }));
  for (int moment = 0; moment < 10; ++moment) {
    callAll();
    game.Driver.Advance(0.3);
  }
  game.Driver.PressBack();
  callAll();
}

}  // namespace
}  // namespace Brannick
