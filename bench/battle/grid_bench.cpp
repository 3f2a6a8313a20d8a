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
#include "bench/battle/bare_board.h"
#include "bench/goals.h"

namespace Brannick::Core::Battle {
namespace {

// A board full of tiles with a generator over each column, and bombs that combine.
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
    } while (!_grid.IsInColorGroup(*slots[_next]) && !slots[_next]->Has<BombBase>());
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
  BombsControllerWithCombinationsConfig _bombsConfig{
      _random, true, MinMaxBombConfig(5, 6), MinMaxBombConfig(7, 8), MinMaxBombConfig(9, 1000)};
  BombDestroyBehaviourWithoutGravityController _chains{_bombsConfig};
  BombsControllerWithCombinations _bombs{_grid, _bombsConfig, _chains};
  OneProjectileController _projectiles{_grid, _gatherer, _bombs};
  PoisonController _poison{_grid, _random};
  GridRandomReplaceDefault _replace;
  GridController _controller{_grid, _gravity, _bombs, _projectiles, _poison, _replace};
  std::size_t _next = 0;
};

void BM_BareBoardTap(benchmark::State& state) {
  Random random(1);
  Bench::BareBoard board(random);
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_BareBoardTap);

void BM_GridTap(benchmark::State& state) {
  Board board({7, 7});
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_GridTap);
const Bench::RatioGoal gridTap("BM_GridTap", "BM_BareBoardTap", 40);

// Sixteen times the slots, and more than the nearest cache holds.
void BM_LargeGridTap(benchmark::State& state) {
  Board board({28, 28});
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_LargeGridTap);
const Bench::RatioGoal largeGridTap("BM_LargeGridTap", "BM_GridTap", 20);

}  // namespace
}  // namespace Brannick::Core::Battle
