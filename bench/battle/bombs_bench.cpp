#include <benchmark/benchmark.h>

#include "battle/engine/bombs/bomb_destroy_behaviour.h"
#include "battle/engine/bombs/bombs.h"
#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/grid/battle_grid.h"
#include "battle/engine/grid/gravity.h"
#include "battle/engine/grid/grid_controller.h"
#include "battle/engine/grid/grid_random_replace.h"
#include "battle/engine/grid/items.h"
#include "battle/engine/grid/poison_controller.h"
#include "battle/engine/grid/projectiles.h"
#include "bench/goals.h"

namespace Brannick::Core::Battle {
namespace {

using Range = MinMaxBombConfig;

// A board full of tiles, on which the hints of groups stay from move to move.
class Board {
 public:
  explicit Board(Point2Int size) : _grid(_gatherer, size, New<ItemsGenerator>(Tiles()), _random) {
    for (std::int32_t x = 0; x < size.X; ++x)
      _grid.AddItem({x, 0}, *New<ItemsGenerator>());
    _controller.ApplyGravityAndGenerateItems(*CommandList::New());
  }

  std::size_t Tap() {
    const auto slots = _grid.GetAllSlots();
    do {
      _next = (_next + 17) % slots.size();
    } while (!slots[_next]->Has<BombBase>() && !_grid.IsInColorGroup(*slots[_next]));
    return _controller.ApplyPlayerMove(slots[_next]->Position())->Size();
  }

 private:
  static List<ItemProbability> Tiles() {
    List<ItemProbability> tiles;
    for (const ElementColor color : ElementColorExtensions::AllColors)
      tiles.push_back({&ColorItem::kClass, {color}, 1});
    return tiles;
  }

  Random _random{1};
  CommandsGatherer _gatherer;
  BattleGrid _grid;
  GravityDownController _gravity{_grid};
  BombsControllerWithoutCombinationsConfig _config{
      _random, true, false, Range(4, 4), Range(7, 8), Range(5, 6), Range(9, 9), Range(10, 1000)};
  BombDestroyBehaviourWithoutGravityController _chains{_config};
  BombsControllerWithoutCombinations _bombs{_grid, _config, _chains};
  OneProjectileController _projectiles{_grid, _gatherer, _bombs};
  PoisonController _poison{_grid, _random};
  GridRandomReplaceDefault _replace;
  GridController _controller{_grid, _gravity, _bombs, _projectiles, _poison, _replace};
  std::size_t _next = 0;
};

void TapBoard(benchmark::State& state, Point2Int size) {
  Board board(size);
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}

void BM_TapWithSingleBombs(benchmark::State& state) {
  TapBoard(state, {7, 7});
}
BENCHMARK(BM_TapWithSingleBombs);
const Bench::RatioGoal singleBombs("BM_TapWithSingleBombs", "BM_BareBoardTap", 40);

// Sixteen times the slots, and more than the nearest cache holds.
void BM_LargeTapWithSingleBombs(benchmark::State& state) {
  TapBoard(state, {28, 28});
}
BENCHMARK(BM_LargeTapWithSingleBombs);
const Bench::RatioGoal largeSingleBombs("BM_LargeTapWithSingleBombs", "BM_TapWithSingleBombs", 20);

}  // namespace
}  // namespace Brannick::Core::Battle
