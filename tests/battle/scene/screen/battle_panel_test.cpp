// Battles on the real screen. After each action it has to show what the rules hold.
#include "battle/scene/screen/battle_panel.h"
#include "battle/engine/grid/factory_grid_items.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/dummy_battle.h"
#include "battle/scene/screen/vantic_game_controller.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/battle_data_factory.h"
#include "data/tables/player/battle_setup.h"
#include "tests/support/app/screen_test.h"
#include "tests/support/battle_setup/sample_battle.h"
#include "tests/support/paths.h"

namespace Brannick::BattleScene {
namespace {

struct BattlePanelTest : ScreenTest {
  BattlePanelTest() {
    Services.SetFactoryGridItems(&Items);
    Services.SetBattleDataFactory(&Battles);
    std::vector<DataUpdatedNotification> tables;
    for (const auto& file :
         std::filesystem::directory_iterator(BuildFolder() / "content/static_data")) {
      const std::string name = file.path().filename();
      if (DataRoot.Store(name, SampleBytes(name))) tables.push_back({name, {}, false});
    }
    DataRoot.NotifyDataUpdated(tables);
  }

  void Fight(uint16_t levelNo, uint32_t seed) {
    auto setup = SampleBattle();
    setup.Seed = seed;
    EXPECT_TRUE(DataRoot.Store(Tables::BattleSetup::TypeName, BytesOf(setup)));
    const auto kind = Battles.GetBattleConfig(Tables::LevelType::Campaign);
    Open(kind->CreateBattleConfig(levelNo, false, true));
    Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
    Controller().ReInit(
        kind->CreateBattleConfig(levelNo, false, false),
        Setup::VanticBattleGameConfig::PanelInitializationTypeEnum::BattleWithoutPreBattle);
    Driver.Step(2);
  }
  // A battle on a board of eight by seven with these items on it.
  void FightWith(
      const std::vector<std::pair<Battle::Point2Int, Battle::Ref<Battle::IItem>>>& items) {
    auto config = MakeDummyBattle(Services);
    auto& grid = config->GameController->GameConfig().GridController().Grid();
    for (const auto& [place, item] : items) {
      while (auto* const old = grid.GetSlot(place)->GetTopItem({&Battle::ItemsGenerator::kClass}))
        grid.RemoveItem(place, *old);
      EXPECT_TRUE(grid.AddItem(place, *item));
    }
    if (!Panel) {
      Services.PanelsManager()->Open(MakeDummyBattle(Services));
      Driver.Step(2);
      Panel = Driver.Find("BattlePanel")->Get<BattlePanel>();
    }
    Controller().ReInit(
        config, Setup::VanticBattleGameConfig::PanelInitializationTypeEnum::BattleWithoutPreBattle);
    Driver.Step(2);
  }
  VanticGameController& Controller() const { return Panel->VanticGameController(); }
  Battle::GameControllerBase& Rules() const {
    return *Controller().VanticBattleGameConfig().GameController;
  }
  // Until all has landed.
  testing::AssertionResult Wait() {
    const auto result = Driver.RunUntil(
        [&] {
          return !Controller().VanticCommandsManager().IsPlayingCommands() &&
                 !Controller().SkillsManager().IsPlayingSkills();
        },
        30);
    Driver.Advance(1);
    return result;
  }
  // Whether the screen shows what the rules hold.
  void Compare() {
    const auto& grid = Controller().VanticGrid().Grid();
    size_t items = 0;
    for (Battle::ISlot* const slot : grid.GetAllSlots()) {
      for (Battle::IItem* const item : slot->GetItems({&Battle::ItemsGenerator::kClass})) {
        if (item->Slots().front() != slot) continue;
        ++items;
        const auto* const view = Controller().VanticGrid().GetVanticItem(item);
        ASSERT_TRUE(view) << slot->ToString();
        EXPECT_EQ(view->Position(), slot->Position()) << slot->ToString();
        EXPECT_EQ(view->Picture().Look(), LookOf(*item)) << slot->ToString();
        const Platform::Vector2 place = Controller().VanticGrid().PlaceOf(slot->Position());
        EXPECT_NEAR(view->Transform().LocalPosition().X, place.X, 0.5) << slot->ToString();
        EXPECT_NEAR(view->Transform().LocalPosition().Y, place.Y, 0.5) << slot->ToString();
      }
    }
    EXPECT_EQ(Controller().VanticGrid().CachedItems().size(), items);
    const auto compareHero = [&](Battle::IBattleHero* hero) {
      const auto* const view = Controller().GetVanticBattleHero(hero);
      ASSERT_TRUE(view);
      EXPECT_EQ(view->Health(), hero->Health().CurrentValue()) << hero->ToString();
      EXPECT_EQ(view->IsDead(), hero->IsDied()) << hero->ToString();
      EXPECT_NEAR(view->Mana(), static_cast<double>(hero->Mana().CurrentValue()), 0.01)
          << hero->ToString();
    };
    for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
      compareHero(hero);
    for (auto* const hero : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
      compareHero(hero);
  }

  Core::Battle::FactoryGridItems Items;
  Setup::BattleDataFactory Battles{Services};
  BattlePanel* Panel = nullptr;
};

TEST_F(BattlePanelTest, ShowsWhatTheRulesHoldAfterEveryMove) {
  uint64_t moves = 0;  // that were one
  for (uint32_t seed = 1; seed <= 30; ++seed) {
    SCOPED_TRACE(seed);
    Fight(static_cast<uint16_t>(seed % 30 + 1), seed);
    if (seed < 4) Driver.Picture(Base::Format("battle_{0}.png", seed));
    Compare();
    const Battle::Point2Int size = Controller().VanticGrid().Grid().Size();
    for (int move = 0; move < 40 && !Rules().IsGameEnded() && !HasFailure(); ++move) {
      SCOPED_TRACE(move);
      // Heroes use their skills as soon as they can; all else is up to chance.
      for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
        Controller().OnUseSkill(*Controller().GetVanticBattleHero(hero));
      ASSERT_TRUE(Wait());
      const auto draw = static_cast<int32_t>((seed * 7919 + move * 104729U) % 10007);
      Controller().OnGridSlotClick({draw % size.X, draw / size.X % size.Y});
      if (move == 3 && seed < 4) {
        Driver.Advance(0.25);
        Driver.Picture(Base::Format("battle_move_{0}.png", seed));
      }
      ASSERT_TRUE(Wait());
      Compare();
    }
    moves += Controller().GameConfig().GridController().MovesCount();
    if (HasFailure()) return;
  }
  EXPECT_GT(moves, 300U);
  RecordProperty("moves", std::to_string(moves));
}

TEST_F(BattlePanelTest, EveryBombGoesOff) {
  using namespace Core::Battle;
  const std::vector<std::pair<std::string, Ref<IItem>>> bombs{
      {"row", New<HorizontalBomb>(ElementColor::Blue)},
      {"column", New<VerticalBomb>(ElementColor::Green)},
      {"cross", New<CrossBomb>(ElementColor::Red)},
      {"cross_alone", New<CrossBombWithoutCombination>(ElementColor::Red)},
      {"big_cross", New<BigCrossBomb>(ElementColor::Yellow)},
      {"small_cross", New<SmallCrossBomb>(true)},
      {"round", New<RadialBomb>()},
      {"giant", New<GiantBomb>()},
      {"color", New<ColorBomb>(ElementColor::Purple)},
      {"color_cross", New<ColorCrossBomb>(ElementColor::Blue)},
      {"color_round", New<ColorRadialBomb>(ElementColor::Green)},
      {"giant_color", New<GiantColorBomb>()}};
  for (const auto& [name, bomb] : bombs) {
    SCOPED_TRACE(name);
    FightWith({{{3, 3}, bomb}});
    Compare();
    Controller().OnGridSlotClick({3, 3});
    Driver.Advance(name.starts_with("color") ? 0.6 : 0.22);
    Driver.Picture("bomb_" + name + ".png");
    EXPECT_TRUE(Wait());
    Compare();
    if (HasFailure()) return;
  }
}

TEST_F(BattlePanelTest, AutoBattlePlaysToTheEnd) {
  Fight(1, 5);
  Controller().OnClickAutoBattle();
  EXPECT_TRUE(Driver.RunUntil([&] { return Rules().IsGameEnded(); }, 600));
  EXPECT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Outcome"); }, 30));
  Driver.Picture("battle_end.png");
}

}  // namespace
}  // namespace Brannick::BattleScene
