#pragma once

#include "battle/engine/core/command.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

// The base of the records of events on the grid.
struct ICommandGrid : Record<ICommandGrid, ICommand> {};

struct CommandStartGridActions final : Record<CommandStartGridActions, ICommandGrid> {};

struct CommandGridGravity final : Record<CommandGridGravity, ICommandGrid> {};

struct CommandEndGridActions final : Record<CommandEndGridActions, ICommandGrid> {};

// A projectile. Target is null if there is no enemy to hit.
struct CommandPlayerAttack final : Record<CommandPlayerAttack, ICommandGrid> {
  Point2Int Position;
  ElementColor Color;
  IBattleEnemyHero* Target;
  Ref<CommandList> ChainedCommands;
  RECORD(Position, Color, Target, ChainedCommands);
};

struct CommandPlayerAttackBlockedByItem final
    : Record<CommandPlayerAttackBlockedByItem, ICommandGrid> {
  Point2Int ProjectileStartingPosition;
  ElementColor Color;
  Point2Int TargetPosition;
  Ref<CommandList> ChainedCommands;
  RECORD(ProjectileStartingPosition, Color, TargetPosition, ChainedCommands);
};

}  // namespace Brannick::Core::Battle
