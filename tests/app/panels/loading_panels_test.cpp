#include <gmock/gmock.h>

#include <map>

#include "app/panels/loading_panels_manager.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "platform/ui/canvas.h"
#include "tests/support/app_contract/test_game_master.h"
#include "tests/support/model/model_services.h"
#include "tests/support/platform/test_driver.h"

namespace Brannick::App {
namespace {

constexpr const char* layout = R"(
object "LoadingPanels" {
  LoadingPanelsManager {}
  LoadingPanelsConfig {
    _panels: [
      { Type: Hint TitleTag: "Hint 1" } { Type: Hint TitleTag: "Hint 2" }
      { Type: Hero TitleTag: "Hero 1" } { Type: Hero TitleTag: "Hero 2" }
      { Type: Hero TitleTag: "Hero 3" } { Type: Hero TitleTag: "Hero 4" }
      { Type: Hero TitleTag: "Hero 5" } { Type: Hero TitleTag: "Hero 6" }
      { Type: Hero TitleTag: "Hero 7" } { Type: Hero TitleTag: "Hero 8" }
    ]
  }
  LoadingPanelsManagerExtension {
    _types: [
      { PreviousPanelType: MainScreen CurrentPanelType: Battle LoadingPanelType: Hint Chance: 1 }
      { PreviousPanelType: MainScreen CurrentPanelType: Quests }
    ]
  }
})";

struct LoadingPanelsTest : testing::Test, ModelServices {
  LoadingPanelsTest() { TestGameMaster::Use(Services); }

  Platform::TestDriver Driver{Runtime};
  Platform::GameObject& Object =
      Platform::Template::Read(layout, "test")->Instantiate(&Platform::Canvas::Create());
  LoadingPanelsManager& Panels = *Object.Get<LoadingPanelsManager>();
};

TEST_F(LoadingPanelsTest, StayUntilTheNextScreenIsReady) {
  int ends = 0;
  const auto next = std::make_shared<PanelSetupConfig>();
  next->AreAllAssetsLoaded = false;
  Panels.TryShowLoadingPanel(
      {PanelType::Quests, PanelType::MainScreen}, [&] { ++ends; }, next);
  EXPECT_FALSE(Panels.IsVisible());
  Panels.TryShowLoadingPanel(
      {PanelType::Battle, PanelType::MainScreen}, [&] { ends += 10; }, next);
  EXPECT_TRUE(Panels.IsVisible());
  Panels.TryShowLoadingPanel(
      {PanelType::Quests, PanelType::Battle}, [&] { ++ends; }, next);
  Driver.Advance(5);
  EXPECT_TRUE(Panels.IsVisible());
  next->AreAllAssetsLoaded = true;
  Driver.Step(2);
  EXPECT_FALSE(Panels.IsVisible());
  EXPECT_EQ(ends, 1) << "only the last call gets its callback";
}

// Two of the ten cards for the loading screen are hints. With a chance of 1, eight more hints are
// added before a card is drawn, so 10 of 18 cards are hints.
TEST_F(LoadingPanelsTest, AHigherChanceShowsMoreCardsOfAType) {
  const auto share = [&](LoadingPanelType type, float chance) {
    const auto& cards = *Object.Get<LoadingPanelsConfig>();
    int hints = 0;
    for (int i = 0; i < 4000; ++i)
      hints += cards.GetRandomLoadingPanel(type, chance)->Type == LoadingPanelType::Hint;
    return hints / 4000.0;
  };
  EXPECT_NEAR(share(LoadingPanelType::Hint, 0), 0.2, 0.04);
  EXPECT_NEAR(share(LoadingPanelType::Hint, 1), 10.0 / 18, 0.04);
  EXPECT_NEAR(share(LoadingPanelType::Unknown, 1), 0.2, 0.04);
}

}  // namespace
}  // namespace Brannick::App
