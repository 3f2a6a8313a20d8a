// A player's evening with his heroes, by tapping and swiping alone.
#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "app/contract/panel_instance.h"
#include "app/contract/panels_manager.h"
#include "base/format.h"
#include "battle/setup/skills/skill_levels.h"
#include "data/root/data_root.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/player.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/hero_template.h"
#include "model/heroes/heroes_inventory.h"
#include "model/player/current_player.h"
#include "model/player/seen_badges.h"
#include "platform/scene/game_object.h"
#include "tests/client/fill_ascension.h"
#include "tests/support/application/steady_player.h"
#include "ui/cards/screens.h"

namespace Brannick::Ui {
namespace {

// A fixed start, so that the game's clock doesn't depend on the day of the test run. The restart
// below adds 3600 to it.
constexpr int64_t kEvening = 1'797'440'000;

// A steady player whose game is kept in the given folder. A second Player with the same folder
// goes on where the first one stopped, which is how the story tests a restart.
class Player : public SteadyPlayer {
 public:
  Player(const std::filesystem::path& folder, int64_t now, bool isVeteran)
      : SteadyPlayer({.IsVeteran = isVeteran, .SteadyStart = now, .Folder = folder}) {}

  Model::HeroesInventory& Heroes() const { return Services()->DataRoot()->HeroesInventory(); }
  // Returns the hero that the details show.
  HeroPointer Shown() const {
    // Null if the top panel wasn't opened with the config of the hero details. The tests
    // dereference the result, so they may call this only while the details are on top.
    const auto top = Services()->PanelsManager()->GetTopMostPanel();
    const auto config = top->PanelBehaviour()->SetupConfig()->Find<HeroInstanceDetailsConfig>();
    return config ? config->SelectedHero : nullptr;
  }
  // Stars and skills of all heroes, and the team's level.
  auto Everything() const {
    // Sorted by hero id, so two snapshots are equal no matter in which order the inventory lists
    // its heroes. In the returned tuple, index 1 is the team's level, which the test reads with
    // std::get<1>.
    std::map<uint64_t, std::pair<int, int>> heroes;
    for (const auto& [id, hero] : Heroes().Data())
      heroes[id] = {hero->Stars(), hero->SkillLevel()};
    const Tables::Player& player = Services()->DataRoot()->CurrentPlayer().Get();
    return std::tuple(heroes, player.TeamLevel(), player.TeamExp());
  }
};

// One long session in which each part builds on the one before: looking at heroes, training one,
// ascending one, ascending the rest, giving heroes up, and finally a restart that has to find
// everything as it was left.
TEST(HeroesStoryTest, HeroesAreTrainedAscendedAndGivenUp) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("heroes_story");
  // Optional, so that the test can end this game and start another one in the same variable.
  std::optional<Player> player(std::in_place, folder, kEvening, true);
  const auto tap = [&](const std::string& name) { return player->Tap(name); };

  // Looks at the red heroes page by page, the best first. Each one speaks.
  EXPECT_TRUE(tap("BottomMenu/Heroes"));
  EXPECT_TRUE(tap("Tabs/Sort"));
  EXPECT_TRUE(tap("Sorts/Stars"));
  EXPECT_TRUE(tap("Colors/Red"));
  EXPECT_TRUE(tap("Tabs/Sort"));
  EXPECT_TRUE(tap("DeckTab/HeroSlotSelectableGridCollectionSlot[0]"));
  ASSERT_TRUE(player->RunUntilShown(PanelType::HeroInstanceDetails));
  const HeroPointer best = player->Shown();
  int stars = best->Stars();
  for (int page = 0; page < 5; ++page) {
    // Gives the page time to settle before its hero is read.
    player->Driver.Advance(1);
    const HeroPointer hero = player->Shown();
    EXPECT_EQ(hero->Template()->Data().Color(), Tables::HeroColor::Red);
    // std::exchange returns the stars of the page before and stores those of this page. After a
    // hero with 5 stars, one with 4 passes and leaves 4 behind, so another 5 would then fail.
    EXPECT_LE(hero->Stars(), std::exchange(stars, hero->Stars()));
    // The first page shows the best hero, and no later page may come back to him.
    EXPECT_EQ(hero == best, page == 0);
    // Resets the value to 0 after reading it, so each page has to play a sound of its own to pass.
    EXPECT_NE(std::exchange(player->Services()->LocalData()->LastHeroCardSoundPlayed, 0), 0U)
        << page;
    EXPECT_TRUE(player->Driver.Drag("HeroInstanceDetailsScreen/Heroes", {-400, 0}));
  }

