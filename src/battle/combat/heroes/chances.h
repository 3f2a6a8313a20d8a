#pragma once

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A chance in percent that modifiers can change. Each change is recorded as a `Command`.
template <typename Command>
class ChanceBase {
 public:
  double OriginalValue() const { return _tracker.OriginalValue(); }
  double CurrentValue() const { return _tracker.CurrentValue(); }
  Ref<ICommand> AddModificator(Ref<StatModifier<double>> modifier,
                               const ICommand* insertPoint = nullptr);
  Ref<ICommand> RemoveModificator(const StatModifier<double>& modifier,
                                  const ICommand* insertPoint = nullptr);
  void Reset() { _tracker.Reset(); }

 protected:
  ChanceBase(IBattleHero& hero, double chance) : _hero(hero), _tracker(chance, 0, 100) {}
  ~ChanceBase() = default;

  // Returns a random number from 0 to 100, both included.
  float Draw();

 private:
  Ref<ICommand> Record(double change, const ICommand* insertPoint);

  IBattleHero& _hero;
  StatTrackerDouble _tracker;
};

struct CommandChangeAccuracy;
struct CommandChangeCriticalChance;

class Accuracy final : public ChanceBase<CommandChangeAccuracy> {
 public:
  Accuracy(IBattleHero& hero, double accuracy) : ChanceBase(hero, accuracy) {}

  // Draws a new random number in each call.
  bool IsMiss();
};

class CriticalChance final : public ChanceBase<CommandChangeCriticalChance> {
 public:
  CriticalChance(IBattleHero& hero, double criticalChance) : ChanceBase(hero, criticalChance) {}

  // Draws a new random number in each call.
  bool IsCritical();
};

}  // namespace Brannick::Core::Battle
