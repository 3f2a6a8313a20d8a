// Tests the fighters and everything that is shown around them, with the animated characters of the
// sample game.
#include <gmock/gmock.h>

#include "app/contract/alerts.h"
#include "app/contract/client_configs.h"
#include "app/contract/panel_instance.h"
#include "app/contract/sounds.h"
#include "app/contract/time_scale_wrapper.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/conditions.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/combat/skills/skill_targets.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/controllers/game_controllers.h"
#include "battle/engine/controllers/goals.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/collectables/collectables.h"
#include "battle/scene/enemies/enemies_heroes.h"
#include "battle/scene/enemies/enemy_hero.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/attack_numbers.h"
#include "battle/scene/heroes/hero_widgets.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/outcome/outcome_panels.h"
#include "battle/scene/screen/dummy_battle.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/records/outcome_config.h"
#include "data/root/local_data_manager.h"
#include "data/tables/player/rankings.h"
#include "data/tables/static/enemies.h"
#include "data/tables/static/game_settings.h"
#include "platform/content/content.h"
#include "platform/effects/skeleton_graphic.h"
#include "platform/frame/runtime.h"
#include "platform/scene/game_object.h"
#include "platform/ui/camera.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "platform/ui/image.h"
#include "platform/ui/ray_casts.h"
#include "platform/ui/rect_transform.h"
#include "tests/support/battle_scene/battle_screen.h"
#include "tests/support/platform/look_check.h"
#include "tests/support/tables/sample_game.h"
#include "ui/toolkit/assets/skeleton_data_asset_cache.h"
#include "ui/toolkit/heroes/hero_skeleton_graphic_loader.h"

namespace Brannick::BattleScene {
namespace {

struct FightersTest : BattleScreen {
  FightersTest() {
    LoadBundles();
    Services.SetSkeletonDataAssetCache(&_figures);
  }
  ~FightersTest() override { Services.SetSkeletonDataAssetCache(nullptr); }

 private:
  Ui::SkeletonDataAssetCache _figures{Services};
};

TEST_F(FightersTest, PauseStopsTheBattleUntilThePlayerGoesOn) {
  TimeScaleWrapper time(1);
  Services.SetTimeScaleWrapper(&time);
  Fight(1, 3);
  Driver.Advance(2);
  Driver.Picture("fighters.png");
  Controller().HighlightBattleHeroes(true);
  Controller().OnClickSettings();
  Controller().OnTutorialEnded();
  const double paused = Runtime.Time().Time;
  Driver.Advance(1);
  Driver.Picture("pause.png");
  Screens().AlertManager()->Show({"Somebody wrote a letter."});
  Driver.Advance(9);
  EXPECT_FALSE(Driver.IsSeen("AlertSlot")) << "an alert would hide a button of the pause panel";
  EXPECT_FALSE(Driver.Find("VanticBattlePlayerHero")->Get<Platform::Canvas>())
      << "no tutorial highlights the hero any more";
  EXPECT_EQ(Runtime.Time().Time, paused);
  EXPECT_TRUE(Driver.Tap("Resume"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattlePause));
  EXPECT_GT(Runtime.Time().Time, paused);
  Services.SetTimeScaleWrapper(nullptr);
}

TEST_F(FightersTest, AnItemIsUsedOnThePickedTarget) {
  Services.LocalData()->ShowBattleConsumableItems().Set(true);
  FightWith({});
  Driver.Advance(2);
  const auto left = [this] {
    uint32_t count = 0;
    for (auto* const info : Controller().GameConfig().BattleConsumablesInfo().Items())
      count += info->Count();
    return count;
  };
  const uint32_t before = left();
  Driver.Picture("items.png");
  ASSERT_TRUE(Driver.Tap("VanticEnemyHero[1]/Touch"));
  ASSERT_TRUE(Driver.Tap("Item 1"));
  Driver.Advance(0.5);
  const auto* const mark = Platform::Canvas::Of(*Driver.Find("Marked/Mark"));
  EXPECT_GE(mark->DrawnPlace().Order, 11000)
      << "the marker is above the enemies, which can be chosen";
  Driver.Picture("items_choosing.png");
  ASSERT_TRUE(Driver.Tap("VanticBattleConsumableMarker[0]"));
  Driver.Advance(1);
  EXPECT_EQ(left(), before - 1);
}

TEST_F(FightersTest, ItemsCanTargetChainedAndHighlightedTiles) {
  Services.LocalData()->ShowBattleConsumableItems().Set(true);
  FightWith({{{2, 3}, Battle::New<Battle::Chains>(1)}});
  Driver.Advance(2);
  Controller().HighlightTiles(3, 3);
  ASSERT_TRUE(Driver.Tap("Item 3"));
  Driver.Advance(0.5);
  for (const VanticItemBase* const view : Controller().VanticGrid().CachedItems())
    EXPECT_GE(Platform::Canvas::Of(view->Object())->DrawnPlace().Order, 11000)
        << "the tiles are drawn above the dark background";
  EXPECT_TRUE(Driver.Tap("VanticBattleConsumableMarker[27]"));
}

// Mana is a sum of fractions. It may miss the maximum by a rounding error, but the skill can still
// be used.
TEST_F(FightersTest, ACardRisesAsSoonAsItsHeroCanUseHisSkill) {
  Fight(1, 3);
  Driver.Advance(2);
  Battle::IBattleHero& hero = *Controller().GameConfig().BattlePlayerHeroes().GetAliveHeroes()[0];
  EXPECT_FALSE(Driver.IsSeen("Card/Ready/Skill"));
  const auto commands = Battle::CommandList::New();
  hero.Mana().ChangeManaValue(hero.Mana().MaxValue() - 2e-6, *commands, &hero, false);
  ASSERT_TRUE(hero.Mana().CanUseSkill());
  Controller().VanticCommandsManager().PlayInternalCommands(*commands);
  Driver.Advance(1);
  EXPECT_TRUE(Driver.IsSeen("Card/Ready/Skill"));

  // A tap of half a second is still a tap. A banner shows the hero who uses a skill, even if it is
  // the first skill of the battle.
  ASSERT_TRUE(Driver.Press("VanticBattlePlayerHero[0]"));
  Driver.Advance(0.5);
  Driver.Release();
  Driver.Advance(0.5);
  EXPECT_TRUE(Driver.IsSeen("UsedSkill/Banner/Hero/Figure"));
}

TEST_F(FightersTest, AManaBarLooksFullOnlyWhenTheSkillCanBeUsed) {
  Fight(10, 3);
  Driver.Advance(2);
  const Battle::IGameConfig& config = Controller().GameConfig();
  for (Battle::IBattleHero* const fighter :
       {config.BattlePlayerHeroes().Heroes()[0],
        static_cast<Battle::IBattleHero*>(config.EnemiesWaves().CurrentWave().Heroes()[0])}) {
    const auto& view = Controller().GetVanticBattleHero(fighter)->Object();
    const auto& bar = view.GetAllInChildren<HeroBarAnimator>()[1]->Object();
    for (const double change : {fighter->Mana().MaxValue() - 0.5, 0.5 - 2e-6, -0.5}) {
      const auto commands = Battle::CommandList::New();
      fighter->Mana().ChangeManaValue(change, *commands, fighter, false);
      Controller().VanticCommandsManager().PlayInternalCommands(*commands);
      Driver.Step(2);
      EXPECT_EQ(bar.FindChild("Gap")->IsActiveInHierarchy(), !fighter->Mana().CanUseSkill())
          << bar.Path() << " after " << change;
    }
  }
}

// On these floors of the tower, a single ghost is the enemy in all waves. In the rules engine, the
// ghost has already returned for the next wave when its death is shown on the screen.
class GhostsTest : public FightersTest {
 protected:
  void StrikeGhost() {
    Fight(1, 3, [](auto& setup) {
      setup.Params->GameController = 1;
      setup.Params->GoalMovesToLoose = 9;
      setup.Params->GoalEnemiesToKill = 9;
    });
    Show(
        Battles.GetBattleConfig(Tables::LevelType::GhostTower)->CreateBattleConfig(1, false, false),
        {});
    ASSERT_TRUE(Wait());
    const auto& waves = Controller().GameConfig().EnemiesWaves();
    for (auto* const ghost : waves.CurrentWave().Heroes())
      ghost->Health().Change(-ghost->Health().MaxValue(), Battle::ChangeHealthType::NormalAttack,
                             *Blows, Battle::Invoker());
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    Controller().OnGridSlotClick(groups.front().front()->Position());
    ASSERT_EQ(waves.CurrentWaveNumber(), 2);
    Driver.Advance(2);
  }

