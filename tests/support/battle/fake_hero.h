#pragma once

#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "battle/combat/heroes/hero.h"
#include "tests/support/battle/test_grid.h"

namespace Brannick::Core::Battle {

// Heroes whose numbers a test sets as it likes. Health, mana and statuses change without triggers,
// multipliers or bounds, and every change of health and mana is recorded. Modifiers are only noted.

class FakeHealth final : public IHealth {
 public:
  explicit FakeHealth(IBattleHero& hero) : _hero(hero) {}

  std::int64_t current = 100;
  std::int64_t max = 100;
  bool isVetoed = false;

  std::int64_t OriginalValue() const override { return max; }
  std::int64_t CurrentValue() const override { return current; }
  std::int64_t MinValue() const override { return 0; }
  std::int64_t MaxValue() const override { return max; }
  Handlers<>& OnChange() override { return _onChange; }
  StatTracker<double>& HealMultiplier() override { throw std::logic_error("not faked"); }
  bool Change(std::int64_t value, ChangeHealthType type, const Invoker& invoker) override;
  bool Change(std::int64_t value, ChangeHealthType type, CommandList& commands,
              const Invoker& invoker) override;
  bool Hit(std::int64_t, ChangeHealthType, CommandList&, const Invoker&) override {
    throw std::logic_error("not faked");
  }
  bool IsDeathPending() const override { return false; }
  void FinishDeath(CommandList&) override {}
  void Reset() override {}
  void SetNewMaxValues(std::int64_t newValue) override { max = newValue; }

 private:
  IBattleHero& _hero;
  Handlers<> _onChange;
};

class FakeMana final : public IMana {
 public:
  explicit FakeMana(IBattleHero& hero) : _hero(hero) {}

  double current = 0;
  double max = 100;

  double CurrentValue() const override { return current; }
  double MinValue() const override { return 0; }
  double MaxValue() const override { return max; }
  StatTracker<double>& ManaMultiplier() override { throw std::logic_error("not faked"); }
  void SetIsSkillUsageBlocked(bool) override {}
  void ChangeManaValue(double value, CommandList& commands, const Invoker& invoker,
                       bool changedByUseSkill) override;
  bool CanUseSkill() const override { return IsManaFull(); }
  bool IsManaFull() const override { return current >= max; }
  void Reset() override {}

 private:
  IBattleHero& _hero;
};

class FakeAttackPower final : public IAttackPower {
 public:
  std::int64_t raw = 100;
  std::int64_t againstColors = 100;
  std::vector<std::int64_t> modifiers;

  std::int64_t GetOriginalRawAttackPower() const override { return raw; }
  std::int64_t GetCurrentRawAttackPower() const override { return raw; }
  std::int64_t GetAttackPower(std::optional<ElementColor>) const override { return againstColors; }
  Ref<ICommand> AddModificator(std::optional<ElementColor>,
                               Ref<StatModifier<std::int64_t>> modifier, const ICommand*) override {
    modifiers.push_back(modifier->Value());
    return nullptr;
  }
  Ref<ICommand> RemoveModificator(std::optional<ElementColor>, const StatModifier<std::int64_t>&,
                                  const ICommand*) override {
    return nullptr;
  }
  void Reset() override {}
};

class FakeDefensePower final : public IDefensePower {
 public:
  std::int64_t raw = 50;
  std::int64_t againstSkills = 50;
  std::vector<std::int64_t> modifiers;

  std::int64_t GetOriginalRawDefense() const override { return raw; }
  std::int64_t GetCurrentRawDefense() const override { return raw; }
  std::int64_t GetDefensePower(std::optional<ElementColor>, bool skillDefense) const override {
    return skillDefense ? againstSkills : raw;
  }
  Ref<ICommand> AddModificator(std::optional<ElementColor>, bool,
                               Ref<StatModifier<std::int64_t>> modifier, const ICommand*) override {
    modifiers.push_back(modifier->Value());
    return nullptr;
  }
  Ref<ICommand> RemoveModificator(std::optional<ElementColor>, bool,
                                  const StatModifier<std::int64_t>&, const ICommand*) override {
    return nullptr;
  }
  void Reset() override {}
};

// Accuracy and critical chance: the answers that the test gives, then always no.
template <typename Interface>
class FakeRoll : public Interface {
 public:
  double value = 0;
  std::vector<bool> answers;
  std::size_t rolls = 0;
  std::vector<double> modifiers;

  double OriginalValue() const override { return value; }
  double CurrentValue() const override { return value; }
  Ref<ICommand> AddModificator(Ref<StatModifier<double>> modifier, const ICommand*) override {
    modifiers.push_back(modifier->Value());
    return nullptr;
  }
  Ref<ICommand> RemoveModificator(const StatModifier<double>&, const ICommand*) override {
    return nullptr;
  }
  void Reset() override {}

