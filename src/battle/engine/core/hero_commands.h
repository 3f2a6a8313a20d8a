#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <utility>

#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/command.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

// A record about one hero.
class CommandHeroBase : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandHeroBase", &ICommand::kClass};

  std::span<IBattleHero* const> Heroes() const { return {&_hero, 1}; }
  IBattleHero& Hero() const { return *_hero; }
  bool IsHeroInList(const IBattleHero* hero) const { return hero == _hero; }
  void AppendFields(std::string& text) const override;

 protected:
  CommandHeroBase(std::uint64_t commandId, IBattleHero& hero) : ICommand(commandId), _hero(&hero) {}

 private:
  IBattleHero* _hero;
};
using ICommandHero = CommandHeroBase;

class CommandCanUseSkill final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandCanUseSkill", &CommandHeroBase::kClass};

  CommandCanUseSkill(std::uint64_t commandId, IBattleHero& hero, bool canUseSkill)
      : CommandHeroBase(commandId, hero), _canUseSkill(canUseSkill) {}

  bool CanUseSkill() const { return _canUseSkill; }
  void AppendFields(std::string& text) const override;

 private:
  bool _canUseSkill;
};

class CommandChangeAccuracy final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeAccuracy", &CommandHeroBase::kClass};

  CommandChangeAccuracy(std::uint64_t commandId, IBattleHero& hero, double changeValue,
                        double currentValue)
      : CommandHeroBase(commandId, hero), _changeValue(changeValue), _currentValue(currentValue) {}

  double ChangeValue() const { return _changeValue; }
  double CurrentValue() const { return _currentValue; }
  void AppendFields(std::string& text) const override;

 private:
  double _changeValue;
  double _currentValue;
};

class CommandChangeAttackPower final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeAttackPower", &CommandHeroBase::kClass};

  CommandChangeAttackPower(std::uint64_t commandId, IBattleHero& hero,
                           std::optional<ElementColor> colorChange, std::int64_t changeValue,
                           std::int64_t currentValue)
      : CommandHeroBase(commandId, hero),
        _colorChange(colorChange),
        _changeValue(changeValue),
        _currentValue(currentValue) {}

  std::optional<ElementColor> ColorChange() const { return _colorChange; }
  std::int64_t ChangeValue() const { return _changeValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  void AppendFields(std::string& text) const override;

 private:
  std::optional<ElementColor> _colorChange;
  std::int64_t _changeValue;
  std::int64_t _currentValue;
};

class CommandChangeAttackRate final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeAttackRate", &CommandHeroBase::kClass};

  CommandChangeAttackRate(std::uint64_t commandId, IBattleHero& hero, std::int64_t changeValue,
                          std::int64_t currentValue)
      : CommandHeroBase(commandId, hero), _changeValue(changeValue), _currentValue(currentValue) {}

  std::int64_t ChangeValue() const { return _changeValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  void AppendFields(std::string& text) const override;

 private:
  std::int64_t _changeValue;
  std::int64_t _currentValue;
};

class CommandChangeCriticalChance final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeCriticalChance", &CommandHeroBase::kClass};

  CommandChangeCriticalChance(std::uint64_t commandId, IBattleHero& hero, double changeValue,
                              double currentValue)
      : CommandHeroBase(commandId, hero), _changeValue(changeValue), _currentValue(currentValue) {}

  double ChangeValue() const { return _changeValue; }
  double CurrentValue() const { return _currentValue; }
  void AppendFields(std::string& text) const override;

 private:
  double _changeValue;
  double _currentValue;
};

class CommandChangeDefensePower final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeDefensePower", &CommandHeroBase::kClass};

  CommandChangeDefensePower(std::uint64_t commandId, IBattleHero& hero,
                            std::optional<ElementColor> colorChange, bool skillChange,
                            std::int64_t changeValue, std::int64_t currentValue)
      : CommandHeroBase(commandId, hero),
        _colorChange(colorChange),
        _skillChange(skillChange),
        _changeValue(changeValue),
        _currentValue(currentValue) {}

  std::optional<ElementColor> ColorChange() const { return _colorChange; }
  bool SkillChange() const { return _skillChange; }
  std::int64_t ChangeValue() const { return _changeValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  void AppendFields(std::string& text) const override;

 private:
  std::optional<ElementColor> _colorChange;
  bool _skillChange;
  std::int64_t _changeValue;
  std::int64_t _currentValue;
};

