// The first steps of a new player, against the server.
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <set>

#include "app/contract/panel_instance.h"
#include "app/contract/tutorials.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/heroes/heroes_teams.h"
#include "model/player/current_player.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "tests/support/application/running_game.h"
#include "tutorials/tutorial_views.h"

namespace Brannick {
namespace {

constexpr int64_t kNoon = 1'797'422'400;
constexpr int kNerin = 124;  // whom the first summon brings
constexpr int kKesh = 106;   // whose place he takes

// A new player who does what he is told: he taps where the hand points, and closes what he has
// read.
struct GuidedPlayer : RunningGame {
  explicit GuidedPlayer(const std::filesystem::path& folder = {}, int64_t now = kNoon)
      : RunningGame({.EnemyStrength = 0.3,
                     .IsGreeted = true,
                     .HasTutorials = true,
                     .SteadyStart = now,
                     .Folder = folder}) {
    const auto isAsked = [&] { return Driver.IsSeen("PrivacyPolicy/Panel"); };
    EXPECT_TRUE(RunUntil([&] { return isAsked() || IsOver() || !Step().empty(); }, 600));
    if (isAsked()) static_cast<void>(Driver.Tap("Accept"));
  }

  // The tutorial and its step, from 1; empty when none runs.
  std::string Step() const {
    const auto* const tutorials = Services() ? Services()->TutorialManager() : nullptr;
    const auto* const data = tutorials ? tutorials->CurrentTutorialData() : nullptr;
    return data ? data->Type + " " + std::to_string(data->StepNo + 1) : "";
  }
  bool IsOver() const {
    const auto* const tutorials = Services() ? Services()->TutorialManager() : nullptr;
    return tutorials && tutorials->IsTutorialCompleted("Initial2");
  }

  const TutorialHand* Hand() {
    auto* const object = Driver.Find("PanelsManager/TutorialHand");
    const auto* const hand = object ? object->Get<TutorialHand>() : nullptr;
    return hand && hand->IsShown() ? hand : nullptr;
  }
  void Act() {
    const auto* const panels = Services() ? Services()->PanelsManager() : nullptr;
    const auto top = panels ? panels->GetTopMostPanel() : nullptr;
    if (Step().empty() || !top) return;
    using enum PanelType;
    EXPECT_THAT(top->Type(), testing::AnyOf(MainScreen, Battle, BattleVictory, SummonPreview,
                                            SummonAnimation, Dialogue, TutorialTooltip,
                                            TutorialLegendTooltip, TutorialBlocksTooltip))
        << "came in between at " << Step();
    if (const auto* const hand = Hand()) {
      const auto place = Platform::Camera::Main().WorldToScreenPoint(hand->Transform().Position());
      return Driver.TapAt(place.Flat());
    }
    for (const char* const read :
         {"TutorialTooltipWithMessage/Bubble/Button", "TutorialLegendTooltip/Bubble/Button",
          "DialogueSingleChoiceDisplay[0]"}) {
      if (Driver.IsSeen(read)) return static_cast<void>(Driver.Tap(read));
    }
    if (top->Type() == Battle) return Fight();
    if (top->Type() == Dialogue || top->Type() == SummonAnimation) Driver.TapAt({540, 1000});
  }
  // Any tile will do.
  void Fight() {
    const int slot = _triedSlots++ % 42;
    static_cast<void>(
        Driver.Tap("Slot (" + std::to_string(slot % 7) + ";" + std::to_string(slot / 7) + ")"));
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

  // A won battle, a new hero and a changed team, and nothing that was paid for.
  void CheckResult() const {
    const auto& player = Services()->DataRoot()->CurrentPlayer();
    EXPECT_EQ(player.GetLevelNo(Tables::LevelType::Campaign), 2);
    EXPECT_EQ(Services()->DataRoot()->HeroesInventory().Data().size(), 6U);
    std::vector<int> team;
    for (const auto& place : Services()->DataRoot()->HeroesTeams().GetTeam(1).Slots())
      if (place.HasHero()) team.push_back(place.Hero()->Template()->Data().Id());
    EXPECT_EQ(team.size(), 5U);
    EXPECT_THAT(team, testing::Contains(kNerin));
    EXPECT_THAT(team, testing::Not(testing::Contains(kKesh)));
    EXPECT_EQ(Server.Complaints(), std::vector<std::string>());
  }

 private:
  int _triedSlots = 0;
};

TEST(TutorialsTest, LeadToAVictoryANewHeroAndAnotherTeam) {
  GuidedPlayer player;
  std::set<std::string> steps;
  ASSERT_TRUE(player.FollowUntil([&] {
    const std::string step = player.Step();
    if (!step.empty() && steps.insert(step).second) {
      std::string name = "tutorial_" + step + ".png";
      std::ranges::replace(name, ' ', '_');
      player.Driver.Picture(name);
    }
    return player.IsOver();
  }));
  player.CheckResult();
}

// Each step in turn is the last one before the game ends, with its request on the way.
TEST(TutorialsTest, GoOnSensiblyAfterTheGameWasKilled) {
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

TEST(TutorialsTest, LeaveThePlayerFreeWhenTheyAreSkipped) {
  for (const char* const step : {"Initial 3", "Initial2 4", "Initial2 10"}) {
    SCOPED_TRACE(step);
    GuidedPlayer player;
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == step && player.Hand(); }));
    ASSERT_TRUE(player.Driver.Tap("PanelsManager/TutorialSkip"));
    EXPECT_EQ(player.Step(), "");
    EXPECT_TRUE(player.CloseAllPopups()) << "he comes home";
    EXPECT_TRUE(player.Driver.Tap("BottomMenu/Shop"));
  }
}

}  // namespace
}  // namespace Brannick