  const decltype(Battle::CommandList::New()) Blows = Battle::CommandList::New();
};

TEST_F(GhostsTest, AGhostDiesBeforeItsNextWaveIsAnnounced) {
  ASSERT_NO_FATAL_FAILURE(StrikeGhost());
  EXPECT_FALSE(Driver.IsSeen("Announcement/Ordinary/Text"));
  Controller().VanticCommandsManager().PlayInternalCommands(*Blows);
  EXPECT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("Announcement/Ordinary/Text"); }));
}

// The wave number must also change while another screen hides the battle. Otherwise it would stay
// wrong until the next wave.
TEST_F(GhostsTest, TheWaveNumberChangesBehindAnotherScreen) {
  ASSERT_NO_FATAL_FAILURE(StrikeGhost());
  ASSERT_EQ(Driver.TextOf("Waves/Number"), "1") << "it still falls";
  Controller().VanticCommandsManager().PlayInternalCommands(*Blows);
  Driver.Step(2);
  Panel->Object().SetActive(false);
  Driver.Advance(5);
  Panel->Object().SetActive(true);
  Driver.Step(2);
  EXPECT_EQ(Driver.TextOf("Waves/Number"), "2");
}

// The defeat screen may open right after an enemy has dropped an item. It hides the battle until
// the player revives his heroes.
TEST_F(FightersTest, DroppedItemsReachTheirCounterBehindAnotherScreen) {
  Fight(1, 3);
  Show(Battles.GetBattleConfig(Tables::LevelType::GhostTower)->CreateBattleConfig(1, false, false),
       {});
  ASSERT_TRUE(Wait());
  auto* const enemy = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()[0];
  const auto blows = Battle::CommandList::New();
  enemy->Health().Change(-enemy->Health().MaxValue(), Battle::ChangeHealthType::NormalAttack,
                         *blows, Battle::Invoker());
  Controller().VanticCommandsManager().PlayInternalCommands(*blows);
  ASSERT_TRUE(Driver.RunUntil([&] { return Driver.Find("EnemyDrop") != nullptr; }));
  Panel->Object().SetActive(false);
  Driver.Advance(2);
  Panel->Object().SetActive(true);
  Driver.Step(2);
  EXPECT_FALSE(Driver.Find("EnemyDrop"));
  EXPECT_EQ(Controller().FindPart<CollectablesManager>()->Collected()[0].CounterValue, 1);
}

struct PickTwoEnemies final : Battle::SkillTargetsBase {
 private:
  Battle::TargetsDTO GetTargetsInternal(const Candidates& candidates) override {
    return {{candidates.Enemies.begin(), candidates.Enemies.end()}, 2};
  }
};

