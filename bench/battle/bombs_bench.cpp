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

struct Merging {
  BombsControllerWithCombinationsConfig config;
  BombDestroyBehaviourWithoutGravityController behaviour{config};
  BombsControllerWithCombinations bombs;

  explicit Merging(IGrid& grid)
      : config(grid.Random(), true, Range(5, 6), Range(7, 8), Range(9, 100)),
        bombs(grid, config, behaviour) {}
};

struct Single {
  BombsControllerWithoutCombinationsConfig config;
  BombDestroyBehaviourWithoutGravityController behaviour{config};
  BombsControllerWithoutCombinations bombs;

  explicit Single(IGrid& grid)
      : config(grid.Random(), true, false, Range(4, 4), Range(7, 8), Range(5, 6), Range(9, 9),
               Range(10, 100)),
        bombs(grid, config, behaviour) {}
};

// A board full of tiles, on which matches make bombs that are tapped like tiles.
template <typename Bombs>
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
    } while (!slots[_next]->template Has<BombBase>() && !_grid.IsInColorGroup(*slots[_next]));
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
  Bombs _bombs{_grid};
  OneProjectileController _projectiles{_grid, _gatherer, _bombs.bombs};
  PoisonController _poison{_grid, _random};
  GridRandomReplaceDefault _replace;
  GridController _controller{_grid, _gravity, _bombs.bombs, _projectiles, _poison, _replace};
  std::size_t _next = 0;
};

template <typename Bombs>
void TapBoard(benchmark::State& state, Point2Int size) {
  Board<Bombs> board(size);
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}

void BM_TapWithMergingBombs(benchmark::State& state) {
  TapBoard<Merging>(state, {7, 7});
}
BENCHMARK(BM_TapWithMergingBombs);
const Bench::RatioGoal merging("BM_TapWithMergingBombs", "BM_BareBoardTap", 40);

void BM_TapWithSingleBombs(benchmark::State& state) {
  TapBoard<Single>(state, {7, 7});
}
BENCHMARK(BM_TapWithSingleBombs);
const Bench::RatioGoal single("BM_TapWithSingleBombs", "BM_BareBoardTap", 40);

// Sixteen times the slots.
void BM_LargeBoardTapWithSingleBombs(benchmark::State& state) {
  TapBoard<Single>(state, {28, 28});
}
BENCHMARK(BM_LargeBoardTapWithSingleBombs);
const Bench::RatioGoal large("BM_LargeBoardTapWithSingleBombs", "BM_TapWithSingleBombs", 16);

}  // namespace
}  // namespace Brannick::Core::Battle