  // Trains the hero who is shown now, as far as his stars allow.
  player->Driver.Advance(1);
  // The loop also drags after its fifth page, so this is the hero after the five that were
  // checked.
  const HeroPointer pupil = player->Shown();
  EXPECT_TRUE(tap("HeroInstanceGridItem[1]/HeroCard/Skill/Train/Button"));
  auto& levels = player->Services()->DataRoot()->SkillLevelsCache();
  // The next level must exist and must not ask for more stars than the pupil has. The maximum is
  // checked first, so that no threshold is looked up beyond the last level.
  const auto canLearn = [&] {
    const auto next = static_cast<uint16_t>(pupil->SkillLevel() + 1);
    return next <= levels.GetMaxSkillLevel(*pupil) &&
           levels.GetThreshold(next)->Data().MinHeroStars() <= pupil->Stars();
  };
  // Without this, a pupil who can't learn anything would skip the loop and the test would prove
  // nothing.
  EXPECT_TRUE(canLearn());
  // HasFailure ends the loop when an upgrade doesn't arrive. The level would then stay the same,
  // and canLearn would remain true forever.
  while (canLearn() && !HasFailure()) {
    const auto level = pupil->SkillLevel();
    EXPECT_TRUE(tap("UpgradeSkillPanel/Upgrade"));
    EXPECT_TRUE(player->Until([&] { return pupil->SkillLevel() == level + 1; }));
  }
  EXPECT_TRUE(tap("UpgradeSkillPanel/Close"));

  // Ascends the next hero who can be ascended, and chooses the heroes that this uses up.
  for (int page = 0; page < 30 && !player->Shown()->CanBeAscended(); ++page) {
    EXPECT_TRUE(player->Driver.Drag("HeroInstanceDetailsScreen/Heroes", {-400, 0}));
    // The loop's condition reads the shown hero again, so the swipe has to be finished by then.
    player->Driver.Advance(1);
  }
  // The button has a different path when it stands alone than when it shares its place with
  // another.
  EXPECT_TRUE(tap(player->Driver.IsSeen("Actions/Both/Ascend") ? "Actions/Both/Ascend"
                                                               : "Actions/One/Ascend"));
  ASSERT_TRUE(player->RunUntilShown(PanelType::Ascend));
  FillAscension(*player);
  // Read after the slots are filled and before the ascension, while slot 0 still holds the hero
  // who gains the star.
  const HeroPointer ascended = player->Driver.Find("AscendScreen")->Get<AscendScreen>()->HeroAt(0);
  ASSERT_TRUE(ascended);
  // Copies the numbers, because `ascended` refers to the hero himself, who changes during the
  // ascension.
  const auto before = std::pair(ascended->Stars(), ascended->Power());
  EXPECT_TRUE(tap("AscendScreen/Ascend/Button"));
  // This question doesn't come up for every choice of heroes. The left button goes on with the
  // ascension.
  if (player->Top() == PanelType::ConfirmationPopup) {
    EXPECT_TRUE(tap("ConfirmationPopup/Window/Left"));
  }
  EXPECT_TRUE(tap("Preview/Shown/Window/Yes"));
  EXPECT_TRUE(tap("Effect/Shown/Continue/Button"));
  if (player->Top() == PanelType::RewardsPopup) player->ClaimRewards();
  EXPECT_EQ(ascended->Stars(), before.first + 1);
  EXPECT_GT(ascended->Power(), before.second);

  // Ascends all other heroes at once.
  const size_t heroes = player->Heroes().Data().size();
  EXPECT_TRUE(tap("AscendScreen/Auto/Button"));
  EXPECT_TRUE(tap("AutoAscendPopup/Ascend"));
  // What comes next can be told only once this popup is gone: either a warning or the rewards at
  // once.
  EXPECT_TRUE(player->Until([&] { return player->Top() != PanelType::AutoAscend; }));
  if (player->Top() == PanelType::AscendWarningPopup) {
    EXPECT_TRUE(tap("AscendWarningPopup/Window/Right"));
  }
  EXPECT_TRUE(player->Until([&] { return player->Top() == PanelType::RewardsPopup; }));
  player->ClaimRewards();
  EXPECT_LT(player->Heroes().Data().size(), heroes);
  EXPECT_TRUE(tap("AscendScreen/Leave"));
  EXPECT_TRUE(tap("HeroInstanceDetailsScreen/Leave"));