TEST_F(FightersTest, AnItemForTwoTargetsWaitsForBoth) {
  Services.LocalData()->ShowBattleConsumableItems().Set(true);
  FightWith({});
  auto battle = MakeDummyBattle(Services);
  auto& config = battle->GameController->GameConfig();
  const auto effect = Battle::New<Battle::SkillEffect>(
      Battle::New<PickTwoEnemies>(), Battle::New<Battle::ChangeManaSkillBehaviour>(100.0), true);
  auto& item = battle->Objects.Make<Battle::BattleConsumableItem>(Battle::New<Battle::Skill>(
      config.GridController(),
      Battle::List<Battle::Ref<Battle::EffectsChain>>{Battle::New<Battle::EffectsChain>(
          Battle::New<Battle::Conditions>(),
          Battle::List<Battle::Ref<Battle::SkillEffect>>{effect})}));
  auto& info =
      battle->Objects.Make<Battle::BattleConsumableInfo>(config.CommandsGatherer(), 2U, item);
  config.BattleConsumablesInfo() = Battle::BattleConsumablesInfo({&info});
  Show(battle, {});
  Driver.Advance(2);
  ASSERT_TRUE(Driver.Tap("Item 1"));
  Driver.Advance(0.5);
  // The second tap on marker 0 cancels the first one.
  for (const int marker : {0, 0, 1})
    EXPECT_TRUE(Driver.Tap(Base::Format("VanticBattleConsumableMarker[{0}]", marker)));
  EXPECT_EQ(info.Count(), 2U);
  Driver.Picture("items_two.png");
  ASSERT_TRUE(Driver.Tap("VanticBattleConsumableMarker[3]"));
  EXPECT_EQ(info.Count(), 1U);
  ASSERT_TRUE(Wait());
  std::vector<bool> areFull;
  for (Battle::IBattleHero* const enemy : config.EnemiesWaves().CurrentWave().Heroes())
    areFull.push_back(enemy->Mana().IsManaFull());
  EXPECT_THAT(areFull, testing::ElementsAre(false, true, false, true, false));
}

TEST_F(FightersTest, AHintPointsAtABombOrAtOneOfTheLargestGroups) {
  const auto hinted = [this] {
    std::vector<const Battle::Slot*> slots;
    for (const VanticItemBase* const view : Controller().VanticGrid().CachedItems())
      if (view->Picture().IsHighlighted()) slots.push_back(view->Item()->Slots().front());
    return slots;
  };
  Fight(2, 3);
  Driver.Advance(7);
  const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
  const auto largest = std::ranges::max_element(groups, {}, std::ranges::size);
  EXPECT_EQ(hinted().size(), largest->size());

  Fight(2, 3, {}, {{{0, 0}, Items.GetInstance("VB")}, {{3, 3}, Items.GetInstance("HB")}});
  Driver.Advance(7);
  ASSERT_EQ(hinted().size(), 1U);
  EXPECT_TRUE(hinted().front()->Has<Battle::HorizontalBomb>());
  Controller().OnClickAutoBattle();
  EXPECT_TRUE(hinted().empty());
}

// Picking a target also ends when a hero uses his skill automatically, since the skill may put
// another target where the player is about to tap.
TEST_F(FightersTest, PickingATargetEndsOnBackAndBeforeAnAutomaticSkill) {
  Services.LocalData()->ShowBattleConsumableItems().Set(true);
  FightWith({});
  Driver.Advance(2);
  ASSERT_TRUE(Driver.Tap("Item 1"));
  ASSERT_TRUE(Driver.IsSeen("VanticBattleConsumableMarker"));
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_FALSE(Driver.IsSeen("VanticBattleConsumableMarker"));
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattlePause));

  Controller().OnClickAutoUseSkills();
  ASSERT_TRUE(Wait());
  ASSERT_TRUE(Driver.Tap("Item 1"));
  ASSERT_TRUE(Driver.IsSeen("VanticBattleConsumableMarker"));
  Battle::IBattleHero& hero = *Controller().GameConfig().BattlePlayerHeroes().GetAliveHeroes()[0];
  const auto commands = Battle::CommandList::New();
  hero.Mana().ChangeManaValue(hero.Mana().MaxValue(), *commands, &hero, false);
  Controller().VanticCommandsManager().PlayInternalCommands(*commands);
  ASSERT_TRUE(Wait());
  EXPECT_FALSE(hero.Mana().IsManaFull());
  EXPECT_FALSE(Driver.IsSeen("VanticBattleConsumableMarker"));
}

TEST_F(FightersTest, ARevivedEnemyIsVisibleAgain) {
  Fight(1, 3);
  Driver.Advance(2);
  auto* const enemy = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()[1];
  const auto change = [&](int64_t value, Battle::ChangeHealthType type) {
    const auto commands = Battle::CommandList::New();
    enemy->Health().Change(value, type, *commands, Battle::Invoker());
    Controller().VanticCommandsManager().PlayExternalCommands(*commands);
  };
  const int64_t all = enemy->Health().MaxValue();
  const VanticBattleHero& view = *Controller().GetVanticBattleHero(enemy);
  const HeroBarAnimator& bar = *view.Object().GetAllInChildren<HeroBarAnimator>(true)[0];
  change(-all, Battle::ChangeHealthType::NormalAttack);
  Driver.Advance(0.2);  // the enemy is still dying
  EXPECT_FALSE(bar.IsActiveAndEnabled());
  change(all / 2, Battle::ChangeHealthType::Heal);
  Driver.Advance(1);
  Driver.Picture("enemy_is_back.png");
  EXPECT_TRUE(bar.IsActiveAndEnabled());
  EXPECT_NEAR(bar.Object().Child(1).Transform().LocalScale().X, 0.5F, 0.01F);
  EXPECT_FALSE(view.IsPlayingDeathAnimation());
}

