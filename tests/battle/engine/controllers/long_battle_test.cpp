/*
 * Plays 25,000 moves in a single battle and checks that the heap stops growing after a warm-up.
 * LongBattle taps its way around a 7 by 7 board that refills itself, and measures the memory in
 * use.
 */
#include <gtest/gtest.h>
#include <malloc.h>

#include "battle/engine/bombs/bombs.h"
#include "battle/engine/controllers/battle_moves.h"
#include "tests/support/battle/test_grid.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {
namespace {

// A battle that never ends, on a board that always fills up again.
class LongBattle {
 public:
  LongBattle() : _grid(_gatherer, {7, 7}, New<ItemsGenerator>(TestGrid::AllTiles()), _random) {
    // A generator at the top of each column supplies new tiles when the others fall.
    for (std::int32_t x = 0; x < 7; ++x)
      _grid.AddItem({x, 0}, *New<ItemsGenerator>());
    constexpr std::int64_t endless = 1'000'000'000'000;
    const BattleHeroData hero{
        .Health = endless, .AttackPower = 100, .DefensePower = 100, .MaxMana = 20};
    _battle.AddHero(hero);
    _battle.AddWave();
    _battle.AddEnemy(hero, {.HitSlotXPositions = {0, 1, 2, 3, 4, 5, 6}, .AttackRate = 2});
    _battle.Start();
    _battle.GridController().ApplyGravityAndGenerateItems(*CommandList::New());
  }

  void Tap(int times) {
    const auto slots = _grid.GetAllSlots();
    for (; times > 0; --times) {
      do {
        // The step of 17 has no common factor with the 49 slots, so the search reaches every slot
        // before it repeats one. It ends only if some slot can be tapped.
        _next = (_next + 17) % slots.size();
      } while (!_grid.IsInColorGroup(*slots[_next]) && !slots[_next]->Has<BombBase>());
      _battle.Controller().ApplyPlayerMoveOnGrid(slots[_next]->Position());
    }
  }

  // Returns the number of bytes in use, without those of the recorded moves.
  std::size_t Memory() {
    // The recorder keeps each move, so its list grows by design and is subtracted.
    const auto& moves = _battle.Config().BattleMovesRecorder().BattleMovesDTO().Moves;
    const struct mallinfo2 memory = mallinfo2();
    // Large blocks are mapped separately by malloc and counted in hblkhd, so both numbers are
    // needed.
    return memory.uordblks + memory.hblkhd - moves.capacity() * sizeof(IBattleMove);
  }

 private:
  Random _random{1};
  CommandsGatherer _gatherer;
  BattleGrid _grid;
  WholeBattle _battle{_grid};
  std::size_t _next = 0;
};

TEST(LongBattleTest, MemoryStaysBounded) {
#ifdef __SANITIZE_ADDRESS__
  GTEST_SKIP() << "the sanitizer doesn't reuse freed memory, so memory grows";
#endif
  LongBattle battle;
  battle.Tap(5'000);
  const std::size_t before = battle.Memory();
  battle.Tap(20'000);
  // The margin is 10 bytes for each of the 20,000 moves, so even one small object left behind per
  // move fails the test.
  EXPECT_LT(battle.Memory(), before + 200'000);
}

}  // namespace
}  // namespace Brannick::Core::Battle
