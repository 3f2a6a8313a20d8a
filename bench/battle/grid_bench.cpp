/*
 * Times a tap on the full board with combining bombs, and a tap on a bare board as the floor for
 * comparison.
 */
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

// Measures taps on a board whose bombs combine.
void BM_GridTap(benchmark::State& state) {
  Bench::PlayedBoard<BombsControllerWithCombinations, BombsControllerWithCombinationsConfig> board(
      {.RotateDiodeBomb = true, .DiodeBomb = {5, 6}, .RadialBomb = {7, 8}, .ColorBomb = {9, 1000}});
  for (auto _ : state)
    benchmark::DoNotOptimize(board.Tap());
}
BENCHMARK(BM_GridTap);
// The names must equal those of the benchmark functions, since a name without a result counts as a
// missed goal. If a bare tap takes 100 ns, a grid tap may take 4,000 ns.
const Bench::RatioGoal gridTap("BM_GridTap", "BM_BareBoardTap", 40);

}  // namespace
}  // namespace Brannick::Core::Battle