// An effect of an earlier blow kills the enemy, but the rules engine still lets the enemy attack.
// The next wave waits until the enemy has died.
TEST_F(FightersTest, AnEnemyThatAttacksWhileItDiesStillDies) {
  Fight(1, 3);
  Driver.Advance(2);
  const Battle::IGameConfig& config = Controller().GameConfig();
  auto* const enemy = config.EnemiesWaves().CurrentWave().Heroes()[1];
  const auto commands = Battle::CommandList::New();
  enemy->Health().Change(-enemy->Health().MaxValue(), Battle::ChangeHealthType::NormalAttack,
                         *commands, Battle::Invoker());
  config.CommandsGatherer().RecordInto<Battle::CommandEnemyAttack>(
      *commands, enemy, true, config.BattlePlayerHeroes().Heroes()[0]);
  Controller().VanticCommandsManager().PlayExternalCommands(*commands);
  Driver.Advance(0.3);
  const VanticBattleHero& view = *Controller().GetVanticBattleHero(enemy);
  view.Object().GetInChildren<Ui::HeroSkeletonGraphicLoader>()->SkeletonLoadedEvent.Invoke({});
  Driver.Advance(3);
  EXPECT_FALSE(view.IsPlayingDeathAnimation())
      << "the death animation also ends if the figure was replaced by a better one";
}

TEST_F(FightersTest, AnEnemyThatDiesInItsFirstTurnIsShownBefore) {
  Fight(1, 3);
  const auto& waves = Controller().GameConfig().EnemiesWaves();
  const auto fell = [this](Battle::IBattleHero& enemy) {
    const auto blows = Battle::CommandList::New();
    enemy.Health().Change(-enemy.Health().MaxValue(), Battle::ChangeHealthType::NormalAttack,
                          *blows, Battle::Invoker());
    Controller().VanticCommandsManager().PlayExternalCommands(*blows);
  };
  for (auto* const enemy : waves.CurrentWave().Heroes())
    fell(*enemy);
  ASSERT_TRUE(Wait());
  const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
  Controller().OnGridSlotClick(groups.front().front()->Position());
  auto* const enemy = waves.CurrentWave().Heroes()[0];
  fell(*enemy);
  ASSERT_TRUE(Driver.RunUntil([&] { return Controller().GetVanticBattleHero(enemy) != nullptr; }));
  EXPECT_TRUE(Controller().GetVanticBattleHero(enemy)->IsActiveAndEnabled());
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(Controller().GetVanticBattleHero(enemy)->IsDead());
}

TEST_F(FightersTest, EnemiesStandAtTheirFirstColumnsAndStayThere) {
  Fight(1, 3, [](auto& setup) {
    for (auto& enemy : setup.Defenders) {
      enemy->PosY = static_cast<uint8_t>(2 - enemy->PosX / 2);
      enemy->Width = static_cast<uint8_t>(7 - enemy->PosX);
    }
  });
  Driver.Advance(2);
  const auto& views = Controller().VanticEnemiesHeroes().VanticEnemies();
  ASSERT_EQ(views.size(), 3U);
  std::vector<Platform::Vector3> places;
  for (const auto& view : views)
    places.push_back(view->Transform().LocalPosition());
  EXPECT_NEAR(places[2].X - places[0].X, 2 * (places[1].X - places[0].X), 0.1);
  EXPECT_EQ(places[0].Y, places[2].Y) << "the plates are side by side, so that no figure hides one";

  const auto commands = Battle::CommandList::New();
  views[2]->BattleHero().Health().Change(-views[2]->BattleHero().Health().MaxValue(),
                                         Battle::ChangeHealthType::NormalAttack, *commands,
                                         Battle::Invoker());
  Controller().VanticCommandsManager().PlayExternalCommands(*commands);
  Driver.Advance(2);
  Driver.Picture("fighters_one_less.png");
  EXPECT_EQ(views[0]->Transform().LocalPosition().X, places[0].X);
  EXPECT_EQ(views[1]->Transform().LocalPosition().X, places[1].X);
  EXPECT_FALSE(Driver.Press("VanticEnemyHero[2]/Touch")) << "a dead enemy can't be touched";
}

TEST_F(FightersTest, EnemiesOfAnyWidthHaveBarsThatCanBeReadAndTouched) {
  for (const uint8_t width : {1, 2}) {
    Fight(width == 1 ? 1 : 10, 3, [&](auto& setup) {  // level 10 has eight columns
      for (auto& enemy : setup.Defenders) {
        enemy->Width = width;
        enemy->PosX = static_cast<uint8_t>(enemy->PosX / 2 * width + 1);
      }
    });
    Driver.Advance(2);
    Driver.Picture(Base::Format("fighters_narrow_{0}.png", width));
    for (auto* const enemy : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()) {
      auto& view = *Controller().GetVanticBattleHero(enemy);
      for (const auto* const bar : view.Object().GetAllInChildren<HeroBarAnimator>()) {
        EXPECT_GT(bar->Transform().AsRectangle()->Width(), 40);
        const auto place = Platform::Camera::Main().WorldToScreenPoint(bar->Transform().Position());
        const auto* const touched = Platform::RayCasts::Current().Topmost(place.Flat());
        EXPECT_TRUE(touched && touched->Object().IsBelow(view.Object()));
      }
    }
  }
}