  // Sacrifices as many heroes as possible to raise the team's level.
  const auto team = std::get<1>(player->Everything());
  EXPECT_TRUE(tap("Foot/Level/LevelUp"));
  EXPECT_TRUE(tap("SelectMax"));
  EXPECT_TRUE(tap("Sheet/LevelUp"));
  // Waits for a higher level, not just for more experience, so the sacrifice has to be worth at
  // least one level.
  EXPECT_TRUE(player->Until([&] { return std::get<1>(player->Everything()) > team; }));
  EXPECT_TRUE(tap("Sheet/Back"));
  EXPECT_TRUE(tap("BottomMenu/Home"));

  const auto left = player->Everything();
  // Ends the first game before the second one opens the same folder.
  player.reset();
  player.emplace(folder, kEvening + 3600, true);
  EXPECT_EQ(player->Everything(), left) << "a restart changes nothing";
  // The game must be gone before its folder is deleted.
  player.reset();
  std::filesystem::remove_all(folder);
}

// Follows the badge of a freshly summoned hero from the tab to his card, and checks that opening
// his details clears both the list of new heroes and the mark on the tab.
TEST(HeroesStoryTest, ANewHeroIsMarkedUntilHeWasLookedAt) {
  const std::filesystem::path folder = SteadyPlayer::FolderFor("new_hero");
  {
    // Not a veteran, so the player has few heroes. The inner block ends this game before the
    // folder is removed.
    Player player(folder, kEvening, false);
    EXPECT_TRUE(player.Tap("BottomMenu/Summon"));
    EXPECT_TRUE(player.Tap("SummonCardInstanceBehaviour[3]/Free"));
    EXPECT_TRUE(player.Tap("SummonPreviewScreen/Summon"));
    EXPECT_TRUE(player.Until([&] { return player.Driver.IsSeen("SummonAnimationScreen/Tap"); }));
    EXPECT_TRUE(player.Tap("SummonAnimationScreen"));
    EXPECT_TRUE(player.Tap("Single/Claim"));
    EXPECT_TRUE(player.Tap("SummonPreviewScreen/Back"));
    EXPECT_TRUE(player.Tap("BottomMenu/Heroes"));
    EXPECT_TRUE(player.Driver.IsSeen("Tabs/Collection/Badge/Content/Disc"));
    player.Driver.Picture("heroes_new_in_deck.png");
    EXPECT_FALSE(player.Driver.IsSeen(
        "DeckTab/HeroSlotSelectableGridCollectionSlot[0]/CanAscend/Content/Disc"))
        << "no other hero can be used as material";
    EXPECT_TRUE(player.Tap("Tabs/Collection"));
    // A reference, so that the check after the details are opened sees the current list and not an
    // old copy.
    const auto& news = player.Services()->SeenBadges()->NewHeroesInCollection();
    ASSERT_EQ(news.size(), 1U);
    // Scrolls down the list until the new hero's card is visible.
    const auto marked = [&]() -> std::string {
      // Returns the path of the first card whose badge is in view, or an empty string if the list
      // has to be scrolled further.
      for (int i = 0; i < 60; ++i) {
        std::string card = Base::Format("CollectionTabGridCollectionSlot[{0}]", i);
        if (player.Driver.IsSeen(card + "/Badge/Content/Disc")) return card;
      }
      return "";
    };
    // Looks again before each drag and stops as soon as the card is in view, or after 20 drags.
    for (int i = 0; i < 20 && marked().empty(); ++i)
      EXPECT_TRUE(player.Driver.Drag("CollectionTab/Scroll", {0, 500}));
    player.Driver.Advance(1);
    player.Driver.Picture("heroes_new_in_collection.png");
    // Stops the test here, since there would be no card to tap.
    ASSERT_NE(marked(), "");
    EXPECT_TRUE(player.Tap(marked()));
    ASSERT_TRUE(player.RunUntilShown(PanelType::CollectionTabHeroesDetailsPopup));
    player.Driver.Advance(1);
    player.Driver.Picture("heroes_new_details.png");
    EXPECT_TRUE(news.empty());
    player.Driver.PressBack();
    player.Driver.Advance(1);
    EXPECT_FALSE(player.Driver.IsSeen("Tabs/Collection/Badge/Content/Disc"));
  }
  std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Brannick::Ui