// The change is what was asked for, before the bounds of the health.
class CommandChangeHealth final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeHealth", &CommandHeroBase::kClass};

  CommandChangeHealth(std::uint64_t commandId, IBattleHero& hero,
                      Battle::ChangeHealthType changeHealthType, std::int64_t changeValue,
                      std::int64_t currentValue, Battle::Invoker invoker)
      : CommandHeroBase(commandId, hero),
        _changeHealthType(changeHealthType),
        _changeValue(changeValue),
        _currentValue(currentValue),
        _invoker(std::move(invoker)) {}

  Battle::ChangeHealthType ChangeHealthType() const { return _changeHealthType; }
  std::int64_t ChangeValue() const { return _changeValue; }
  std::int64_t CurrentValue() const { return _currentValue; }
  const Battle::Invoker& Invoker() const { return _invoker; }
  void AppendFields(std::string& text) const override;

 private:
  Battle::ChangeHealthType _changeHealthType;
  std::int64_t _changeValue;
  std::int64_t _currentValue;
  Battle::Invoker _invoker;
};

class CommandChangeMana final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandChangeMana", &CommandHeroBase::kClass};

  CommandChangeMana(std::uint64_t commandId, IBattleHero& hero, double changeValue,
                    double currentValue, bool changedByUseSkill)
      : CommandHeroBase(commandId, hero),
        _changeValue(changeValue),
        _currentValue(currentValue),
        _changedByUseSkill(changedByUseSkill) {}

  double ChangeValue() const { return _changeValue; }
  double CurrentValue() const { return _currentValue; }
  bool ChangedByUseSkill() const { return _changedByUseSkill; }
  void AppendFields(std::string& text) const override;

 private:
  double _changeValue;
  double _currentValue;
  bool _changedByUseSkill;
};

// The hero is the attacker.
class CommandEnemyAttack final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandEnemyAttack", &CommandHeroBase::kClass};

  CommandEnemyAttack(std::uint64_t commandId, IBattleHero& hero, bool isLastAttacker,
                     IBattleHero* target, Ref<CommandList> chainedCommands)
      : CommandHeroBase(commandId, hero),
        _target(target),
        _chainedCommands(std::move(chainedCommands)),
        _isLastAttacker(isLastAttacker) {}

  IBattleHero* Target() const { return _target; }
  CommandList& ChainedCommands() const { return *_chainedCommands; }
  List<const CommandList*> ChainedLists() const override { return {_chainedCommands.get()}; }
  bool IsLastAttacker() const { return _isLastAttacker; }
  void AppendFields(std::string& text) const override;

 private:
  IBattleHero* _target;
  Ref<CommandList> _chainedCommands;
  bool _isLastAttacker;
};

class CommandHeroDie final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandHeroDie", &CommandHeroBase::kClass};

  CommandHeroDie(std::uint64_t commandId, IBattleHero& hero) : CommandHeroBase(commandId, hero) {}
};

class CommandHeroResurrect final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandHeroResurrect", &CommandHeroBase::kClass};

  CommandHeroResurrect(std::uint64_t commandId, IBattleHero& hero)
      : CommandHeroBase(commandId, hero) {}
};

// All statuses of the hero; none after its death.
class CommandRefreshStatuses final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandRefreshStatuses", &CommandHeroBase::kClass};

  CommandRefreshStatuses(std::uint64_t commandId, IBattleHero& hero, List<Ref<IStatus>> statuses)
      : CommandHeroBase(commandId, hero), _statuses(std::move(statuses)) {}

  const List<Ref<IStatus>>& Statuses() const { return _statuses; }
  void AppendFields(std::string& text) const override;

 private:
  List<Ref<IStatus>> _statuses;
};

// The hero has another colour by now.
class CommandUpdateElementColor final : public CommandHeroBase {
 public:
  static constexpr ClassDescription kClass{"CommandUpdateElementColor", &CommandHeroBase::kClass};

  CommandUpdateElementColor(std::uint64_t commandId, IBattleHero& hero)
      : CommandHeroBase(commandId, hero) {}
};

}  // namespace Brannick::Core::Battle