TEST_F(FightersTest, NumbersOfOneFighterMakeRoomForEachOther) {
  Fight(1, 3);
  Driver.Advance(2);
  auto* const enemy = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()[1];
  using enum Battle::ChangeHealthType;
  for (const auto type : {CriticalAttack, Poison, NormalAttack, Burn, WeakAttack}) {
    Controller().VanticCommandsManager().PlayInternalCommand(
        Controller().GameConfig().CommandsGatherer().Create<Battle::CommandChangeHealth>(
            enemy, type, int64_t{-1234}, int64_t{400}, Battle::Invoker()));
  }
  size_t most = 0;
  Driver.Advance(0.16);  // so that each check comes just after a new number has appeared
  for (int i = 0; i < 8; ++i) {
    std::vector<Platform::Rect> shown;
    for (const auto* const label :
         Platform::Runtime::Current().FindAll<AttackNumbersVisualizer>()) {
      const auto* const group = label->Object().Get<Platform::CanvasGroup>();
      if (!label->IsActiveAndEnabled() || group->Alpha() < 0.5F) continue;
      const Platform::RectTransform& place = *label->Transform().AsRectangle();
      const Platform::Rect whole = place.BoundsIn(*place.Parent());
      for (const Platform::Rect& other : shown) {
        EXPECT_TRUE(whole.Y >= other.Top() - 10 || other.Y >= whole.Top() - 10) << i;
      }
      shown.push_back(whole);
    }
    most = std::max(most, shown.size());
    if (i == 3) Driver.Picture("numbers_of_one.png");
    Driver.Advance(0.2);
  }
  EXPECT_GE(most, 2U);
}

TEST_F(FightersTest, NumbersDoNotCoverTheWaveDisplay) {
  Fight(1, 3);
  Driver.Advance(2);
  auto* const enemy = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()[0];
  using enum Battle::ChangeHealthType;
  for (const auto type : {CriticalAttack, Poison, StrongAttack, Burn}) {
    Controller().VanticCommandsManager().PlayInternalCommand(
        Controller().GameConfig().CommandsGatherer().Create<Battle::CommandChangeHealth>(
            enemy, type, int64_t{-87}, int64_t{400}, Battle::Invoker()));
  }
  const Platform::RectTransform& sign = *Driver.Find("Waves")->Transform().AsRectangle();
  size_t seen = 0;
  Driver.Advance(0.16);  // so that each check comes just after the numbers have moved
  for (int i = 0; i < 8; ++i) {
    for (const auto* const label :
         Platform::Runtime::Current().FindAll<AttackNumbersVisualizer>()) {
      const auto* const group = label->Object().Get<Platform::CanvasGroup>();
      if (!label->IsActiveAndEnabled() || group->Alpha() < 0.5F) continue;
      const Platform::RectTransform& place = *label->Transform().AsRectangle();
      Platform::Rect text = place.BoundsIn(*place.Parent());
      text.X += text.Width * 0.3F;  // the text only fills the middle of its label
      text.Width *= 0.4F;
      EXPECT_FALSE(text.Overlaps(sign.BoundsIn(*place.Parent()))) << i;
      ++seen;
    }
    if (i == 1) Driver.Picture("numbers_beside_sign.png");
    Driver.Advance(0.2);
  }
  EXPECT_GE(seen, 4U);
}

TEST_F(FightersTest, HitsMissesAndWardedAttacksSoundDifferent) {
  Fight(1, 3);
  Driver.Advance(2);
  auto* const enemy = Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes()[0];
  using enum Battle::ChangeHealthType;
  const std::pair<Battle::ChangeHealthType, std::vector<Sounds::Name>> kinds[] = {
      {NormalAttack, {Sounds::Hit}},
      {HeroMissing, {Sounds::Hit}},
      {SharedDamage, {Sounds::Hit}},
      {CriticalAttack, {Sounds::Hit, Sounds::Critical}},
      {ReflectedDamage, {Sounds::Hit, Sounds::Ward}},
      {Miss, {Sounds::Miss}},
      {Immune, {Sounds::Ward}}};
  for (const auto& [type, sounds] : kinds) {
    Audio.Take();
    Controller().VanticCommandsManager().PlayInternalCommand(
        Controller().GameConfig().CommandsGatherer().Create<Battle::CommandChangeHealth>(
            enemy, type, int64_t{-12}, int64_t{400}, Battle::Invoker()));
    std::vector<std::string> heard;
    for (const std::string& line : Audio.Take())
      if (line.starts_with("Play event:")) heard.push_back(line.substr(5));
    EXPECT_THAT(heard, testing::UnorderedElementsAreArray(sounds)) << Base::EnumName(type);
    Driver.Advance(0.3);  // until the next number is shown at once
  }
}

