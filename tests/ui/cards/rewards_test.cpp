/*
 * Opens the reward popups, hero and item tooltips and picture grids on a simulated screen and
 * checks them as a player would, by their text, their visibility and their answer to taps, drags
 * and the back button. The screen tests share one fixture, which loads sample tables and inherits
 * the screens, the data and the driver. Typically a test fills a config, opens it and lets the
 * driver advance time, because panels animate and have to settle first. Some tests stop halfway
 * through an animation on purpose. The last test needs no screen and checks a plain number
 * conversion.
 */
#include <gmock/gmock.h>

#include "app/contract/panel_instance.h"
#include "base/format.h"
#include "data/tables/offer_contents.h"
#include "data/tables/player/player.h"
#include "data/tables/player/rewards.h"
#include "data/tables/static/game_settings.h"
#include "data/tables/static/heroes.h"
#include "data/tables/static/items.h"
#include "data/tables/static/levels.h"
#include "framework/core/engine/ostrel_image.h"
#include "model/heroes/hero_template.h"
#include "model/items/item_template.h"
#include "model/records/rewards_popup_config.h"
#include "platform/content/content.h"
#include "platform/scene/game_object.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/platform/look_check.h"
#include "ui/cards/expeditions/expedition_types.h"
#include "ui/cards/flights/currency_animations.h"
#include "ui/cards/offers/offer_extensions.h"
#include "ui/cards/rewards/loot_grid.h"
#include "ui/cards/screens.h"
#include "ui/cards/tooltips/tooltip_openers.h"

