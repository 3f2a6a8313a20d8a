// Shows the cards of heroes, items and rewards that all screens use. The test saves a picture of
// them in the build folder: look at it when you change a card.
#include <gtest/gtest.h>

#include "app/contract/panel_type.h"
#include "app/contract/panels_manager.h"
#include "data/root/data_root.h"
#include "model/heroes/hero_instance.h"
#include "model/heroes/heroes_inventory.h"
#include "model/items/item_template.h"
#include "platform/fields/class_info.h"
#include "platform/fields/fields.h"
#include "tests/support/application/running_game.h"
#include "ui/cards/heroes/hero_card.h"
#include "ui/cards/items/item_slots.h"
#include "ui/cards/rewards/reward_entry.h"
#include "ui/cards/teams/team_might.h"

namespace Brannick::Ui {
namespace {

class CardsGallery : public PanelBehaviour {
 public:
  CardsGallery() : PanelBehaviour(PanelType::Marketplace) {}
  void Describe(Platform::Fields& fields) override {
    PanelBehaviour::Describe(fields);
    fields(FIELDS(_team, _hero, _kindOfHero, _item, _needed, _rewards));
  }

 protected:
  void Setup() override {
    Data::DataRoot& data = *Services().DataRoot();
    const HeroPointer hero = data.HeroesInventory().Data().begin()->second;
    _hero->Setup(hero, HeroLockedStateVisibility::EnabledAlways);
    _kindOfHero->Setup(hero->Template(), LevelDisplayModeForHeroTemplate::Max,
                       StarsDisplayModeForHeroTemplate::MaxStars);
    const auto item = data.ItemsTemplates().Find(2);
    _item->Setup(item, {.Count = 1'200'000});
    _needed->Setup(item, 500);
    _rewards->Setup(RewardItems({{.ItemTemplateId = 2, .Amount = 50},
                                 {.HeroTemplateId = hero->Template()->Data().Id(), .Amount = 2},
                                 {.TruncatedHeroId = hero->Template()->Data().Id()}}));
  }

 private:
  Platform::Handle<TeamMightTracker> _team;
  Platform::Handle<HeroInstanceCardBehaviour> _hero;
  Platform::Handle<HeroInstanceCardBehaviour> _kindOfHero;
  Platform::Handle<InventoryItemInstanceCardBehaviour> _item;
  Platform::Handle<RequiredItemSlotBehaviour> _needed;
  Platform::Handle<RewardEntryGridCollection> _rewards;
};
const Platform::Registered<CardsGallery> registered;

TEST(CardsGalleryTest, ShowsTheSampleGame) {
  RunningGame game({.IsVeteran = true});
  ASSERT_TRUE(game.Start());
  game.Services()->PanelsManager()->Open(PanelType::Marketplace);
  ASSERT_TRUE(game.RunUntilShown(PanelType::Marketplace));
  ASSERT_TRUE(game.Driver.RunUntilIdle());
  game.Driver.Picture("cards_gallery.png");
  const std::string text = game.Driver.TextOf("CardsGallery");
  for (const char* const part : {"1.2M", "500", "50", "×2"})
    EXPECT_NE(text.find(part), text.npos) << part << " in " << text;
}

}  // namespace
}  // namespace Brannick::Ui
