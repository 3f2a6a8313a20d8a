#include <benchmark/benchmark.h>

#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "bench/battle/board.h"
#include "bench/goals.h"

namespace Brannick::Core::Battle {
namespace {

// The hints of groups stay from move to move.
void TapBoard(benchmark::State& state, Point2Int size) {
  Bench::PlayedBoard<BombsControllerWithoutCombinations, BombsControllerWithoutCombinationsConfig>
      board(size, {.RotateDiodeBomb = true,
                   .DiodeBomb = {5, 6},
                   .RadialBomb = {7, 8},
                   .ColorBomb = {10, 1000},
                   .SmallCrossBomb = {4, 4},
                   .CrossBomb = {9, 9}});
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