namespace Brannick::Ui {
namespace {

// The sample tables have to arrive before a popup opens, since configs name items and heroes by
// id, such as item 1 or hero 103. GoogleTest builds a new fixture for each test, so a test may
// replace a table without disturbing the next one.
class CardsTest : public ScreenTest {
 protected:
  CardsTest() {
    ReceiveSample<Tables::StaticHeroes>();
    ReceiveSample<Tables::StaticHeroExps>();
    ReceiveSample<Tables::StaticItems>();
  }
};

TEST_F(CardsTest, RewardsAreShownUntilThePlayerTakesThem) {
  int claims = 0;
  const auto config = std::make_shared<Model::RewardsPopupConfig>();
  config->UseServerRewards = false;
  config->Rewards = {{.ItemTemplateId = 1, .Amount = 50}, {.HeroTemplateId = 103, .Amount = 2}};
  config->LockedRewards = {{.ItemTemplateId = 2, .Amount = 1200}};
  config->OnRewardsClaimed = [&] { ++claims; };
  Open(config);
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("rewards_popup.png");
  const std::string text = Driver.TextOf("RewardsPopup");
  for (const char* const part : {"Rewards", "50", "×2", "More with the pass", "1200"})
    EXPECT_THAT(text, testing::HasSubstr(part));
  EXPECT_TRUE(Driver.Tap("Collect"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));
  EXPECT_EQ(claims, 1);

  // The same config is opened again with both lists empty, and then the heading for locked rewards
  // must be gone.
  config->Rewards.clear();
  config->LockedRewards.clear();
  Open(config);
  EXPECT_THAT(Driver.TextOf("RewardsPopup"),
              testing::Not(testing::HasSubstr("More with the pass")));
}

TEST_F(CardsTest, CoinsAreVisibleFromTheStartOfEachFlight) {
  auto& counter = Platform::ReadObject(
      "object \"Counter\" { RectTransform {} CurrencyAnimationManager { _currency: Gold } }",
      "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  // Each number is the time that passes after the check at 0.2 seconds. The first flight gets 1.2
  // seconds in all. The second is cut off after 0.6 seconds when the counter is disabled, so the
  // third shows whether the leftovers of a broken flight spoil the new coins. The order of the
  // three therefore matters.
  for (const auto& [flight, seconds] :
       {std::pair("the first", 1.0), {"the next", 0.4}, {"after one that was cut short", 1.0}}) {
    counter.Get<CurrencyAnimationManager>()->CreateAnimation(counter.Transform().AsRectangle(), {});
    Driver.Advance(0.2);
    int seen = 0;
    // A coin counts only at full opacity, so coins that are still fading in make the sum fall
    // short of 8.
    for (const auto* const coin : counter.GetAllInChildren<BasicCoinAnimation>())
      seen += coin->Object().Get<Ostrel::Vantic::OstrelImage>()->Alpha() == 1 ? 1 : 0;
    EXPECT_EQ(seen, 8) << flight;
    Driver.Advance(seconds);
    counter.SetActive(false);
    counter.SetActive(true);
  }
}

TEST_F(CardsTest, LootAndKindsOfExpeditionsAreRowsOfPictures) {
  const auto picture = Sample<Tables::StaticSettingsLevelTypes>().Collection()[0]->IconFile();
  Receive<Tables::StaticLoots>("{Collection: [{Id: 1, File: " + std::to_string(picture) + "}]}");
  auto& page = Screens().GetTopMostPanel()->PanelBehaviour()->Object();
  const auto read = [&](const std::string& list) -> auto& {
    return Platform::ReadObject(
        "object \"" + list + "\" { RectTransform { _sizeDelta: (400, 200) } " + list + " {} }",
        "test", &page);
  };
  read("LootGridCollection")
      .Get<LootGridCollection>()
      ->Setup({DataRoot.Loots().Find(1), DataRoot.Loots().Find(1)});
  const ExpeditionTypeSlot kind({.IconId = picture});
  read("ExpeditionTypeGridCollection")
      .Get<ExpeditionTypeGridCollection>()
      ->Setup({std::make_shared<ExpeditionTypeSlot>(kind)});
  ASSERT_TRUE(Driver.RunUntilIdle());
  // Images without a sprite don't count. The same loot given twice and one expedition make 3, so a
  // list that dropped the duplicate would be noticed.
  int shown = 0;
  for (const auto* const image : page.GetAllInChildren<Ostrel::Vantic::OstrelImage>())
    shown += image->Sprite() != nullptr;
  EXPECT_EQ(shown, 3);
}

TEST_F(CardsTest, NewLevelsHeroesAndItemsHaveTheirPopups) {
  Open(std::make_shared<Model::PlayerLevelUpPopupConfig>(
      4, 5, std::vector<Model::RewardEntrySlot>{{.ItemTemplateId = 1, .Amount = 50}}));
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("new_level.png");
  EXPECT_THAT(Driver.TextOf("PlayerLevelUpPopup"), testing::HasSubstr("50"));
  EXPECT_TRUE(Driver.Tap("Collect"));
  Driver.Advance(1);

  const auto hero = std::make_shared<HeroCardTooltipConfig>();
  hero->HeroTemplate = DataRoot.HeroesTemplates().Find(103);
  Open(hero);
  EXPECT_TRUE(Driver.RunUntilIdle());
  Driver.Picture("hero_card.png");
  EXPECT_THAT(Driver.TextOf("HeroCardTooltipPopup"),
              testing::HasSubstr(hero->HeroTemplate->Name()));
  EXPECT_TRUE(Driver.Tap("Leave"));
  Driver.Advance(1);

  const auto item = std::make_shared<ItemTooltipConfig>();
  item->ItemTemplate = DataRoot.ItemsTemplates().Find(1);
  Open(item);
  EXPECT_THAT(Driver.TextOf("ItemTooltipPopup"), testing::HasSubstr(item->ItemTemplate->Name()));

  RewardsTooltipConfig inside;
  // The first entry has no amount and must add nothing to the text. The whole text is compared, so
  // a stray number next to the 7 would fail.
  inside.Rewards = {{.ItemTemplateId = 1}, {.ItemTemplateId = 1, .Amount = 7}};
  Open({PanelType::RewardsTooltip, std::move(inside)});
  Driver.Advance(1);
  Driver.Picture("rewards_tooltip.png");
  EXPECT_EQ(Driver.TextOf("RewardsTooltipPopup"), "7") << "a chest doesn't say how much is in it";
  EXPECT_TRUE(Driver.Drag("RewardsTooltipPopup/RewardEntryGridCollectionSlot[0]", {0, 20}));
  Driver.Advance(1);
  EXPECT_TRUE(Driver.IsSeen("RewardsTooltipPopup")) << "whoever scrolls has to touch it";
}

TEST_F(CardsTest, AnItemsTooltipHasItsStars) {
  for (int stars = 0; stars <= 7; ++stars) {
    // The item has no name here, so the stars are the tooltip's whole text, and with 0 stars the
    // text is empty. Format needs doubled braces to write a single one. The new table replaces the
    // old items, so the template is looked up again in each round.
    Receive<Tables::StaticItems>(Base::Format("{{Collection: [{{Id: 1, Stars: {0}}}]}}", stars));
    ItemTooltipConfig tooltip;
    tooltip.ItemTemplate = DataRoot.ItemsTemplates().Find(1);
    Open(std::move(tooltip));
    std::string shown;
    for (int i = 0; i < stars; ++i)
      shown += "[star]";
    EXPECT_EQ(Driver.TextOf("ItemTooltipPopup"), shown);
  }
}

TEST_F(CardsTest, EachNewHeroIsPresentedOnce) {
  Receive<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 103, Stars: 3}");
  Receive<Tables::PlayerHeroRef>("{Id: 2, HeroTpl: 104, Stars: 3}");
  LogIn("{Id: 1, TeamLevel: 7}");
  Notify();
  // The first round gives hero 104 twice and the second gives it once. Both must present it
  // exactly one time, so after a single press of the back button no second presentation may
  // follow. The second round also shows that a new rewards popup presents a hero again.
  for (const auto& heroes : {std::vector<uint16_t>{104, 104}, {104}}) {
    const auto config = std::make_shared<Model::RewardsPopupConfig>();
    config->UseServerRewards = false;
    for (const uint16_t hero : heroes)
      config->Rewards.push_back({.HeroTemplateId = hero, .Amount = 1});
    Open(config);
    EXPECT_TRUE(Driver.RunUntilIdle());
    ASSERT_TRUE(Screens().IsVisible(PanelType::NewHeroRewardPopup));
    Driver.Picture("new_hero.png");
    Driver.PressBack();
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Screens().IsVisible(PanelType::NewHeroRewardPopup)) << "two of a kind are one";
    EXPECT_EQ(Driver.TextOf("RewardsPopup/Rewards/HeroCard/Level"), "1") << Driver.Dump();
    EXPECT_TRUE(Driver.Tap("Collect"));
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));
    // This comes at the end of the round, so the second round runs with the setting at 0 and the
    // first with what the fixture had.
    Receive<Tables::GameSettings>("{PanelSwitchingMethod: 0}");
  }
}

