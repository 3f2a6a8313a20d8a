#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "battle/combat/heroes/status.h"
#include "battle/combat/skills/invoker.h"
#include "battle/engine/core/change_health_type.h"
#include "battle/engine/core/command.h"
#include "battle/engine/core/element_color.h"

namespace Brannick::Core::Battle {

// The base of the records of events that happen to one hero.
struct CommandHeroBase : Record<CommandHeroBase, ICommand> {
  IBattleHero* Hero;
  RECORD(Hero);

  std::span<IBattleHero* const> Heroes() const { return {&Hero, 1}; }
  bool IsHeroInList(const IBattleHero* hero) const { return hero == Hero; }
};
using ICommandHero = CommandHeroBase;

struct CommandCanUseSkill final : Record<CommandCanUseSkill, CommandHeroBase> {
  bool CanUseSkill;
  RECORD(Hero, CanUseSkill);
};

struct CommandChangeAccuracy final : Record<CommandChangeAccuracy, CommandHeroBase> {
  double ChangeValue;
  double CurrentValue;
  RECORD(Hero, ChangeValue, CurrentValue);
};

struct CommandChangeAttackPower final : Record<CommandChangeAttackPower, CommandHeroBase> {
  std::optional<ElementColor> ColorChange;  // empty for all colours
  std::int64_t ChangeValue;
  std::int64_t CurrentValue;
  RECORD(Hero, ColorChange, ChangeValue, CurrentValue);
};

struct CommandChangeAttackRate final : Record<CommandChangeAttackRate, CommandHeroBase> {
  std::int64_t ChangeValue;
  std::int64_t CurrentValue;
  RECORD(Hero, ChangeValue, CurrentValue);
};

struct CommandChangeCriticalChance final : Record<CommandChangeCriticalChance, CommandHeroBase> {
  double ChangeValue;
  double CurrentValue;
  RECORD(Hero, ChangeValue, CurrentValue);
};

struct CommandChangeDefensePower final : Record<CommandChangeDefensePower, CommandHeroBase> {
  std::optional<ElementColor> ColorChange;  // empty for all colours
  bool SkillChange;
  std::int64_t ChangeValue;
  std::int64_t CurrentValue;
  RECORD(Hero, ColorChange, SkillChange, ChangeValue, CurrentValue);
};

// ChangeValue is the damage or heal before it is limited by the minimum or maximum health.
struct CommandChangeHealth final : Record<CommandChangeHealth, CommandHeroBase> {
  Battle::ChangeHealthType ChangeHealthType;
  std::int64_t ChangeValue;
  std::int64_t CurrentValue;
  Battle::Invoker Invoker;
  RECORD(Hero, ChangeHealthType, ChangeValue, CurrentValue, Invoker);
};

struct CommandChangeMana final : Record<CommandChangeMana, CommandHeroBase> {
  double ChangeValue;
  double CurrentValue;
  bool ChangedByUseSkill;
  RECORD(Hero, ChangeValue, CurrentValue, ChangedByUseSkill);
};

// `Hero` is the attacking enemy.
struct CommandEnemyAttack final : Record<CommandEnemyAttack, CommandHeroBase> {
  bool IsLastAttacker;
  IBattleHero* Target;
  Ref<CommandList> ChainedCommands;
  RECORD(Hero, IsLastAttacker, Target, ChainedCommands);
};

struct CommandHeroDie final : Record<CommandHeroDie, CommandHeroBase> {};

struct CommandHeroResurrect final : Record<CommandHeroResurrect, CommandHeroBase> {};

// Lists all statuses of the hero, and is empty after the hero's death.
struct CommandRefreshStatuses final : Record<CommandRefreshStatuses, CommandHeroBase> {
  List<Ref<IStatus>> Statuses;
  RECORD(Hero, Statuses);
};

// The hero's colour has changed.
struct CommandUpdateElementColor final : Record<CommandUpdateElementColor, CommandHeroBase> {};

}  // namespace Brannick::Core::Battle
