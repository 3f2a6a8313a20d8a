/*
 * Measures the battle engine without a screen: a single tap in a fight that goes on, and a whole
 * automatic battle from setup to end. A fight joins a randomly filled board to a battle, adds
 * heroes and waves that share one skill, and starts it. Both ways of playing return the number of
 * records produced, which the benchmarks keep so that the work cannot be optimized away.
 */
#include <benchmark/benchmark.h>

#include "battle/combat/skills/damage_behaviours.h"
#include "battle/combat/skills/hero_behaviours.h"
#include "battle/combat/skills/skill.h"
#include "battle/engine/controllers/auto_battle.h"
#include "battle/engine/controllers/enemies_waves.h"
#include "battle/engine/grid/items.h"
#include "bench/battle/board.h"
#include "bench/goals.h"
#include "tests/support/battle/whole_battle.h"

namespace Brannick::Core::Battle {
namespace {

// Serves as health, mana and duration. It is far beyond what a benchmark reaches, and three times
// the value still fits easily into 64 bits.
constexpr std::int64_t kForEver = 1'000'000'000'000;

// Builds a chain with a single effect and an empty set of conditions.
template <typename Behaviour>
Ref<EffectsChain> Chain(const Ref<SkillTargetsBase>& targets, const Ref<Behaviour>& behaviour) {
  const auto effect = New<SkillEffect>(targets, behaviour, true);
  return New<EffectsChain>(New<Conditions>(), List<Ref<SkillEffect>>{effect});
}

BattleGrid& FillAtRandom(BattleGrid& grid) {
  for (Slot* const slot : grid.GetAllSlots())
    grid.AddItem(slot->Position(), *New<RandomItem>());
  return grid;
}

// Five heroes fight waves of three enemies. If `isEndless` is true, nobody can die, and nobody gets
// enough mana to use a skill.
class Fight {
 public:
  Fight(int waves, bool isEndless) : _battle(FillAtRandom(_board.Grid)) {
    const std::int64_t health = isEndless ? kForEver : 1000;
    const std::int64_t mana = isEndless ? kForEver : 12;
    const auto skill =
        New<Skill>(_battle.GridController(),
                   List<Ref<EffectsChain>>{
                       Chain(New<AllEnemies>(),
                             New<InstantDamageSkillBehaviour>(
                                 100, SkillAttackConfig{0.6, 1.6, 50, 1.35, _battle.colorRules}))});
    for (const ElementColor color : ElementColorExtensions::AllColors) {
      _battle.AddHero({.HeroColor = color,
                       .Skill = skill,
                       .Health = 3 * health,
                       .AttackPower = 100,
                       .DefensePower = 100,
                       .MaxMana = mana});
    }
    for (int wave = 0; wave < waves; ++wave) {
      _battle.AddWave();
      for (std::int32_t x = 0; x < 3; ++x) {
        _battle.AddEnemy({.HeroColor = ElementColor::Green,
                          .Skill = skill,
                          .Health = health,
                          .AttackPower = 100,
                          .DefensePower = 100,
                          .MaxMana = mana},
                         {.HitSlotXPositions = Columns(x), .FirstAttackRate = 2, .AttackRate = 3});
      }
    }
    _battle.Start();
    // The statuses go on after the start and directly, since in an endless fight nobody gathers
    // the mana to cast a skill.
    if (isEndless) GiveStatuses();
  }

  std::size_t Tap() { return _battle.Controller().ApplyPlayerMoveOnGrid(_board.NextTap())->Size(); }

  // Hands the moves to the automatic player and stops only when the controller reports the end, so
  // it needs a fight built with `isEndless` false.
  std::size_t PlayToTheEnd() {
    std::size_t records = 0;
    _battle.Config().AutoBattleManager().Enable(0);
    while (!_battle.Controller().IsGameEnded())
      records += _battle.Controller().OnPlayerDecision()->Size();
    return records;
  }

 private:
  // Gives an enemy its third of the board's columns. Because each bound is multiplied before it is
  // divided, the thirds meet without gap or overlap even if the width is not a multiple of three:
  // a width of 8 gives 0 to 1, 2 to 4 and 5 to 7.
  static std::vector<std::int32_t> Columns(std::int32_t third) {
    constexpr std::int32_t width = Bench::kLargestBoard.X;
    std::vector<std::int32_t> columns;
    for (std::int32_t x = third * width / 3; x < (third + 1) * width / 3; ++x)
      columns.push_back(x);
    return columns;
  }

  // Puts a lasting attack change on the allies and a lasting heal per turn on the enemies, so that
  // the measured taps also carry the cost of active statuses.
  void GiveStatuses() {
    const auto skill = New<Skill>(
        _battle.GridController(),
        List<Ref<EffectsChain>>{
            Chain(New<AllAllies>(),
                  New<AttackChangeSkillBehaviour>(kForEver, false, 10, std::nullopt)),
            Chain(New<AllEnemies>(), New<HealPerTurnSkillBehaviour>(kForEver, 1, false))});
    const BattleContext context(_battle.Config(), nullptr);
    SkillTargetsList targets =
        skill->GetTargets(nullptr, context.PlayerHeroes(), context.EnemyHeroes(), context.Grid());
    skill->ApplySkill(context, targets, false, nullptr);
  }

  // Must stay before `_battle`, whose initializer fills and uses this board's grid. Members are
  // built in the order of their declaration.
  Bench::Board _board;
  WholeBattle _battle;
};

void BM_BattleTap(benchmark::State& state) {
  Fight fight(1, true);
  for (auto _ : state)
    benchmark::DoNotOptimize(fight.Tap());
}
BENCHMARK(BM_BattleTap);
// The goal is a ratio to the tap on the bare board and not a time, so the speed of the machine
// affects both sides.
const Bench::RatioGoal tap("BM_BattleTap", "BM_BareBoardTap", 50);

// A battle with three waves, from the setup to the end.
void BM_AutoBattle(benchmark::State& state) {
  for (auto _ : state)
    benchmark::DoNotOptimize(Fight(3, false).PlayToTheEnd());
}
BENCHMARK(BM_AutoBattle);
const Bench::TimeGoal autoBattle("BM_AutoBattle", 1e6);

}  // namespace
}  // namespace Brannick::Core::Battle