// There are sixteen types, shown on eight fighters at a time.
TEST_F(FightersTest, EachTypeOfHealthChangeShowsANumber) {
  Fight(1, 3);
  Driver.Advance(2);
  std::vector<Battle::IBattleHero*> fighters;
  for (auto* const enemy : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
    fighters.push_back(enemy);
  for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
    fighters.push_back(hero);
  auto& gatherer = Controller().GameConfig().CommandsGatherer();
  for (size_t i = 0; i < EnumNames(Battle::ChangeHealthType()).size(); ++i) {
    const auto type = static_cast<Battle::ChangeHealthType>(i);
    const int64_t change =
        type == Battle::ChangeHealthType::Heal ? 120 : -87 * (1 + int64_t(i) % 4);
    Controller().VanticCommandsManager().PlayInternalCommand(
        gatherer.Create<Battle::CommandChangeHealth>(fighters[i % fighters.size()], type, change,
                                                     int64_t{400}, Battle::Invoker()));
    if ((i + 1) % fighters.size() != 0) continue;
    Driver.Advance(0.25);
    Driver.Picture(Base::Format("numbers_{0}.png", i / fighters.size()));
    size_t labels = 0;
    const std::string seen = Driver.Dump();
    for (size_t at = 0; (at = seen.find("AttackNumbersVisualizer", at)) != seen.npos; ++at)
      ++labels;
    EXPECT_EQ(labels, fighters.size());
    Driver.Advance(2);
  }
}

TEST_F(FightersTest, GoalsCountDownWithTheMovesLeft) {
  Fight(1, 3, [](auto& setup) {
    setup.Params->GameController = 1;
    setup.Params->GoalMovesToLoose = 6;
    setup.Params->GoalEnemiesToKill = 3;
    setup.Params->GoalItemsIds = {1, 4};
    setup.Params->GoalItemsCount = {12, 2};
  });
  Driver.Advance(2);
  EXPECT_EQ(Driver.TextOf("Hud/Moves"), "Moves 6");
  const std::string before = Driver.TextOf("Hud/Goals");
  const auto dullness = [this] {
    return Controller().VanticGrid().CachedItems().front()->Picture().Grayscale();
  };
  int moves = 0;
  while (moves < 5 && Driver.TextOf("Hud/Goals") == before) {
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    const auto group = groups.begin() + moves++ % std::ssize(groups);
    Controller().OnGridSlotClick(group->front()->Position());
    EXPECT_TRUE(Driver.RunUntil([&] { return dullness() > 0; }, 5))
        << "the board is grey while no tap is possible";
    ASSERT_TRUE(Wait());
    Driver.Advance(0.2);
    EXPECT_EQ(dullness(), 0);
  }
  Driver.Picture("goals.png");
  EXPECT_EQ(Driver.TextOf("Hud/Moves"), Base::Format("Moves {0}", 6 - moves));
  EXPECT_NE(Driver.TextOf("Hud/Goals"), before);

  Controller().OnClickAutoBattle();
  ASSERT_TRUE(Driver.RunUntil([this] { return Rules().IsGameEnded(); }, 60));
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(Controller().IsAutoBattle());
  Controller().ReviveAll(50);
  EXPECT_TRUE(Controller().IsAutoBattle()) << "only the player switches auto battle off";
  Controller().OnClickAutoBattle();
  ASSERT_TRUE(Wait());
}

TEST_F(FightersTest, ManyGoalsDoNotCoverTheKeyCounter) {
  for (const size_t items : {5, 1, 5}) {
    Fight(1, 3, [&](auto& setup) {
      setup.Params->GameController = 1;
      setup.Params->GoalItemsIds.assign(items, 4);
      setup.Params->GoalItemsCount.assign(items, 20);
    });
    Show(Battles.GetBattleConfig(Tables::LevelType::Tower)->CreateBattleConfig(1, false, false),
         {});
    const auto& goals = *Driver.Find("Hud/Goals/Shown")->Transform().AsRectangle();
    const auto& keys = *Driver.Find("Hud/Collectable")->Transform().AsRectangle();
    EXPECT_GT(goals.WorldCorners()[0].X, keys.WorldCorners()[2].X);
  }
  EXPECT_EQ(Driver.Find("VanticGoal")->Transform().LocalScale().X, 1)
      << "reused goals look like new ones";
}

TEST_F(FightersTest, HoldingAFighterOpensATooltip) {
  Fight(10, 3);
  Driver.Advance(2);
  Controller().OnClickAutoBattle();
  Driver.Advance(12);
  Controller().OnClickAutoBattle();
  ASSERT_TRUE(Wait());
  for (const std::string fighter : {"VanticEnemyHero", "VanticBattlePlayerHero"}) {
    ASSERT_TRUE(Driver.Press(fighter + "/Touch"));
    Driver.Advance(0.6);
    Driver.Picture("tooltip_" + fighter + ".png");
    EXPECT_THAT(Driver.TextOf("Tooltip/Card"), testing::HasSubstr("FIGHTER"));
    EXPECT_GT(Driver.Find("Tooltip/Card/Skill")->Transform().AsRectangle()->Width(), 400);
    Driver.Release();
    Driver.Step(2);
    EXPECT_FALSE(Driver.IsSeen("Tooltip/Card"));
  }
}

TEST_F(FightersTest, ABossIsNotCutOffAtTheEdge) {
  const auto enemies = Sample<Tables::StaticEnemies>().Collection();
  const auto boss = std::ranges::find_if(enemies, [](const auto& row) { return row.IsBoss(); });
  ASSERT_NE(boss, enemies.end());
  for (const uint8_t column : {0, 6}) {
    Fight(10, 3, [&](auto& setup) {
      for (const auto& enemy : setup.Defenders) {
        enemy->EnemyId = (*boss).Id();
        enemy->PosX = column;
      }
    });
    Driver.Advance(1);
    auto& view = *Driver.Find("VanticEnemyHero");
    const auto& figure = *view.GetInChildren<Platform::SkeletonGraphic>();
    const auto& picture = *Panel->Transform().AsRectangle();
    const Platform::Rect bounds = figure.Data()->Bounds;
    const auto edge = [&](float x) {
      return picture.ToLocal(figure.Transform().ToWorld({x, 0})).X - picture.Rect().X;
    };
    EXPECT_GT(edge(bounds.X), 0);
    EXPECT_LT(edge(bounds.Right()), picture.Width());
    EXPECT_NEAR(view.Get<VanticEnemyHero>()->MiddlePointTransform().Position().X,
                figure.Transform().ToWorld(bounds.Center()).X, 1)
        << "projectiles hit the middle of the figure";
    const auto middleOf = [&](const std::string& part) {
      return Driver.Find("VanticEnemyHero/Stand/" + part)->Transform().Position().X;
    };
    EXPECT_NEAR(middleOf("Touch"), middleOf("Plate"), 0.01F)
        << "the touch area is centred on the enemy's plate";
  }
}

TEST_F(FightersTest, NoFigureReachesIntoTheLegendOfTheColours) {
  Fight(10, 3, [&](auto& setup) {  // the seven rows of level 10 leave the least room
    for (const auto& enemy : setup.Defenders)
      enemy->Width = static_cast<uint8_t>(8 - enemy->PosX);
  });
  Driver.Advance(1);
  const auto& picture = Panel->Transform();
  const Platform::Rect legend =
      Driver.Find("Legend/ElementsTooltip")->Transform().AsRectangle()->BoundsIn(picture);
  int below = 0;
  for (const auto& enemy : Controller().VanticEnemiesHeroes().VanticEnemies()) {
    const auto& figure = *enemy->Object().GetInChildren<Platform::SkeletonGraphic>();
    const Platform::Rect bounds = figure.Data()->Bounds;
    const auto corner = picture.ToLocal(figure.Transform().ToWorld({bounds.Right(), bounds.Top()}));
    if (corner.X < legend.X) continue;
    EXPECT_LT(corner.Y, legend.Y);
    ++below;
  }
  EXPECT_GT(below, 0);
}

TEST_F(FightersTest, ALongSkillDescriptionIsShownInFull) {
  Fight(1, 3);
  Driver.Advance(2);
  for (const std::string name : {"VanticEnemyHero", "VanticBattlePlayerHero"}) {
    auto& fighter = *Driver.Find(name)->Get<VanticBattleHero>();
    auto& text = Controller()
                     .VanticBattleGameConfig()
                     .BattleHeroesData.Get(&fighter.BattleHero())
                     .SkillDescription;
    text.clear();
    for (int line = 1; line <= 60; ++line) {
      text += "Deals 200% damage.\n";
      if (line % 10 != 0) continue;
      Controller().OnOpenBattleTooltip(fighter, name == "VanticBattlePlayerHero");
      Driver.Step(2);
      EXPECT_EQ(FindFlaws(), "") << line << " lines";
    }
  }
}

TEST_F(FightersTest, ASkillWithoutAnIconHasTheDefaultIcon) {
  Services.SetClientConfigs(Platform::ReadObject(R"(object "Configs" {
      Transform {} ClientConfigs { _defaultSkillIconAndSoundConfig: "./Skills" }
      object "Skills" { Transform {} DefaultSkillIconAndSoundConfig { _defaultSkillIcon: "skill_level" } } })",
                                                 "configs")
                                .Get<ClientConfigs>());
  Fight(1, 3);
  auto battle =
      Battles.GetBattleConfig(Tables::LevelType::Campaign)->CreateBattleConfig(1, false, false);
  for (auto& [hero, data] : battle->BattleHeroesData)
    data.SkillIconId = 0;
  Show(std::move(battle), {});
  for (const auto color : Battle::ElementColorExtensions::AllColors)
    Controller().ChangeHeroMana(100, color);
  ASSERT_TRUE(Wait());
  ASSERT_TRUE(Driver.Press("VanticBattlePlayerHero/Touch"));
  Driver.Advance(0.6);
  for (const char* const place : {"Card/Ready/Skill/Icon", "Tooltip/Card/Skill/Facts/Icon"})
    EXPECT_TRUE(Driver.Find(place)->Get<Platform::Image>()->Sprite()) << place;
}