// These heroes are outside the visible part of the list. Scrolling must not present them again.
TEST_F(CardsTest, NewHeroesBelowTheEdgeArePresentedToo) {
  Store<Tables::PlayerHeroRef>("{Id: 1, HeroTpl: 103, Stars: 3}");
  Store<Tables::PlayerHeroRef>("{Id: 2, HeroTpl: 104, Stars: 3}");
  Notify();
  const auto config = std::make_shared<Model::RewardsPopupConfig>();
  config->UseServerRewards = false;
  config->Rewards.push_back({.HeroTemplateId = 103, .Amount = 1});
  // The twenty items push hero 104 down to the 22nd entry, while hero 103 stays at the top.
  for (int i = 0; i < 20; ++i)
    config->Rewards.push_back({.ItemTemplateId = 1, .Amount = 1});
  config->Rewards.push_back({.HeroTemplateId = 104, .Amount = 1});
  Open(config);
  for (int popups = 0; popups < 2; ++popups) {
    EXPECT_TRUE(Driver.RunUntilIdle());
    ASSERT_TRUE(Screens().IsVisible(PanelType::NewHeroRewardPopup));
    Driver.PressBack();
  }
  EXPECT_TRUE(Driver.RunUntilIdle());
  for (const float distance : {600.0F, -600.0F}) {
    EXPECT_TRUE(Driver.Drag("RewardsPopup/Rewards", {0, distance}));
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Screens().IsVisible(PanelType::NewHeroRewardPopup));
  }
}

// The reveal ends early if the player taps, if he scrolls the card out of view, or if the card is
// disabled.
TEST_F(CardsTest, ANewHeroWhoseRevealEndsEarlyIsPresentedAtOnce) {
  const std::function<void()> cuts[] = {
      [&] { EXPECT_TRUE(Driver.Tap("Collect")); },
      [&] {
        EXPECT_TRUE(Driver.Drag("RewardsPopup/Rewards", {0, 600}));
      },
      [&] { Driver.Find("RewardsPopup/HeroCard")->Parent()->SetActive(false); }};
  uint16_t hero = 103;
  for (const auto& cut : cuts) {
    // The hero's number serves as its row id too, so each round adds another hero, 103, 104 and
    // then 105. The increment below happens after the number is read, so the popup gives the hero
    // that was just received.
    Receive<Tables::PlayerHeroRef>(Base::Format("{{Id: {0}, HeroTpl: {0}, Stars: 3}}", hero));
    const auto config = std::make_shared<Model::RewardsPopupConfig>();
    config->UseServerRewards = false;
    config->Rewards.assign(20, {.ItemTemplateId = 1, .Amount = 1});
    config->Rewards.front() = {.HeroTemplateId = hero++, .Amount = 1};
    Open(config);
    Driver.Advance(0.25);
    EXPECT_FALSE(Screens().IsVisible(PanelType::NewHeroRewardPopup));
    cut();
    // The test doesn't advance the clock between the cut and this check, so the presentation can't
    // wait for the rest of the reveal.
    EXPECT_TRUE(Screens().IsVisible(PanelType::NewHeroRewardPopup));
    // The first press closes the presentation and the second closes the rewards popup behind it.
    for (int popups = 0; popups < 2; ++popups) {
      EXPECT_TRUE(Driver.RunUntilIdle());
      Driver.PressBack();
    }
    EXPECT_TRUE(Driver.RunUntilIdle());
    EXPECT_FALSE(Screens().IsVisible(PanelType::RewardsPopup));
  }
}

