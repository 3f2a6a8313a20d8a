#include <benchmark/benchmark.h>

#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "bench/battle/board.h"
#include "bench/goals.h"

namespace Brannick::Core::Battle {
namespace {

// Measures taps on a board whose bombs don't combine. On such a board, each tap also updates the
// icons on the tiles, which show the bomb that a group would create.
void BM_TapWithSingleBombs(benchmark::State& state) {
  Bench::PlayedBoard<BombsControllerWithoutCombinations, BombsControllerWithoutCombinationsConfig>
      board({.RotateDiodeBomb = true,
             .DiodeBomb = {5, 6},
             .RadialBomb = {7, 8},
             .ColorBomb = {10, 1000},
             .SmallCrossBomb = {4, 4},
             .CrossBomb = {9, 9}});
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_TapWithSingleBombs);
const Bench::RatioGoal singleBombs("BM_TapWithSingleBombs", "BM_BareBoardTap", 40);

}  // namespace
}  // namespace Brannick::Core::Battle
