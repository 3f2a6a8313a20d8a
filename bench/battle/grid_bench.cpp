#include <benchmark/benchmark.h>

#include "battle/engine/bombs/bombs_controller_config.h"
#include "battle/engine/bombs/bombs_controllers.h"
#include "bench/battle/bare_board.h"
#include "bench/battle/board.h"
#include "bench/goals.h"

namespace Brannick::Core::Battle {
namespace {

void BM_BareBoardTap(benchmark::State& state) {
  Random random(1);
  Bench::BareBoard board(random);
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_BareBoardTap);

// With bombs that combine.
void TapBoard(benchmark::State& state, Point2Int size) {
  Bench::PlayedBoard<BombsControllerWithCombinations, BombsControllerWithCombinationsConfig> board(
      size,
      {.RotateDiodeBomb = true, .DiodeBomb = {5, 6}, .RadialBomb = {7, 8}, .ColorBomb = {9, 1000}});
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}

void BM_GridTap(benchmark::State& state) {
  TapBoard(state, {7, 7});
}
BENCHMARK(BM_GridTap);
const Bench::RatioGoal gridTap("BM_GridTap", "BM_BareBoardTap", 40);

// Sixteen times the slots, and more than the nearest cache holds.
void BM_LargeGridTap(benchmark::State& state) {
  TapBoard(state, {28, 28});
}
BENCHMARK(BM_LargeGridTap);
const Bench::RatioGoal largeGridTap("BM_LargeGridTap", "BM_GridTap", 20);

}  // namespace
}  // namespace Brannick::Core::Battle