TEST_F(FightersTest, OutcomesShowTheirRewards) {
  Fight(1, 3, [](auto& setup) {
    setup.Params->GameController = 1;
    setup.Params->GoalMovesToLoose = 9;
  });
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  config.RewardedItems = {{.HeroTemplateId = 103, .Amount = 1},
                          {.ItemTemplateId = 1, .Amount = 450},
                          {.ItemTemplateId = 2, .Amount = 120}};
  config.RewardItems = config.RewardedItems;
  config.ShowReviveButton = true;
  config.ReviveCost = 50;
  Open({PanelType::BattleDefeat, config});
  Driver.Advance(2);
  Driver.Picture("defeat.png");
  EXPECT_THAT(Driver.TextOf("Revival"),
              testing::HasSubstr("50% health for each hero and 20 moves"));
  EXPECT_THAT(Driver.TextOf("Revival"), testing::HasSubstr(Texts.Translate("T_BATTLE_FIGHT_ON")));
  EXPECT_THAT(Driver.TextOf("BattleDefeatPanel"), testing::HasSubstr("450"));
  Open({PanelType::BattleVictory, config});
  Driver.Advance(2);
  Driver.Picture("victory.png");
  config.RewardedItems.push_back({.ItemTemplateId = 1, .Amount = 50});
  for (const uint16_t item : {3, 4, 5})
    config.RewardedItems.push_back({.ItemTemplateId = item, .Amount = 2});
  Open({PanelType::BattleVictory, config});
  Driver.Advance(3);
  Driver.Picture("victory_full.png");
  EXPECT_THAT(Driver.TextOf("Rewards"), testing::HasSubstr("450 120 50"));
  EXPECT_TRUE(Driver.IsSeen("Rewards/RewardEntryGridCollectionSlot[5]"))
      << "the sixth reward is in a second row";
  for (const uint16_t item : {6, 9, 10, 11, 12, 15})
    config.RewardedItems.push_back({.ItemTemplateId = item, .Amount = 2});
  Open({PanelType::BattleVictory, config});
  Driver.Advance(1.5);
  EXPECT_FALSE(Driver.IsSeen("BattleVictoryPanel/HeroCard"))
      << "the hero card comes later, in the last row";
  Driver.Advance(2.5);
  Driver.Picture("victory_many.png");
  EXPECT_TRUE(Driver.IsSeen("BattleVictoryPanel/HeroCard"));
  auto& panel = *Driver.Find("BattleVictoryPanel");
  EXPECT_FALSE(panel.GetInChildren<RewardEntryAnimationController>()->IsPlaying())
      << "the player can leave once the animation has ended";
  Receive<Tables::BattleBestScoreDetails>("{Win: 1000, Time: 480, Moves: 350, Health: 870}");
  Open({PanelType::BestScoreEventVictory, config});
  Driver.Advance(2);
  Driver.Picture("victory_score.png");
  EXPECT_THAT(Driver.TextOf("Score"), testing::HasSubstr("2 700"));
  Open({PanelType::BattleVictory, config});
  Driver.Advance(1.5);
  ASSERT_TRUE(Driver.Tap("BattleVictoryPanel/Next"));
  Driver.Advance(0.5);
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattleVictory))
      << "the player can leave before all rewards are visible";
}

