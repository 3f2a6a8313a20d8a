#pragma once

#include <cstdint>
#include <string>

#include "battle/combat/skills/skill_behaviour.h"
#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

struct CommandChangeComboMultiplier final : Record<CommandChangeComboMultiplier, ICommand> {
  std::int32_t ComboNumber;
  double Value;
  RECORD(ComboNumber, Value);
};

struct CommandChangeGoal final : Record<CommandChangeGoal, ICommand> {
  Battle::Goal* Goal;
  std::uint32_t HowManyDecrease;
  RECORD(Goal, HowManyDecrease);
};

struct CommandChangeLeftMoves final : Record<CommandChangeLeftMoves, ICommand> {
  std::int64_t LeftMoves;
  RECORD(LeftMoves);
};

struct CommandChangeMovesCounter final : Record<CommandChangeMovesCounter, ICommand> {
  std::uint64_t MovesCounter;
  RECORD(MovesCounter);
};

struct CommandChangeWave final : Record<CommandChangeWave, ICommand> {
  std::int64_t CurrentWaveNumber;
  std::int64_t MaxWaves;
  EnemiesWave* Wave;
  RECORD(CurrentWaveNumber, MaxWaves, Wave);
};

// Marks the end of an action in the list of recorded events.
struct CommandLast final : Record<CommandLast, ICommand> {};

struct CommandLose final : Record<CommandLose, ICommand> {};

struct CommandWin final : Record<CommandWin, ICommand> {};

// Skills record this in place of CommandDestroyItem if the item is a bomb or is already destroyed.
struct CommandNone final : Record<CommandNone, ICommand> {};

struct CommandSetAutoBattle final : Record<CommandSetAutoBattle, ICommand> {
  std::int32_t UniqueId;
  bool Enable;
  RECORD(UniqueId, Enable);
};

struct CommandSuddenDeath final : Record<CommandSuddenDeath, ICommand> {
  bool AffectAllies;
  bool AffectEnemies;
  RECORD(AffectAllies, AffectEnemies);
};

struct CommandUseSkill final : Record<CommandUseSkill, ICommand> {
  // The targets of one effect, and the recorded events that the effect caused.
  struct SkillData {
    Ref<ISkillBehaviour> SkillBehaviour;
    List<ISkillTarget*> Targets;
    Ref<CommandList> ChainedCommands;
  };

  Ref<ISkill> Skill;
  ISkillCaster* Caster;
  bool IsSilent;
  List<SkillData> SkillsData;
  RECORD(Skill, Caster, IsSilent, SkillsData);
};

struct CommandUsedBattleConsumable final : Record<CommandUsedBattleConsumable, ICommand> {
  BattleConsumableItem* Item;
  std::uint32_t UsageLeft;
  RECORD(Item, UsageLeft);
};

// A message that the scene writes to the log.
struct CommandLog final : Record<CommandLog, ICommand> {
  enum class Level : std::int32_t { Info = 0, Warning = 1, Error = 2 };

  std::string Log;
  Level ImportanceLevel;
  RECORD(Log, ImportanceLevel);
};

// The recorded events of one refill of the board, which the scene plays back all at once.
struct CommandGroupCreateAndMove final : Record<CommandGroupCreateAndMove, ICommand> {
  Ref<CommandList> Commands;
  RECORD(Commands);
};

}  // namespace Brannick::Core::Battle