TEST_F(CardsTest, ACutOffRowShowsThatThereAreMoreRewards) {
  // Opens a popup with this many equal rewards and returns the height of its list. The height is
  // read while the popup is open, and the popup is then closed so that the next call starts from
  // the same screen.
  const auto heightFor = [this](size_t count) {
    const auto config = std::make_shared<Model::RewardsPopupConfig>();
    config->UseServerRewards = false;
    config->Rewards.assign(count, {.ItemTemplateId = 1, .Amount = 1});
    Open(config);
    EXPECT_TRUE(Driver.RunUntilIdle());
    Driver.Picture("rewards_" + std::to_string(count) + ".png");
    const auto& list = Driver.Find("RewardsPopup/Rewards")->Transform();
    const float height = list.AsRectangle()->Height();
    Driver.PressBack();
    EXPECT_TRUE(Driver.RunUntilIdle());
    return height;
  };
  const float four = heightFor(11);
  // The height doesn't simply grow with the number of rewards. The list for 11 is lower than the
  // one for 9, so that a row is cut off, but it is still higher than the one for 6.
  EXPECT_LT(four, heightFor(9));
  EXPECT_GT(four, heightFor(6));
}

TEST_F(CardsTest, ATouchOpensAndClosesATooltip) {
  Platform::ReadObject(R"(
    object "Help" {
      RectTransform { _sizeDelta: (90, 90) }
      InvisibleGraphic {}
      TooltipWithMessageOpener { _messageTranslationTag: "B_CANCEL" }
    })",
                       "test", &Screens().GetTopMostPanel()->PanelBehaviour()->Object());
  Driver.Step(2);
  const auto isOpen = [&] { return Screens().IsVisible(PanelType::TooltipWithMessage); };
  for (const bool opens : {true, false, true, false}) {
    EXPECT_TRUE(Driver.Tap("Help"));
    Driver.Advance(0.3);
    EXPECT_EQ(isOpen(), opens);
  }
  EXPECT_TRUE(Driver.Tap("Help"));
  EXPECT_TRUE(Driver.Tap("Help"));
  Driver.Advance(0.3);
  EXPECT_FALSE(isOpen()) << "after a double tap";
  // A resting finger opens the tooltip somewhere between 0.4 and 0.7 seconds after the press, and
  // lifting it closes the tooltip again.
  EXPECT_TRUE(Driver.Press("Help"));
  Driver.Advance(0.4);
  EXPECT_FALSE(isOpen());
  Driver.Advance(0.3);
  EXPECT_TRUE(isOpen()) << "while the finger rests";
  Driver.Picture("tooltip.png");
  Driver.Release();
  Driver.Advance(0.3);
  EXPECT_FALSE(isOpen());
}

TEST(IdleResourcesConverter, KeepsTheLeadingDigits) {
  // 18'060 keeps its thousands and becomes 18'000, 2'345'678 keeps its millions, and 9'876 is
  // small enough to stay whole. The last amount is beyond a signed 32-bit integer, so a signed
  // step on the way would spoil it.
  const std::pair<uint32_t, uint32_t> amounts[] = {
      {9'876, 9'876}, {18'060, 18'000}, {2'345'678, 2'000'000}, {4'100'000'000, 4'000'000'000}};
  for (const auto& [amount, shown] : amounts)
    EXPECT_EQ(Tables::IdleResourcesConverter::TrimConvertedAmount(amount), shown);
}

}  // namespace
}  // namespace Brannick::Ui