// The hero is also presented if the player skips the animations, or wins him among many other
// rewards.
TEST_F(FightersTest, ANewHeroIsPresentedAfterHisCardHasAppeared) {
  Fight(1, 3);
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  const auto isPresented = [&] { return Screens().IsVisible(PanelType::NewHeroRewardPopup); };
  uint16_t hero = 103;
  for (const auto& [others, patience] :
       {std::pair{2, 9.0}, {2, 0.0}, {2, 0.5}, {2, 0.9}, {13, 0.0}, {13, 4.3}, {13, 9.0}}) {
    SCOPED_TRACE(Base::Format("{0} others, {1} s", others, patience));
    Receive<Tables::PlayerHeroRef>(Base::Format("{{Id: {0}, HeroTpl: {0}, Stars: 3}}", hero));
    config.RewardedItems.assign(others, {.ItemTemplateId = 9, .Amount = 2});
    config.RewardedItems.push_back({.HeroTemplateId = hero++, .Amount = 1});
    Open({PanelType::BattleVictory, config});
    ASSERT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("BattleVictoryPanel/Next"); }, 3));
    const double end = Runtime.Time().Time + patience;
    const auto isHurried = [&] { return Runtime.Time().Time >= end; };
    ASSERT_TRUE(Driver.RunUntil(
        [&] {
          if (isHurried()) Driver.Tap("BattleVictoryPanel/Next");
          return isPresented();
        },
        9));
    const auto& card = Driver.Find("BattleVictoryPanel/HeroCard")->Parent()->Transform();
    EXPECT_TRUE(isHurried() || card.LocalScale().X == 1);
    EXPECT_TRUE(Driver.RunUntil(
        [&] {
          Driver.PressBack();
          return !Screens().IsVisible(PanelType::BattleVictory);
        },
        3));
    EXPECT_FALSE(isPresented());
  }
}

TEST_F(FightersTest, TheTitleOfAnOutcomeAppearsAfterTheFighters) {
  Fight(6, 3);
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  config.RewardedItems = {{.ItemTemplateId = 1, .Amount = 450}};
  config.ShowReviveButton = true;
  for (const auto& [type, panel, title, board] :
       {std::tuple{PanelType::BattleVictory, "BattleVictoryPanel", "Victory", "Rewards/Window"},
        std::tuple{PanelType::BattleDefeat, "BattleDefeatPanel", "Defeat", "Revival"}}) {
    Open({type, config});
    const auto& figures = *Driver.Find(panel)->GetInChildren<BattleFigures>();
    const auto alpha = [&](const char* part) {
      return Platform::CanvasGroup::On(*Driver.Find(std::string(panel) + "/" + part)).Alpha;
    };
    EXPECT_EQ(alpha(title), 0);
    ASSERT_TRUE(Driver.RunUntil([&] { return figures.AreThere(); }, 1));
    Driver.Step(2);
    EXPECT_EQ(alpha(title), 1);
    EXPECT_EQ(alpha(board), 0);
    Driver.Advance(2);
    EXPECT_EQ(alpha(board), 1);
  }
}

TEST_F(FightersTest, BackLeavesADefeatOnceARevivalIsOffered) {
  Fight(6, 3);
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  config.ShowReviveButton = true;
  Open({PanelType::BattleDefeat, config});
  Driver.PressBack();
  Driver.Advance(2);
  ASSERT_TRUE(Screens().IsVisible(PanelType::BattleDefeat));
  Driver.PressBack();
  Driver.Advance(0.5);
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattleDefeat));
}

TEST_F(FightersTest, ARevivalContinuesTheBattleEvenWithEmptySettings) {
  Fight(6, 3);
  const Platform::Handle battle(Panel);
  Receive<Tables::GameSettings>("{}");
  Setup::BattleOutcomePanelConfig config;
  config.BattlePanel = Controller().BattlePanel();
  config.ShowReviveButton = true;
  Open({PanelType::BattleDefeat, config});
  Driver.Advance(2);
  ASSERT_TRUE(Driver.Tap("BattleDefeatPanel/Revival/Shown/Revive"));
  Driver.Advance(1);
  EXPECT_FALSE(Screens().IsVisible(PanelType::BattleDefeat));
  EXPECT_TRUE(battle);
}

}  // namespace
}  // namespace Brannick::BattleScene
