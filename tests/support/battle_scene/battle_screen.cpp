#include "tests/support/battle_scene/battle_screen.h"

#include <filesystem>

#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/dummy_battle.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/battle_game_config.h"
#include "data/tables/player/battle_setup.h"
#include "tests/support/paths.h"

namespace Brannick::BattleScene {

BattleScreen::BattleScreen() {
  LoadBundles();
  Services.SetFactoryGridItems(&Items);
  Services.SetBattleDataFactory(&Battles);
  std::vector<DataUpdatedNotification> tables;
  for (const auto& file :
       std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
    const std::string name = file.path().filename();
    if (DataRoot.Store(name, SampleBytes(name))) tables.push_back({name, {}, false});
  }
  DataRoot.NotifyDataUpdated(tables);
  Server.On("api/campaign/battleend");
}

void BattleScreen::Fight(uint16_t levelNo, uint32_t seed, const ChangeSetup& change,
                         const ItemsAt& items) {
  auto setup = SampleBattle();
  setup.Seed = seed;
  if (change) change(setup);
  EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(setup)));
  const auto kind = Battles.GetBattleConfig(Tables::LevelType::Campaign);
  if (!Panel) Open(kind->CreateBattleConfig(levelNo, false, true));
  Show(kind->CreateBattleConfig(levelNo, false, false), items);
}

void BattleScreen::FightWith(const ItemsAt& items) {
  if (!Panel) Open(MakeDummyBattle(Services));
  Show(MakeDummyBattle(Services), items);
}

void BattleScreen::Show(std::shared_ptr<Setup::VanticBattleGameConfig> battle,
                        const ItemsAt& items) {
  auto& grid = battle->GameController->GameConfig().GridController().Grid();
  for (const auto& [place, item] : items) {
    for (Battle::Slot* const slot : grid.GetNearestSlots(place, item->GetSize())) {
      if (auto* const old = slot->GetItem(item->GetLayer())) slot->RemoveItem(*old);
    }
    EXPECT_TRUE(grid.AddItem(place, *item));
  }
  using enum Setup::VanticBattleGameConfig::PanelInitializationTypeEnum;
  for (const PanelType outcome : {PanelType::BattleVictory, PanelType::BattleDefeat})
    if (Screens().IsVisible(outcome)) Screens().HidePanel(outcome);
  Driver.Step(2);
  Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
  Controller().ReInit(std::move(battle), BattleWithoutPreBattle);
  Driver.Step(2);
}

Battle::GameControllerBase& BattleScreen::Rules() const {
  return *Controller().VanticBattleGameConfig().GameController;
}

testing::AssertionResult BattleScreen::Wait() {
  const auto result = Driver.RunUntil(
      [&] {
        if (Rules().IsGameEnded()) Server.AnswerAll();  // answers the screen's report of a victory
        return !Controller().VanticCommandsManager().IsPlayingCommands() &&
               !Controller().SkillsManager().IsPlayingSkills();
      },
      30);
  Driver.Advance(1);
  return result;
}

void BattleScreen::Compare() const {
  const auto& grid = Controller().VanticGrid().Grid();
  size_t items = 0;
  for (Battle::Slot* const slot : grid.GetAllSlots()) {
    size_t drawn = 0;  // drawing position of the item below
    for (Battle::ItemBase* const item : slot->GetItems({&Battle::ItemsGenerator::kClass})) {
      if (item->Slots().front() != slot) continue;
      ++items;
      const auto* const view = Controller().VanticGrid().GetVanticItem(item);
      ASSERT_TRUE(view) << slot->ToString();
      EXPECT_EQ(view->Position(), slot->Position()) << slot->ToString();
      EXPECT_GE(view->Object().SiblingIndex(), std::exchange(drawn, view->Object().SiblingIndex()))
          << slot->ToString();
      EXPECT_EQ(view->Picture().Look(), LookOf(*item)) << slot->ToString();
      // Icons are only compared on top tiles: if something covers a tile, it covers the icon, too.
      auto* const tile = item->As<Battle::ColorItem>();
      if (tile && slot->GetTopItem() == item) {
        EXPECT_EQ(view->Picture().Icon(),
                  Controller().VanticGrid().BombsControllerConfig().GetIcon(*tile))
            << slot->ToString();
      }
      Platform::Vector2 middle;  // the middle of all slots of the item
      for (const Battle::Slot* const covered : item->Slots())
        middle = middle + Controller().VanticGrid().PlaceOf(covered->Position());
      middle = middle / static_cast<float>(item->Slots().size());
      const Platform::Vector2 drawnAt =
          view->Picture().Rectangle().BoundsIn(*view->Transform().Parent()).Center();
      EXPECT_NEAR(drawnAt.X, middle.X, 0.5) << slot->ToString();
      EXPECT_NEAR(drawnAt.Y, middle.Y, 0.5) << slot->ToString();
    }
  }
  auto views = Controller().VanticGrid().CachedItems();
  EXPECT_EQ(views.size(), items);
  std::ranges::sort(views, {}, [](auto* view) { return view->Object().SiblingIndex(); });
  EXPECT_TRUE(std::ranges::is_sorted(views, {}, [](auto* view) { return view->Position().Y; }))
      << "each row lies over the one above";
  const auto compareHero = [&](Battle::IBattleHero* hero) {
    auto* const view = Controller().GetVanticBattleHero(hero);
    ASSERT_TRUE(view);
    EXPECT_EQ(view->Health().Current(), hero->Health().CurrentValue()) << hero->ToString();
    EXPECT_EQ(view->IsDead(), hero->IsDied()) << hero->ToString();
    EXPECT_NEAR(view->Mana().Current(), static_cast<double>(hero->Mana().CurrentValue()), 0.01)
        << hero->ToString();
    if (auto* const enemy = hero->AsEnemy()) {
      EXPECT_EQ(dynamic_cast<VanticEnemyHero*>(view)->AttackRate().Current(),
                enemy->AttackRate().CurrentValue())
          << hero->ToString();
      const auto* const turns = view->Object().GetInChildren<TurnsLeftAnimator>(true);
      EXPECT_TRUE(enemy->IsDied() ||
                  turns->Object().FindChild("Skill")->IsActive() == enemy->Mana().CanUseSkill())
          << hero->ToString();
    }
  };
  for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
    compareHero(hero);
  for (auto* const hero : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
    compareHero(hero);
}

}  // namespace Brannick::BattleScene
