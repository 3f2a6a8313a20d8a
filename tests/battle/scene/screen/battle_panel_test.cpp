// Plays battles on the real screen, and compares the screen with the rules engine after each
// action.
#include <gmock/gmock.h>

#include <cstdlib>

#include "app/contract/sounds.h"
#include "base/format.h"
#include "battle/combat/heroes/battle_player_heroes.h"
#include "battle/combat/heroes/hero.h"
#include "battle/combat/skills/grid_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/battle_moves.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/controllers/game_config.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/item_commands.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/items_generator.h"
#include "battle/engine/grid/slot.h"
#include "battle/scene/grid/vantic_grid.h"
#include "battle/scene/heroes/vantic_battle_hero.h"
#include "battle/scene/items/item_picture.h"
#include "battle/scene/items/vantic_item.h"
#include "battle/scene/screen/battle_replay.h"
#include "battle/scene/skills/vantic_skills_manager.h"
#include "battle/setup/records/battle_game_config.h"
#include "battle/setup/start/last_battle.h"
#include "data/tables/player/battle_setup_generated.h"
#include "data/tables/player/inventory.h"
#include "data/tables/static/game_settings.h"
#include "model/heroes/enemies_templates.h"
#include "platform/animation/animator.h"
#include "platform/device/host.h"
#include "platform/device/screen_sleep.h"
#include "tests/support/battle_scene/battle_screen.h"
#include "tests/support/framework/test_assets.h"
#include "tests/support/platform/look_check.h"
#include "ui/toolkit/configs/battle_configs.h"

namespace Brannick::BattleScene {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// Adds a player's actions to the battle screen. They call the controller directly, without a
// pointer on the screen, and all random choices come from one sequence. So an additional draw
// anywhere changes all later actions of the same test.
struct BattlePanelTest : BattleScreen {
  uint32_t Draw(uint32_t count) {
    // A linear congruential generator whose state wraps at 32 bits. Its low bits repeat after
    // short periods, so the lowest eight are dropped. From the state 1, the next state is
    // 1015568748, the shift gives 3967065, and Draw(12) returns 9. The count must not be zero,
    // since it is the divisor.
    _chance = _chance * 1664525 + 1013904223;
    return (_chance >> 8) % count;
  }
  void TapAnywhere() {
    const Battle::Point2Int size = Controller().VanticGrid().Grid().Size();
    // The braces fix the order of the two draws: X is drawn before Y. As arguments of an ordinary
    // call, their order would be up to the compiler, and the same seed could tap different slots.
    Controller().OnGridSlotClick({static_cast<int32_t>(Draw(static_cast<uint32_t>(size.X))),
                                  static_cast<int32_t>(Draw(static_cast<uint32_t>(size.Y)))});
  }
  // Chooses the first valid targets.
  Battle::SkillTargetsList ChooseTargets(Battle::BattleConsumableItem& item) {
    const Battle::IGameConfig& config = Controller().GameConfig();
    // The item offers candidates for each effect of each chain. The loops below cut them down in
    // place, so the result keeps the shape that the controller expects back.
    Battle::SkillTargetsList targets = item.GetTargets(config.BattlePlayerHeroes().Heroes(),
                                                       config.EnemiesWaves().CurrentWave().Heroes(),
                                                       Controller().VanticGrid().Grid());
    for (auto& chain : targets) {
      for (auto& effect : chain) {
        // Such effects keep all their candidates. Without this line, zero would remove every
        // target, and a negative number would turn into a huge size.
        if (effect.MaxTargets <= 0) continue;
        const auto most = static_cast<size_t>(effect.MaxTargets);
        // Only ever shortens the list, since a longer size would append empty targets. With
        // MaxTargets 2 and five candidates, the first two remain.
        if (effect.Targets.size() > most) effect.Targets.resize(most);
      }
    }
    return targets;
  }
  void UseAnItem() {
    const auto items = Controller().GameConfig().BattleConsumablesInfo().Items();
    // Draw divides by the number of items, so an empty list must not reach it.
    if (items.empty()) return;
    Battle::BattleConsumableItem& item = items[Draw(static_cast<uint32_t>(items.size()))]->Item();
    Controller().OnUseBattleConsumableItem(item, ChooseTargets(item));
  }
  void UseAllSkills() {
    // Asks the heroes in their order and does not check here whether a skill is ready. Each hero
    // must have a view, because the result of the lookup is dereferenced.
    for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
      Controller().OnUseSkill(*Controller().GetVanticBattleHero(hero));
  }
  // Gives the player as many of each item as he can take into a battle.
  void ReceiveBattleItems(std::initializer_list<uint64_t> ids) {
    Server.On("api/campaign/battleitemuse");
    Server.On("api/items/selectbattleset");
    // Doubled braces stand for single ones, and the one argument is used twice. So the id 41 gives
    // {Id: 41, ItemTpl: 41, Amount: 3}.
    for (const uint64_t id : ids)
      Store<Tables::PlayerItemRef>(Base::Format("{{Id: {0}, ItemTpl: {0}, Amount: 3}}", id));
    Notify();
  }
  // Plays random actions, also while the last move is still playing. Compares the screen with the
  // rules engine whenever all animations have ended.
  void PlayByChance(int actions) {
    // Stops at the first failure, because later actions would build on a battle that is already
    // wrong.
    for (int action = 0; action < actions && !HasFailure(); ++action) {
      SCOPED_TRACE(action);
      if (Rules().IsGameEnded()) {
        // If some hero is still alive, the battle was won and there is nothing left to play. After
        // a defeat, the heroes are revived and the same battle goes on, which also tests the
        // revival.
        if (!Controller().GameConfig().BattlePlayerHeroes().IsAllDied()) return;
        Controller().ReviveAll(50);
        ASSERT_TRUE(Wait());
        Compare();
      }
      // Of twelve equally likely results, one toggles auto battle, one toggles the automatic use
      // of skills, two use an item, two use all skills and the other six tap the board.
      switch (Draw(12)) {
        case 0:
          Controller().OnClickAutoBattle();
          Driver.Advance(1.5);
          // The button is a toggle. If auto battle has already ended by itself, another click
          // would start it again, so the state is checked first.
          if (Controller().IsAutoBattle()) Controller().OnClickAutoBattle();
          break;
        case 1:
          Controller().OnClickAutoUseSkills();
          break;
        case 2:
        case 3:
          UseAnItem();
          break;
        case 4:
        case 5:
          UseAllSkills();
          break;
        default:
          TapAnywhere();
      }
      if (Draw(3) == 0) {  // acts before the last move has been played
        Driver.Advance(0.15);
        TapAnywhere();
        UseAllSkills();
        // Lets a single frame pass, so that the next tap meets whatever the skills have just
        // started.
        Driver.Step(1);
        TapAnywhere();  // effects may still be flying
      }
      if (Draw(6) == 0) {  // another screen hides the battle, at any moment
        // Waits between 0 and 0.78 seconds, so the panel is hidden at different stages of a move.
        // Time goes on for 0.3 seconds while it is hidden.
        Driver.Advance(0.02 * Draw(40));
        Panel->Object().SetActive(false);
        Driver.Advance(0.3);
        Panel->Object().SetActive(true);
      }
      // The skills button can leave the battle in auto battle, and one more click may not be
      // enough to get out of it. So the check is made twice. Otherwise the battle would go on
      // making its own moves during the wait.
      if (Controller().IsAutoBattle()) Controller().OnClickAutoUseSkills();
      if (Controller().IsAutoBattle()) Controller().OnClickAutoUseSkills();
      // A failed assertion leaves only this function and not the test that called it. That is why
      // callers check HasFailure afterwards.
      ASSERT_TRUE(Wait());
      Compare();
    }
  }

