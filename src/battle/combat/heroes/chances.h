#pragma once

#include "battle/combat/heroes/stat_tracker.h"
#include "battle/combat/heroes/stats.h"

namespace Brannick::Core::Battle {

// A chance in percent that modifiers change. Each change leaves a record of the given kind.
template <typename Interface, typename Command>
class ChanceBase : public Interface {
 public:
  double OriginalValue() const final { return _tracker.OriginalValue(); }
  double CurrentValue() const final { return _tracker.CurrentValue(); }
  Ref<ICommand> AddModificator(Ref<StatModifier<double>> modifier,
                               const ICommand* insertPoint) final;
  Ref<ICommand> RemoveModificator(const StatModifier<double>& modifier,
                                  const ICommand* insertPoint) final;
  void Reset() final { _tracker.Reset(); }

 protected:
  ChanceBase(IBattleHero& hero, double chance) : _hero(hero), _tracker(chance, 0, 100) {}
  ~ChanceBase() = default;

  // From 0 to 100, both of them possible.
  float Draw();

 private:
  Ref<ICommand> Record(double change, const ICommand* insertPoint);

  IBattleHero& _hero;
  StatTrackerDouble _tracker;
};

struct CommandChangeAccuracy;
struct CommandChangeCriticalChance;

class Accuracy final : public ChanceBase<IAccuracy, CommandChangeAccuracy> {
 public:
  Accuracy(IBattleHero& hero, double accuracy) : ChanceBase(hero, accuracy) {}

  bool IsMiss() override;
};

class CriticalChance final : public ChanceBase<ICriticalChance, CommandChangeCriticalChance> {
 public:
  CriticalChance(IBattleHero& hero, double criticalChance) : ChanceBase(hero, criticalChance) {}

  bool IsCritical() override;
};

}  // namespace Brannick::Core::Battle
