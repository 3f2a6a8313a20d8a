// The first steps of a new player, against the server.
#include <gtest/gtest.h>

#include "app/contract/panel_instance.h"
#include "app/contract/tutorials.h"
#include "data/root/data_root.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "tests/support/application/running_game.h"
#include "tutorials/tutorial_views.h"

namespace Brannick {
namespace {

// A new player who does what he is told: he taps where the hand points, and closes what he has
// read.
struct GuidedPlayer : RunningGame {
  explicit GuidedPlayer(const Options& options) : RunningGame(options) {}

  ITutorialManager* Tutorials() const {
    return Services() ? Services()->TutorialManager() : nullptr;
  }
  std::string Place() const {
    const auto* const data = Tutorials() ? Tutorials()->CurrentTutorialData() : nullptr;
    return data ? data->Type + " " + std::to_string(data->StepNo + 1) : "none";
  }
  TutorialHand* Hand() {
    auto* const object = Driver.Find("PanelsManager/TutorialHand");
    auto* const hand = object ? object->Get<TutorialHand>() : nullptr;
    return hand && hand->IsShown() ? hand : nullptr;
  }
  bool Act() {
    if (auto* const hand = Hand()) {
      Driver.TapAt(
          Platform::Camera::Main().WorldToScreenPoint(hand->Transform().Position()).Flat());
      return true;
    }
    for (const char* const tooltip :
         {"TutorialTooltipWithMessage/Bubble/Button", "TutorialLegendTooltip/Bubble/Button"}) {
      if (Driver.IsSeen(tooltip)) return bool(Driver.Tap(tooltip));
    }
    return false;
  }
};

TEST(TutorialsTest, Explore) {
  GuidedPlayer game({.EnemyStrength = 0.3, .HasTutorials = true, .IsGreeted = true});
  ASSERT_TRUE(game.RunUntil([&] { return game.Driver.IsSeen("PrivacyPolicy/Panel"); }));
  ASSERT_TRUE(game.Driver.Tap("Accept"));
  ASSERT_TRUE(game.RunUntil([&] { return game.Place() != "none"; }));
  std::string last;
  int tapped = 0;
  for (int i = 0; i < 120; ++i) {
    game.Driver.Advance(1);
    static_cast<void>(game.RunUntil([] { return false; }, 0.1));
    const std::string place = game.Place();
    if (testing::Test::HasFailure()) break;
    const auto top = game.Services()->PanelsManager()->GetTopMostPanel();
    printf("%s top %s hand %d\n", place.c_str(),
           top ? std::string(Base::EnumText(top->Type())).c_str() : "-", game.Hand() != nullptr);
    if (place != last) {
      std::string name = "tutorial_" + place + ".png";
      std::ranges::replace(name, ' ', '_');
      game.Driver.Picture(name);
    }
    if (place == "none") {
      game.Driver.Advance(3);
      game.Driver.Picture("tutorial_end.png");
      break;
    }
    last = place;
    if (!game.Act()) {
      if (place == "Initial 11") {
        game.Driver.Tap("Slot (" + std::to_string(tapped % 7) + ";" +
                        std::to_string(tapped / 7 % 6) + ")");
        ++tapped;
      } else if (place == "Initial2 1") {
        if (!game.Driver.Tap("DialogueSingleChoiceDisplay[0]")) game.Driver.TapAt({540, 1000});
      } else if (place == "Initial2 6") {
        game.Driver.TapAt({540, 1000});
      }
    }
  }
}

}  // namespace
}  // namespace Brannick