 protected:
  bool Roll() {
    const std::size_t roll = rolls++;
    return roll < answers.size() && answers[roll];
  }
};
class FakeAccuracy final : public FakeRoll<IAccuracy> {
 public:
  bool IsMiss() override { return Roll(); }
};
class FakeCriticalChance final : public FakeRoll<ICriticalChance> {
 public:
  bool IsCritical() override { return Roll(); }
};

class FakeAttackRate final : public IAttackRate {
 public:
  std::int64_t current = 3;

  std::int64_t OriginalValue() const override { return 3; }
  std::int64_t CurrentValue() const override { return current; }
  std::int64_t MaxValue() const override { return 3; }
  Ref<ICommand> Change(std::int64_t value, const ICommand*) override {
    current += value;
    return nullptr;
  }
  void Change(std::int64_t value, CommandList&) override { current += value; }
  void ResetAttackRate(CommandList&) override {}
  void Reset() override {}
};

// Keeps the statuses that it is given without beginning or ending them.
class FakeStatusesManager final : public IStatusesManager {
 public:
  List<Ref<IStatus>> statuses;

  void AddStatus(const BattleContext& context, CommandList& commands) override;
  void RemoveStatus(IStatus& status) override;
  void OnTurnBegin() override {}
  void OnTurnEnd() override {}
  List<Ref<IStatus>> GetAllStatuses() const override { return statuses; }
  void Reset() override { statuses.clear(); }
  Ref<IStatus> FindStatus(const ClassDescription& statusClass) const override;
};

template <typename Interface>
class FakeHeroOf : public Interface {
 public:
  FakeHeroOf(TestGrid& board, std::string heroName) : name(std::move(heroName)), _board(board) {}

  std::string name;
  ElementColor color = ElementColor::Red;
  Battle::HeroClass heroClass = Battle::HeroClass::Attacker;
  Point2Int position;
  std::optional<ElementColor> skillColor;
  const IResists<ISkillBehaviour>* resists = nullptr;
  FakeHealth health{*this};
  FakeMana mana{*this};
  FakeAttackPower attackPower;
  FakeDefensePower defensePower;
  FakeAccuracy accuracy;
  FakeCriticalChance criticalChance;
  FakeStatusesManager statusesManager;

  const ClassDescription& Class() const override { return Interface::kClass; }
  std::optional<ElementColor> SkillColor() const override { return skillColor; }
  const IResists<ISkillBehaviour>* SkillsResists() const override { return resists; }
  Battle::CommandsGatherer& CommandsGatherer() const override { return _board.gatherer; }
  IRandom& Random() const override { return _board.random; }
  ElementColor HeroColor() const override { return color; }
  void SetHeroColor(ElementColor newColor) override { color = newColor; }
  Battle::HeroClass HeroClass() const override { return heroClass; }
  bool IsDied() const override { return health.current < 1; }
  Point2Int PositionForSkills() const override { return position; }
  IStatusesManager& StatusesManager() override { return statusesManager; }
  IGameConfig& GameConfig() const override { throw std::logic_error("not faked"); }
  IHealth& Health() override { return health; }
  IAttackPower& AttackPower() override { return attackPower; }
  IDefensePower& DefensePower() override { return defensePower; }
  IMana& Mana() override { return mana; }
  ICriticalChance& CriticalChance() override { return criticalChance; }
  IAccuracy& Accuracy() override { return accuracy; }
  bool UseSkill(HeroSpan, EnemySpan, BattleGrid&) override { return false; }
  void Reset() override {}
  void AddAdditionalData(IGameConfig&) override {}
  std::string ToString() const override { return name; }

 private:
  TestGrid& _board;
};

class FakeHero final : public FakeHeroOf<IBattleHero> {
 public:
  using FakeHeroOf::FakeHeroOf;
};

class FakeEnemy final : public FakeHeroOf<IBattleEnemyHero> {
 public:
  using FakeHeroOf::FakeHeroOf;

  FakeAttackRate attackRate;

  std::int32_t HitPriority() const override { return 0; }
  std::span<const std::int32_t> HitSlotXPositions() const override { return {}; }
  IAttackRate& AttackRate() override { return attackRate; }
  bool IsObstacle() const override { return false; }
  bool IsGhost() const override { return false; }
};

// What happened to heroes, one by one: "Ann NormalAttack -9", "Ann mana +2.5", and the names of all
// other records.
std::vector<std::string> Deeds(const CommandList& commands);

}  // namespace Brannick::Core::Battle