  // The state of Draw. GoogleTest creates a new fixture for each test, so every test starts from
  // 1, whichever tests ran before it.
  uint32_t _chance = 1;
};

TEST_F(BattlePanelTest, TheScreenMatchesTheRulesAfterEveryMove) {
  uint64_t moves = 0;  // counts only valid moves
  for (uint32_t seed = 1; seed <= 30; ++seed) {
    SCOPED_TRACE(seed);
    // The level is seed % 30 + 1. Seed 1 plays level 2, seed 29 plays level 30 and seed 30 plays
    // level 1, so each of the thirty levels is played once.
    Fight(static_cast<uint16_t>(seed % 30 + 1), seed);
    if (seed < 4) Driver.Picture(Base::Format("battle_{0}.png", seed));
    Compare();
    const Battle::Point2Int size = Controller().VanticGrid().Grid().Size();
    for (int move = 0; move < 40 && !Rules().IsGameEnded() && !HasFailure(); ++move) {
      SCOPED_TRACE(move);
      // Heroes use their skills as soon as they can. Everything else is random.
      for (auto* const hero : Controller().GameConfig().BattlePlayerHeroes().Heroes())
        Controller().OnUseSkill(*Controller().GetVanticBattleHero(hero));
      ASSERT_TRUE(Wait());
      // Derives the tap from the seed and the move alone, so that a failing pair can be repeated.
      // The remainder gives the column and the quotient the row. For seed 1 and move 0 the draw is
      // 7919, which on a board of 7 by 8 slots gives column 7919 % 7 = 2 and row 1131 % 8 = 3.
      const auto draw = static_cast<int32_t>((seed * 7919 + move * 104729U) % 10007);
      Controller().OnGridSlotClick({draw % size.X, draw / size.X % size.Y});
      // Takes a picture in the middle of the fourth move, 0.25 seconds after the tap. The wait
      // below then finishes the move.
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
  // Guards against a test that compares boards on which nothing happens. There are at most 30 * 40
  // = 1200 taps, and more than 300 of them must have been valid moves.
  EXPECT_GT(moves, 300U);
  RecordProperty("moves", std::to_string(moves));
}

TEST_F(BattlePanelTest, EveryBombGoesOff) {
  using namespace Core::Battle;
  const std::vector<std::pair<std::string, Ref<ItemBase>>> bombs{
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
    // Each bomb gets a battle of its own at the same slot, so one blast cannot influence the next.
    // The comparison before the tap makes sure that the bomb was already shown correctly.
    FightWith({{{3, 3}, bomb}});
    Compare();
    Controller().OnGridSlotClick({3, 3});
    // Picks the moment at which the picture shows the effect. The names color, color_cross and
    // color_round get 0.6 seconds. The name giant_color does not start with "color", so it gets
    // 0.22.
    Driver.Advance(name.starts_with("color") ? 0.6 : 0.22);
    Driver.Picture("bomb_" + name + ".png");
    EXPECT_TRUE(Wait());
    Compare();
    if (HasFailure()) return;
  }
}

TEST_F(BattlePanelTest, TheBoltOfASmallCrossBombBurstsItsTile) {
  using namespace Core::Battle;
  Fight(1, 3, {}, {{{3, 3}, New<SmallCrossBomb>(true)}});
  // Holds references to the tiles, so that their addresses can still be looked up after the blast
  // has removed them from the board.
  std::vector<Ref<ItemBase>> far;
  for (const auto* const view : Controller().VanticGrid().CachedItems()) {
    const Point2Int way = {view->Position().X - 3, view->Position().Y - 3};
    // Keeps the tiles outside the small cross, by their squared distance from the bomb. The slot
    // (4, 3) gives 1 and belongs to the cross, while (4, 4) gives 2 and is far. Only the bolt
    // should reach a far tile.
    if (way.X * way.X + way.Y * way.Y > 1) far.emplace_back(view->Item());
  }
  Controller().OnGridSlotClick({3, 3});
  const double begin = Runtime.Time().Time;
  // Ends as soon as the first far tile has lost its view, which is the moment when the bolt bursts
  // it on the screen.
  ASSERT_TRUE(Driver.RunUntil([&] {
    return std::ranges::any_of(far, [&](const auto& item) {
      return !Controller().VanticGrid().GetVanticItem(item.get());
    });
  }));
  // This is the time of the runtime, which the driver advances, so the speed of the machine does
  // not matter. The tile must burst between 0.2 and 0.3 seconds after the tap.
  EXPECT_NEAR(Runtime.Time().Time - begin, 0.25, 0.05);
  EXPECT_TRUE(Driver.IsSeen("Effects/Lightning"));
}

TEST_F(BattlePanelTest, AColorBombTakesLittleTime) {
  using namespace Core::Battle;
  // The reference is kept because the lookup below needs the bomb's address even after the bomb
  // has gone off.
  const auto bomb = New<ColorBomb>(ElementColor::Purple);
  Fight(1, 3, {}, {{{3, 3}, bomb}});
  Controller().OnGridSlotClick({3, 3});
  const double begin = Runtime.Time().Time;
  ASSERT_TRUE(
      Driver.RunUntil([&] { return !Controller().VanticGrid().GetVanticItem(bomb.get()); }, 9));
  // The wait above allows 9 seconds, much more than this. So a bomb that is merely slow fails
  // here, with its real duration in the message.
  EXPECT_LT(Runtime.Time().Time - begin, 1.5);
  // The sound of charging must be stopped explicitly, or it could outlast the bomb.
  EXPECT_THAT(Audio.Take(), Contains("Stop " + std::string(Sounds::BombCharge)));
}

// In the rules engine, a skill has already created the bomb. The player taps the board before the
// bomb appears on the screen.
TEST_F(BattlePanelTest, ABombThatChangesBeforeItIsVisibleMatchesTheRules) {
  ReceiveBattleItems({44});
  // In the first case the player taps the slot of the new bomb itself. In the second he taps a
  // group further down in the same column, so that the bomb falls before the screen has shown it.
  for (const bool falls : {false, true}) {
    SCOPED_TRACE(falls);
    Fight(1, 3, [](auto& setup) { setup.AttackersItems = {44}; });
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    const Battle::Point2Int below = groups.back().front()->Position();
    auto& item = Controller().GameConfig().BattleConsumablesInfo().Items().front()->Item();
    auto targets = ChooseTargets(item);
    auto& target = targets[0][0].Targets[0];
    // Replaces the target that ChooseTargets picked by the top slot of the group's column. The
    // second case depends on the two slots sharing a column.
    target = Controller().VanticGrid().Grid().GetSlot({below.X, 0});
    const auto* const place = target->AsSlot();
    Controller().OnUseBattleConsumableItem(item, targets);
    Driver.Advance(0.1);
    UseAllSkills();
    Driver.Step(1);
    Controller().OnGridSlotClick(falls ? below : place->Position());
    // The rules engine has already moved or used up the bomb, although the screen has yet to play
    // the item's effects. Only this makes the two differ for a while.
    EXPECT_FALSE(place->Has<Battle::RadialBomb>());
    ASSERT_TRUE(Wait());
    Compare();
  }
}

TEST_F(BattlePanelTest, IceThatRemainsAfterAHitIsShownWhereItHasFallen) {
  const auto ice = Battle::New<Battle::Ice>(2);
  FightWith({{{2, 3}, ice}});
  // The record goes to the screen alone, so the rules engine still has the ice at (2, 3). The
  // record names (2, 1), as if the ice had been hit there and had fallen two rows since. The
  // screen must end up with the position of the rules.
  Controller().VanticCommandsManager().PlayInternalCommand(
      Controller().GameConfig().CommandsGatherer().Create<Battle::CommandDestroyItem>(
          ice, Battle::Point2Int{2, 1}));
  ASSERT_TRUE(Wait());
  Compare();
}

TEST_F(BattlePanelTest, TheBattleGoesOnWhenASkillHasHitAllItsTargets) {
  ReceiveBattleItems({41});  // item 41 is a barrel, which rolls along a row
  Fight(1, 3, [](auto& setup) { setup.AttackersItems = {41}; });
  UseAnItem();
  // Shows that the item has really started something. Otherwise the wait below would succeed at
  // once and prove nothing.
  EXPECT_TRUE(Controller().VanticCommandsManager().IsPlayingCommands());
  ASSERT_TRUE(Driver.RunUntil([&] {
    return !Controller().VanticCommandsManager().ContainsCommand<Battle::CommandUseSkill>();
  }));
  // When the record of the skill has left the queue, the skills manager must have ended the skill
  // too.
  EXPECT_FALSE(Controller().SkillsManager().IsPlayingSkills());
}

// The clip in an effect's file may lack the event at its end.
TEST_F(BattlePanelTest, AnEffectWithoutAnEndDoesNotBlockTheBattle) {
  Fight(1, 3);
  for (const auto* const effect : Panel->Object().GetAllInChildren<SkillEffect>(true)) {
    auto& animator = *effect->Object().Get<Platform::Animator>();
    // This is a copy, so the clips change only when the table is set again below. The event is
    // removed from all clips, which leaves the effects without a signal that they have ended.
    Platform::AnimatorTable table = animator.Table();
    for (Platform::AnimationClip& clip : table.Clips)
      std::erase_if(clip.Events,
                    [](const auto& each) { return each.Operation == "OnAnimationEnd"; });
    animator.SetTable(std::move(table));
  }
  // Fills the mana of all colours, so that the heroes can use their skills right away.
  for (const auto color : Battle::ElementColorExtensions::AllColors)
    Controller().ChangeHeroMana(100, color);
  ASSERT_TRUE(Wait());
  UseAllSkills();
  // Makes sure that a skill is really playing. Without this check, the test would also pass if no
  // skill had started.
  ASSERT_TRUE(Driver.RunUntil([this] { return Controller().SkillsManager().IsPlayingSkills(); }));
  EXPECT_TRUE(Wait());
  // Something is still in the container after the wait. So the battle has gone on although these
  // effects were never cleared away.
  EXPECT_GT(Controller().AnimationsContainer().ChildCount(), 0U);
}

TEST_F(BattlePanelTest, ABombTurnedByABarrelExplodesBeforeTheBoardFalls) {
  ReceiveBattleItems({41});
  for (const uint32_t behaviour : {0, 1}) {
    SCOPED_TRACE(behaviour);
    // Takes a copy of the behaviour, and runs on the setup before the battle is created from it.
    // Later changes to the setup would not be part of the test.
    const auto change = [behaviour](auto& setup) {
      setup.AttackersItems = {41};
      setup.Params->BombsDestroyBehaviour = behaviour;
      for (auto& hero : setup.Attackers)
        hero->PassiveSkillId = 322;  // this skill takes effect before the bomb explodes
    };
    Fight(1, 3, change, {{{6, 3}, Items.GetInstance("HB")}});
    const VanticGrid& board = Controller().VanticGrid();
    // Notes the tiles of column 6 before the barrel rolls. Every slot of the column must hold an
    // item with a view, because the result is dereferenced.
    std::vector<Battle::Ref<Battle::ItemBase>> column;
    for (int32_t y = 0; y < board.Grid().Size().Y; ++y)
      column.emplace_back(board.GetTopItem({6, y})->Item());
    auto& item = Controller().GameConfig().BattleConsumablesInfo().Items().front()->Item();
    auto targets = ChooseTargets(item);
    // Starts the barrel at the left end of row 3, the row in which the bomb lies.
    targets[0][0].Targets[0] = board.Grid().GetSlot({0, 3});
    Controller().OnUseBattleConsumableItem(item, targets);
    // The first moving item marks the beginning of the fall. At that moment, no tile of the column
    // may have a view any more, or the board would have fallen before the bomb exploded.
    ASSERT_TRUE(Driver.RunUntil(
        [&] { return std::ranges::any_of(board.CachedItems(), &VanticItemBase::IsMoving); }));
    EXPECT_TRUE(std::ranges::none_of(
        column, [&](const auto& hit) { return board.GetVanticItem(hit.get()); }));
    ASSERT_TRUE(Wait());
    Compare();
  }
}

TEST_F(BattlePanelTest, ABarrelRollsAlongTheTappedRowOfALargeItem) {
  ReceiveBattleItems({41});
  // The large item placed at (2, 2) covers both rows. Tapping it in row 3 must choose row 3, and
  // not the row in which the item begins.
  for (const int32_t row : {2, 3}) {
    SCOPED_TRACE(row);
    Fight(1, 3, [](auto& setup) { setup.AttackersItems = {41}; },
          {{{2, 2}, Items.GetInstance("CA2")}});
    const VanticGrid& board = Controller().VanticGrid();
    // A tile at the left edge, away from the large item. It is destroyed only if the barrel takes
    // the row that was tapped.
    const Battle::Ref<Battle::ItemBase> first(board.GetTopItem({0, row})->Item());
    Driver.Advance(0.6);  // until the battle accepts taps
    ASSERT_TRUE(Driver.Tap("Bar/Item 1"));
    // Markers are numbered row by row. On a board with seven columns, the marker for row 3 and
    // column 2 is 3 * 7 + 2 = 23.
    const int32_t marker = row * board.Grid().Size().X + 2;
    ASSERT_TRUE(Driver.Tap(Base::Format("VanticBattleConsumableMarker[{0}]", marker)));
    // The rules engine resolves the item at once, so this needs no wait for the animation.
    EXPECT_TRUE(first->IsDestroyed());
  }
}

TEST_F(BattlePanelTest, TheTooltipOfAnItemDoesNotCoverEnemiesToChooseFrom) {
  ReceiveBattleItems({48});
  for (const int height : {960, 1240}) {
    SCOPED_TRACE(height);
    // The window gets its size before the battle is shown, so the layout is made for this height
    // from the start.
    Platform::Host::Current().Device().Screen.Resize(540, height);
    Fight(1, 3, [](auto& setup) { setup.AttackersItems = {48}; });  // level 1 has a low board
    Driver.Advance(0.6);                                            // until the battle accepts taps
    ASSERT_TRUE(Driver.Tap("Bar/Item 1"));
    Driver.Step(2);
    // Card and marker have different parents. Their bounds can be compared only in one common
    // space, that of the panel.
    const auto bounds = [this](std::string_view name) {
      return Driver.Find(name)->Transform().AsRectangle()->BoundsIn(Panel->Transform());
    };
    // The upper edge of the card must stay below the lower edge of the first enemy's marker.
    EXPECT_LT(bounds("BattleConsumableTooltip/Root/Place/Card").Top(),
              bounds("VanticBattleConsumableMarker[0]").Y);
  }
}

// The effects of a skill may be shown after those of the next move. So the screen may receive an
// older movement of a tile after a newer one.
TEST_F(BattlePanelTest, ATileFollowsTheNewestOfItsMoves) {
  Fight(1, 3);
  const VanticGrid& board = Controller().VanticGrid();
  auto& commands = Controller().VanticCommandsManager();
  auto& gatherer = board.Grid().CommandsGatherer();
  const Battle::Ref<Battle::ItemBase> tile(board.GetTopItem({2, 2})->Item());
  // The order of creation decides which record is newer, not the order in which they are played.
  // So this one must be created before the other and played after it. If the screen followed it,
  // the tile would end at (0, 0), while the rules engine has it at (2, 2).
  const auto older = gatherer.Create<Battle::CommandMoveItem>(tile, Battle::Point2Int{0, 0});
  commands.PlayInternalCommand(
      gatherer.Create<Battle::CommandReshuffleItem>(tile, Battle::Point2Int{2, 2}));
  commands.PlayInternalCommand(older);
  ASSERT_TRUE(Wait());
  Compare();
}

TEST_F(BattlePanelTest, AReplacedObstacleDoesNotComeBack) {
  const auto obstacle = Items.GetInstance("CA1");
  Fight(1, 3, {}, {{{2, 2}, obstacle}});
  const VanticGrid& board = Controller().VanticGrid();
  // The screen receives the destruction while the rules engine still has the obstacle, which it
  // loses only in the next statement. After the wait, no view may have been made for it again.
  Controller().VanticCommandsManager().PlayInternalCommand(
      board.Grid().CommandsGatherer().Create<Battle::CommandDestroyItem>(obstacle,
                                                                         Battle::Point2Int{2, 2}));
  board.Grid().RemoveItem({2, 2}, *obstacle);
  ASSERT_TRUE(Wait());
  EXPECT_FALSE(board.GetVanticItem(obstacle.get()));
}

// Walls shorten the anvil's column. In the second case, another screen also hides the battle.
TEST_F(BattlePanelTest, BombsHitByAnAnvilExplodeOneAfterAnother) {
  ReceiveBattleItems({42});
  // The two cases also differ in how bombs are destroyed: the visible battle uses behaviour 1 and
  // the hidden one behaviour 0.
  for (const bool isHidden : {false, true}) {
    SCOPED_TRACE(isHidden);
    const auto change = [isHidden](auto& setup) {
      setup.AttackersItems = {42};
      setup.Params->BombsDestroyBehaviour = isHidden ? 0 : 1;
    };
    // Two bombs lie in column 3, above the walls, where the anvil comes down. The other two lie in
    // column 5, outside its path.
    Fight(1, 3, change,
          {{{3, 1}, Items.GetInstance("HB")},
           {{3, 3}, Items.GetInstance("VB")},
           {{3, 4}, Items.GetInstance("NW")},
           {{3, 5}, Items.GetInstance("NW")},
           {{5, 3}, Items.GetInstance("HB")},
           {{5, 5}, Items.GetInstance("VB")}});
    auto& item = Controller().GameConfig().BattleConsumablesInfo().Items().front()->Item();
    auto targets = ChooseTargets(item);
    targets[0][0].Targets[0] = Controller().VanticGrid().Grid().GetSlot({3, 0});
    Controller().OnUseBattleConsumableItem(item, targets);
    const auto& commands = Controller().VanticCommandsManager();
    // Waits until the screen is busy with the fall of the board, and only then hides the panel. An
    // interrupted fall must still be confirmed, or the queue would stay blocked.
    ASSERT_TRUE(Driver.RunUntil(
        [&] { return commands.IsWaitingForConfirmation<Battle::CommandGridGravity>(); }));
    // If the battle is not hidden, both calls leave the panel active. So the two cases take the
    // same steps and the same time.
    Panel->Object().SetActive(!isHidden);
    Driver.Advance(0.1);
    Panel->Object().SetActive(true);
    ASSERT_TRUE(Wait());
    Compare();
  }
}

// A skill's animation may create tiles late, after the scene has already been told their icons.
TEST_F(BattlePanelTest, TilesThatAppearLateShowTheirBombIcon) {
  using namespace Core::Battle;
  Fight(1, 1);
  const IGameConfig& config = Controller().GameConfig();
  // Builds a consumable by hand, with one chain that has no conditions and a single effect. The
  // effect lets the player pick one slot and spreads a colour from there.
  const auto paint =
      New<Battle::SkillEffect>(New<ConsumablePickOneGridSlot>(), New<ColorSpread>(20), false);
  BattleConsumableItem pot(New<Skill>(
      config.GridController(), List<Ref<EffectsChain>>{New<EffectsChain>(
                                   New<Conditions>(), List<Ref<Battle::SkillEffect>>{paint})}));
  SkillTargetsList targets = ChooseTargets(pot);
  CommandsGatherer& gatherer = config.CommandsGatherer();
  // Drops records from the start of the battle, so that the list played below contains only what
  // the pot has caused.
  gatherer.Clear();
  // Changes the rules engine directly and not through the controller, so the screen learns of it
  // only when the gathered records are played.
  ASSERT_TRUE(pot.UseConsumable(targets, config.BattlePlayerHeroes().Heroes(),
                                config.EnemiesWaves().CurrentWave().Heroes(),
                                config.GridController().Grid()));
  Controller().VanticCommandsManager().PlayExternalCommands(*gatherer.GetCommands());
  ASSERT_TRUE(Wait());
  Compare();

  // Removes and creates every tile that shows a bomb icon, with the same item at the same place.
  // The records are collected first and played after the loop, so the views do not change while
  // they are being visited.
  const auto late = CommandList::New();
  for (const auto* const view : Controller().VanticGrid().CachedItems()) {
    if (view->Picture().Icon() == BombIconType::NoBomb) continue;
    const Ref<ItemBase> tile(view->Item());
    late->Add(gatherer.Create<CommandRemoveItem>(tile, view->Position()));
    late->Add(gatherer.Create<CommandCreateItem>(tile, view->Position(), false, true));
  }
  // If no tile had an icon, the second half of the test would compare nothing of interest.
  ASSERT_FALSE(late->IsEmpty());
  Controller().VanticCommandsManager().PlayExternalCommands(*late);
  ASSERT_TRUE(Wait());
  // The new views were created after the icons had been announced, and must show them all the
  // same.
  Compare();
}

TEST_F(BattlePanelTest, EveryItemIsDrawn) {
  using namespace Core::Battle;
  const std::vector<Ref<ItemBase>> items{New<Ice>(1),
                                         New<Ice>(2),
                                         New<Ice>(3),
                                         New<Shield>(1),
                                         New<Shield>(2),
                                         New<Shield>(3),
                                         New<Wall>(1),
                                         New<IronShield>(),
                                         New<IronShield>(ElementColor::Red),
                                         New<IronShield>(ElementColor::Blue),
                                         New<Poison>(),
                                         New<Garbage>(),
                                         New<Key>(),
                                         New<EventKey>(),
                                         New<MovableMob1X1>(),
                                         New<NonDestroyableWall>(),
                                         New<HorizontalBomb>(ElementColor::Green),
                                         New<VerticalBomb>(ElementColor::Purple),
                                         New<CrossBomb>(ElementColor::Blue),
                                         New<BigCrossBomb>(ElementColor::Red),
                                         New<RadialBomb>(),
                                         New<GiantBomb>(),
                                         New<SmallCrossBomb>(true),
                                         New<ColorBomb>(ElementColor::Yellow),
                                         New<ColorCrossBomb>(ElementColor::Green),
                                         New<ColorRadialBomb>(ElementColor::Red),
                                         New<GiantColorBomb>()};
  ItemsAt places;
  // Fills the board row by row with eight items each. The 27 items take the rows 0 to 3, and the
  // last one, with index 26, lies at (2, 3).
  for (size_t i = 0; i < items.size(); ++i) {
    places.push_back({{static_cast<int32_t>(i % 8), static_cast<int32_t>(i / 8)}, items[i]});
  }
  int32_t column = 0;  // covers must lie on tiles, such as those in row 5
  // The loop above leaves row 5 free, so the covers lie there on ordinary tiles, in the columns 0
  // to 3.
  for (const Ref<ItemBase>& cover : {Ref<ItemBase>(New<Chains>(1)), Ref<ItemBase>(New<Chains>(2)),
                                     Ref<ItemBase>(New<Cloud>(1)), Ref<ItemBase>(New<Cloud>(2))})
    places.push_back({{column++, 5}, cover});
  FightWith(places);
  Compare();
  Driver.Picture("battle_items.png");
}

TEST_F(BattlePanelTest, EachBlockerBreaksWithItsOwnSound) {
  using namespace Core::Battle;
  const std::vector<std::pair<Ref<ItemBase>, Sounds::Name>> blockers{
      {New<Ice>(1), Sounds::Ice},       {New<Shield>(1), Sounds::Shield},
      {New<Wall>(1), Sounds::Wall},     {New<IronShield>(), Sounds::IronShield},
      {New<Garbage>(), Sounds::Rubble}, {New<Poison>(), Sounds::PoisonPool},
      {New<Chains>(1), Sounds::Chains}, {New<Cloud>(1), Sounds::Cloud}};
  ItemsAt places;
  // Puts each blocker into its own column of row 3. The index is also used below to find it again.
  for (size_t i = 0; i < blockers.size(); ++i)
    places.push_back({{static_cast<int32_t>(i), 3}, blockers[i].first});
  FightWith(places);
  for (size_t i = 0; i < blockers.size(); ++i) {
    // Empties the list of sounds, so that the sound of an earlier blocker cannot satisfy the check
    // for this one.
    Audio.Take();
    Controller().VanticCommandsManager().PlayInternalCommand(
        Controller().GameConfig().CommandsGatherer().Create<CommandDestroyItem>(
            blockers[i].first, Point2Int{static_cast<int32_t>(i), 3}));
    // No frame passes between the record and this check, so the sound must begin as soon as the
    // record is played.
    EXPECT_THAT(Audio.Take(), Contains("Play " + std::string(blockers[i].second)));
  }
}

// Plays battles under all variants of the rules that a server can choose. BATTLES=1000 plays more
// of them.
TEST_F(BattlePanelTest, PlaysByChanceUnderAllRules) {
  uint64_t moves = 0;
  ReceiveBattleItems({40, 41, 42, 43, 44, 45, 46, 47, 48});
  const char* const wanted = std::getenv("BATTLES");
  // Text that is not a number counts as 0. Then no battle is played and the final check fails,
  // because 0 is not greater than 0.
  const uint32_t battles = wanted ? static_cast<uint32_t>(std::atoi(wanted)) : 16;
  for (uint32_t seed = 0; seed < battles; ++seed) {
    SCOPED_TRACE(seed);
    Fight(static_cast<uint16_t>(seed % 30 + 1), seed, [&](Tables::Schema::BattleSetupT& setup) {
      setup.AttackersItems = {40, 41, 42, 43, 44, 45, 46, 47, 48};
      // The ids run from 301 to 329. Hero 2 in battle 1 gets 301 + (5 + 2) % 29 = 308. With five
      // heroes, each battle continues where the last one stopped, so six battles are enough for
      // all 29 skills.
      for (uint16_t hero = 0; hero < setup.Attackers.size(); ++hero)
        // The battles use all skills that heroes can have.
        setup.Attackers[hero]->SkillId = 301 + (seed * 5 + hero) % 29;
      // Each of the three lowest bits of the seed sets one rule, so eight battles in a row cover
      // all their combinations. Seed 5 is 101 in binary: it sets the first and the third rule to 1
      // and the second to 0.
      setup.Params->Gravity = seed & 1;
      setup.Params->BombsDestroyBehaviour = seed >> 1 & 1;
      setup.Params->ProjectilesController = seed >> 2 & 1;
      for (const auto& hero : setup.Attackers)
        if (seed % 3 == 0) hero->Hp = 60;  // so that heroes die and are revived
      // The fourth bit decides about the rules for bombs. The seeds 0 to 7 keep the defaults and
      // the seeds 8 to 15 use the values below, so the usual 16 battles cover every combination of
      // the four bits.
      if ((seed & 8) == 0) return;
      setup.Params->BombsController = 1;
      // The ranges follow each other without a gap or an overlap: 3, 4, 5, 6, and finally 7 to
      // 1000. So every number from 3 to 1000 belongs to exactly one kind of bomb.
      setup.Params->BombsController1SmallCrossMin = setup.Params->BombsController1SmallCrossMax = 3;
      setup.Params->BombsController1DiodeMin = setup.Params->BombsController1DiodeMax = 4;
      setup.Params->BombsController1RadialMin = setup.Params->BombsController1RadialMax = 5;
      setup.Params->BombsController1CrossMin = setup.Params->BombsController1CrossMax = 6;
      setup.Params->BombsController1ColorMin = 7;
      setup.Params->BombsController1ColorMax = 1000;
    });
    PlayByChance(25);
    if (HasFailure()) return;
    // Must be read before the next battle is started, which has a count of its own.
    moves += Controller().GameConfig().GridController().MovesCount();
    // Also plays the battle for developers, which has other consumables. Its board gets items that
    // no level has.
    FightWith({{{1, 1}, Items.GetInstance("CA2")},
               {{5, 4}, Items.GetInstance("MM2")},
               {{0, 4}, Items.GetInstance("CA1")}});
    PlayByChance(10);
    if (HasFailure()) return;
    moves += Controller().GameConfig().GridController().MovesCount();
  }
  // On average, each seed must bring more than eight valid moves in its two battles together.
  // Otherwise the random actions would hardly test anything.
  EXPECT_GT(moves, battles * 8);
}

// If objects are still in use when the player leaves, the log says so. He may leave at any moment.
TEST_F(BattlePanelTest, LeavingABattleReleasesEverything) {
  for (int battle = 0; battle < 12 && !HasFailure(); ++battle) {
    SCOPED_TRACE(battle);
    // The last round closed its panel, so the fixture must forget it before the next battle is
    // shown.
    Panel = nullptr;
    Fight(static_cast<uint16_t>(6 + battle), 3);
    PlayByChance(4);
    for (const auto color : Battle::ElementColorExtensions::AllColors)
      Controller().ChangeHeroMana(100, color);
    ASSERT_TRUE(Wait());
    UseAllSkills();
    // Leaves between 0 and 1.1 seconds after the skills were used, a tenth of a second later in
    // each round.
    Driver.Advance(0.1 * battle);
    // Throws away earlier lines, so that the check below sees only what is logged while the battle
    // closes.
    Logger->TakeLines();
    Panel->Close();
    Driver.Advance(1);
    EXPECT_FALSE(Screens().IsVisible(PanelType::Battle));
    // The battle must give back its hold on the screen when it ends, or the device would stay
    // awake on other screens.
    EXPECT_TRUE(Platform::ScreenSleep::Current().IsAllowed());
    EXPECT_THAT(Logger->TakeLines(), Not(Contains(HasSubstr("still in use"))));
  }
}

// Several shots fly at once, and the rules engine is already in the next wave before they land.
TEST_F(BattlePanelTest, TheNextWaveIsAnnouncedAfterAllEnemiesHaveDied) {
  int announced = 0;
  for (const uint32_t seed : {4, 5, 9}) {
    SCOPED_TRACE(seed);
    Fight(static_cast<uint16_t>(seed + 1), seed, [&](Tables::Schema::BattleSetupT& setup) {
      // Multiplication comes first, so this is 1 + (seed % 4) * 100. Seed 4 gives 1 health point,
      // while the seeds 5 and 9 give 101.
      for (const auto& enemy : setup.Defenders)
        enemy->Hp = 1 + seed % 4 * 100;
    });
    ASSERT_TRUE(Driver.RunUntil([&] { return Controller().BattleLoaded(); }));
    Driver.Advance(2);
    const auto& waves = Controller().GameConfig().EnemiesWaves();
    // Performs one action and checks the screen if that action has brought the next wave. The
    // action has to run inside, because the wave and its enemies must be noted before it.
    const auto check = [&](const std::function<void()>& act) {
      const int64_t wave = waves.CurrentWaveNumber();
      const auto& heroes = waves.CurrentWave().Heroes();
      // Copies the pointers, because after the action the current wave is already the next one and
      // the old enemies could not be listed any more.
      const std::vector<Battle::IBattleEnemyHero*> enemies(heroes.begin(), heroes.end());
      act();
      // There is nothing to check if the wave is the same, or if the battle has ended and no wave
      // follows.
      if (waves.CurrentWaveNumber() == wave || Rules().IsGameEnded()) return;
      EXPECT_TRUE(Driver.RunUntil([&] {
        return Driver.IsSeen("Announcement/Ordinary/Text") || Driver.IsSeen("Announcement/Last") ||
               Driver.IsSeen("Announcement/Boss");
      }));
      ++announced;
      // At the moment when the announcement appears, each enemy of the old wave must have no view,
      // or be dead with its death animation finished.
      for (auto* const enemy : enemies) {
        const auto* const view = Controller().GetVanticBattleHero(enemy);
        EXPECT_TRUE(!view || (view->IsDead() && !view->IsPlayingDeathAnimation()));
      }
    };
    for (int turn = 0; turn < 30 && !Rules().IsGameEnded(); ++turn) {
      check([&] { UseAllSkills(); });
      ASSERT_TRUE(Wait());
      if (Rules().IsGameEnded()) break;
      const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
      const auto largest = std::ranges::max_element(groups, {}, &Battle::SlotsList::size);
      check([&] { Controller().OnGridSlotClick(largest->front()->Position()); });
      ASSERT_TRUE(Wait());
    }
  }
  // The checks above run only when a wave changes, so at least one change must have happened.
  EXPECT_GT(announced, 0);
}

// Each turn taps all heroes, and then the largest group of tiles.
TEST_F(BattlePanelTest, WholeLevelsArePlayedByTaps) {
  for (const uint16_t level : {1, 7, 10}) {  // boards with seven and eight columns, and a boss
    SCOPED_TRACE(level);
    Fight(level, level, [](Tables::Schema::BattleSetupT& setup) {
      for (const auto& enemy : setup.Defenders)
        enemy->Hp = 400;
    });
    ASSERT_TRUE(Driver.RunUntil([&] { return Controller().BattleLoaded(); }));
    for (int turn = 0; turn < 200 && !Rules().IsGameEnded(); ++turn) {
      // A tap on a hero may fail without failing the test, so its result is read but not asserted.
      for (int hero = 1; hero <= 5; ++hero)
        Driver.Tap(Base::Format("Hero {0}", hero)).message();
      ASSERT_TRUE(Wait());
      if (Rules().IsGameEnded()) break;
      const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
      const auto largest = std::ranges::max_element(groups, {}, &Battle::SlotsList::size);
      // With an empty list, max_element returns the end, which must not be dereferenced below.
      ASSERT_NE(largest, groups.end());
      const Battle::Point2Int at = largest->front()->Position();
      ASSERT_TRUE(Driver.Tap(Base::Format("Slot ({0};{1})", at.X, at.Y)));
      // The rules engine ends the battle with the tap itself, while the screen still has to play
      // the last move. In this time the button must react as usual.
      if (Rules().IsGameEnded()) {
        EXPECT_TRUE(Driver.Tap("BattlePanel/Auto"))
            << "the button must not reveal the end of the battle early";
        EXPECT_TRUE(Controller().IsAutoBattle());
      }
      ASSERT_TRUE(Wait());
      Compare();
      if (turn == 2) Driver.Picture(Base::Format("battle_level_{0}.png", level));
    }
    // The loop also stops after 200 turns, so this tells a finished battle from one that got
    // stuck.
    EXPECT_TRUE(Rules().IsGameEnded());
  }
}

TEST_F(BattlePanelTest, ASettingDecidesWhetherTilesBurstOnPressOrRelease) {
  for (const int onTouch : {0, 1, 2}) {
    SCOPED_TRACE(onTouch);
    // The setting is received before the battle starts, so the battle is created with it.
    Receive<Tables::GameSettings>(Base::Format("{{BlocksMatchOnTouch: {0}}}", onTouch));
    Fight(3, 4);
    ASSERT_TRUE(Driver.RunUntil([&] { return Controller().BattleLoaded(); }));
    int moves = 0;
    Controller().GameConfig().BattleMovesRecorder().OnMoveAction([&] { ++moves; });
    const auto at = Controller().VanticGrid().Grid().GetColorMatches().front().front()->Position();
    EXPECT_TRUE(Driver.Press(Base::Format("Slot ({0};{1})", at.X, at.Y)));
    // With 0, pressing does nothing yet and the release makes the move. With 1 or 2, the press
    // makes it, and the release must not add a second one. So the count is 1 after the release in
    // all three cases.
    EXPECT_EQ(moves, onTouch != 0 ? 1 : 0);
    Driver.Release();
    EXPECT_EQ(moves, 1);
    ASSERT_TRUE(Wait());
  }
}

// Measures how long the player must wait after a match. At speed 3, this must take less than half
// as long as at speed 1.
TEST_F(BattlePanelTest, TripleSpeedTakesLessThanHalfTheTime) {
  auto& speeds = Platform::GameObject::Create("Speeds").Add<Ui::BattleSpeedConfig>();
  std::vector<double> seconds;
  for (const int speed : {1, 3}) {
    std::string settings;
    // Adds entries such as BattleGridGravitySpeed: 3, one for each kind of animation. All of them
    // are changed together, because a single slow one would hide the gain of the others.
    for (const std::string_view name :
         {"MergeGridItemsAnimation", "AttackGridProjectile", "DestroyGridItemsAnimations",
          "EnemyHitAnimation", "EnemyAttackAnimation", "SkillsAnimations", "GridGravity"})
      settings += Base::Format("Battle{0}Speed: {1}, ", name, speed);
    Receive<Tables::GameSettings>('{' + settings + '}');
    // Reads the settings that were just received, so it must come after them.
    speeds.Override(DataRoot.GameSettings());
    double sum = 0;
    for (uint32_t seed = 1; seed <= 10; ++seed) {
      Fight(1, seed);
      // Each battle has its own configuration, so the speeds must be put in after every start and
      // before the tap.
      Controller().VanticBattleGameConfig().BattleSpeedConfig = &speeds;
      const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
      const double begin = Runtime.Time().Time;
      // Both speeds play the same ten seeds and tap the first group of each board. So the two
      // averages differ only by the speed.
      Controller().OnGridSlotClick(groups.front().front()->Position());
      EXPECT_TRUE(Driver.RunUntil(
          [&] { return !Controller().VanticCommandsManager().IsPlayingCommands(); }));
      sum += Runtime.Time().Time - begin;
      EXPECT_TRUE(Wait());
      Compare();
    }
    seconds.push_back(sum / 10);
  }
  RecordProperty("seconds", std::to_string(seconds[0]));
  EXPECT_LT(seconds[0], 0.8);
  // Time advances in whole frames, so a match may end up to one frame later than computed. If
  // speed 1 takes 0.6 seconds on average, speed 3 must stay below about 0.317.
  EXPECT_LT(seconds[1], seconds[0] / 2 + 1.0 / 60);  // plus one frame
}

// Memory is compared after the first battles, which fill the pools and load what all battles need.
TEST_F(BattlePanelTest, FiftyMoreBattlesLeakNothing) {
  std::vector<size_t> objects;
  std::vector<int64_t> bytes;
  const auto memory =
      Platform::Device::Detect(Platform::Host::Current().Device().PersistentDataFolder).MemoryInUse;
  for (uint32_t battle = 0; battle < 100; ++battle) {
    // The same five seeds repeat, so later battles should need nothing that the earlier ones have
    // not loaded.
    Fight(1, battle % 5 + 1);
    for (int tap = 0; tap < 4; ++tap) {
      TapAnywhere();
      UseAllSkills();
      ASSERT_TRUE(Wait());
    }
    // Leaves at a different moment of a move each time.
    Controller().OnGridSlotClick(
        Controller().VanticGrid().Grid().GetColorMatches().front().front()->Position());
    UseAllSkills();
    // Waits between 0 and 1.17 seconds before leaving.
    Driver.Advance(0.03 * Draw(40));
    Controller().Leave();
    Driver.Step(3);
    // Three frames after leaving, no effect may remain in the container, even if it was cut off in
    // the middle.
    EXPECT_EQ(Controller().AnimationsContainer().ChildCount(), 0U);
    // Removes the test's own logs, which must not count as leaks.
    Driver.TakeLog();
    Logger->TakeLines();
    Audio.Take();
    objects.push_back(Panel->Object().GetAllInChildren<Platform::Transform>(true).size());
    bytes.push_back(memory().HeapBytes);
  }
  // Compares the last battle with the fiftieth. Fewer than 20 additional objects are allowed, so
  // even one object left behind by each battle would fail.
  EXPECT_LT(objects.back(), objects[49] + 20);
  // Compares the growth of memory in the last three quarters of the test. A leak grows in each of
  // them, but a picture is loaded only once.
  EXPECT_LT(std::min({bytes[49] - bytes[24], bytes[74] - bytes[49], bytes[99] - bytes[74]}),
            256 * 1024);
}

TEST_F(BattlePanelTest, AutoBattlePlaysToTheEnd) {
  Fight(10, 5, [](Tables::Schema::BattleSetupT& setup) {
    // All enemies get the same attack. The heroes have to win, because the test waits for the
    // victory panel.
    for (const auto& enemy : setup.Defenders)
      enemy->Atk = 40;
  });
  size_t enemies = 0;
  // Counts the enemies of the whole battle. The comparison is true or false and adds 1 or 0.
  for (const auto& [fighter, data] : Controller().Config()->BattleHeroesData)
    enemies += fighter->AsEnemy() != nullptr;
  Controller().OnClickAutoBattle();
  EXPECT_TRUE(Driver.RunUntil([&] { return Rules().IsGameEnded(); }, 600));
  ASSERT_TRUE(Wait());
  EXPECT_TRUE(Driver.RunUntil([&] { return Driver.IsSeen("BattleVictoryPanel/Next"); }, 30));
  Driver.Picture("battle_end.png");
  // The client's report to the server contains all dead enemies and the damage of each skill.
  const auto& battle = *Controller().Config();
  EXPECT_EQ(battle.DeadEnemiesData.size(), enemies);
  std::string report;
  // If several requests match, the last one is kept. If none does, the text stays empty and the
  // checks below fail.
  for (const auto& request : Server.TakeRequests())
    if (request.starts_with("api/campaign/battleend")) report = request;
  EXPECT_THAT(report, HasSubstr(battle.DeadEnemiesData.back().ToRequestString()));
  // After 1,101 there must be two values that do not begin with zero. So 1,101,3,250 matches and
  // 1,101,0,0 does not.
  EXPECT_THAT(report, testing::ContainsRegex("used_skills_v2=[0-9,]*1,101,[1-9][0-9]*,[1-9]"));
  int64_t wave = 1;
  uint16_t order = 0;
  for (const auto& death : battle.DeadEnemiesData) {
    // The exchange stores the new wave and returns the previous one, so the order starts again
    // when the wave changes. Deaths in the waves 1, 1, 2 must have the orders 1, 2, 1.
    if (death.Wave != std::exchange(wave, death.Wave)) order = 0;
    EXPECT_EQ(death.KillOrder, ++order) << death.ToRequestString();
    const auto row = DataRoot.EnemiesTemplates().Find(death.EnemyId);
    EXPECT_TRUE(row && row->Data().IsBoss() == death.IsBoss) << death.ToRequestString();
  }
  EXPECT_EQ(battle.AutoBattleUsageData.ToRequestString(), "0,1,1");

  // Taking the sounds empties the list, so they are kept here and counted several times.
  const std::vector<std::string> heard = Audio.Take();
  const auto count = [&](Sounds::Name sound) {
    return std::ranges::count(heard, "Play " + std::string(sound));
  };
  EXPECT_GT(count(Sounds::TilesFall), 0);
  EXPECT_GT(count(Sounds::SkillUse), 0);
  EXPECT_GT(count(Sounds::SkillReady), 0);
  for (const char* const element : {"red", "green", "yellow", "blue", "purple"})
    EXPECT_GT(count("event:/battle/" + std::string(element)), 0) << element;
}

// The replay of a stored battle ends in the same way as the battle itself.
TEST_F(BattlePanelTest, TheLastBattleCanBeReplayed) {
  Fight(2, 7);
  const auto kind = Battles.GetBattleConfig(Tables::LevelType::Campaign);
  kind->StoreBattle(2);
  // Called before the first move. The replay below still gets all moves, so the store must receive
  // them as they are made.
  kind->StoreMoves(*Controller().Config());
  for (int move = 0; move < 6; ++move) {
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    Controller().OnGridSlotClick(groups.back().front()->Position());
    ASSERT_TRUE(Wait());
    UseAllSkills();
    ASSERT_TRUE(Wait());
  }
  // Puts the items of the board and the health of the current enemies into one text, so that two
  // battles can be compared at a glance and after every frame.
  const auto state = [this] {
    std::string text;
    for (Battle::Slot* const slot : Controller().VanticGrid().Grid().GetAllSlots())
      for (Battle::ItemBase* const item : slot->GetItems({&Battle::ItemsGenerator::kClass}))
        text += item->GetItemStateAsString();
    for (auto* const enemy : Controller().GameConfig().EnemiesWaves().CurrentWave().Heroes())
      text += Base::Format(" {0}", enemy->Health().CurrentValue());
    return text;
  };
  const std::string played = state();
  Battles.LoadLastStoredBattle([&](const Setup::BattleInitialData* stored, auto battle) {
    ASSERT_TRUE(stored && battle);
    Show(std::move(battle), {});
    // The stored battle must begin in a different state, or the wait below would end before the
    // replay had made a move.
    EXPECT_NE(state(), played);
    Controller().FindPart<BattleReplay>()->Play(Setup::LoadMoves(*stored, *Services.FileStorage()));
  });
  EXPECT_TRUE(Driver.RunUntil([&] { return state() == played; }, 120));
  ASSERT_TRUE(Wait());
  // Checks the state again after everything has come to rest. A replay that went on after the last
  // stored move would pass the wait above, but not this.
  EXPECT_EQ(state(), played);
  Compare();
}

// Tests windows from a narrow phone to a tablet, and a change of size in the middle of a blast.
TEST_F(BattlePanelTest, FitsWindowsOfAllShapes) {
  const std::vector<std::pair<std::string, Platform::Vector2>> shapes{
      {"narrow", {540, 1240}}, {"tablet", {900, 1200}}, {"square", {900, 900}}};
  for (const auto& [name, size] : shapes) {
    SCOPED_TRACE(name);
    Fight(10, 3);
    Driver.Advance(1);
    const auto groups = Controller().VanticGrid().Grid().GetColorMatches();
    Controller().OnGridSlotClick(groups.front().front()->Position());
    Driver.Advance(0.1);
    // Changes the window 0.1 seconds after the tap, while the blast is still playing. The size
    // then stays, so the next battle starts in the window of the previous shape.
    Platform::Host::Current().Device().Screen.Resize(static_cast<int>(size.X),
                                                     static_cast<int>(size.Y));
    ASSERT_TRUE(Wait());
    Compare();
    Driver.Picture("battle_" + name + ".png");
    EXPECT_EQ(FindFlaws(), "");
    const auto next =
        Controller().VanticGrid().Grid().GetColorMatches().front().front()->Position();
    // This tap goes through the screen, so it finds the slot only if the board has been laid out
    // again for the new size.
    EXPECT_TRUE(Driver.Tap(Base::Format("Slot ({0};{1})", next.X, next.Y)));
    ASSERT_TRUE(Wait());
  }
}

TEST_F(BattlePanelTest, ABackgroundThatFailedToLoadIsLoadedAgain) {
  // An asset that loads without an error but has a type that cannot be shown as a picture.
  struct Unreadable final : Platform::Asset {};
  Ostrel::Vantic::Assets::TestAssets files;
  files.FindBy([](uint64_t) { return std::make_shared<Unreadable>(); });
  // The loader with unusable files lives only as long as this test, so the previous one is kept
  // and put back at the end. The checks in between do not leave the test, so that line is always
  // reached.
  auto* const others = Services.AssetsLoader();
  Services.SetAssetsLoader(&files.Loader);
  Fight(3, 4);
  const uint64_t background = Controller().Config()->BackgroundFileId;
  const int loads = files.Loads(background);
  Fight(3, 4);
  // Both battles use the same level and thus the same background. If the bad result of the first
  // attempt had been kept, the count would not grow.
  EXPECT_GT(files.Loads(background), loads);
  Services.SetAssetsLoader(others);
}

// Without files, there is no picture, effect, sound or background. The battle itself still works.
TEST_F(BattlePanelTest, ABattleWorksWithoutAnyFiles) {
  // The files must be gone before the battle starts, or it could still load them.
  LoseFiles();
  Fight(3, 4);
  for (int move = 0; move < 12 && !Rules().IsGameEnded(); ++move) {
    UseAllSkills();
    ASSERT_TRUE(Wait());
    TapAnywhere();
    ASSERT_TRUE(Wait());
    Compare();
  }
  Driver.Picture("battle_without_files.png");
}

}  // namespace
}  // namespace Brannick::BattleScene
