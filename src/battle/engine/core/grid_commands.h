#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "battle/engine/core/command.h"
#include "battle/engine/core/element_color.h"
#include "battle/engine/core/point2int.h"

namespace Brannick::Core::Battle {

// A record about the grid.
class ICommandGrid : public ICommand {
 public:
  static constexpr ClassDescription kClass{"ICommandGrid", &ICommand::kClass};

 protected:
  using ICommand::ICommand;
};

class CommandStartGridActions final : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandStartGridActions", &ICommandGrid::kClass};

  explicit CommandStartGridActions(std::uint64_t commandId) : ICommandGrid(commandId) {}

  void AppendFields(std::string&) const override {}
};

class CommandGridGravity final : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandGridGravity", &ICommandGrid::kClass};

  explicit CommandGridGravity(std::uint64_t commandId) : ICommandGrid(commandId) {}

  void AppendFields(std::string&) const override {}
};

class CommandEndGridActions final : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandEndGridActions", &ICommandGrid::kClass};

  explicit CommandEndGridActions(std::uint64_t commandId) : ICommandGrid(commandId) {}

  void AppendFields(std::string&) const override {}
};

// A projectile; without a target when no enemy stands there.
class CommandPlayerAttack final : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandPlayerAttack", &ICommandGrid::kClass};

  CommandPlayerAttack(std::uint64_t commandId, Point2Int position, ElementColor color,
                      IBattleEnemyHero* target, Ref<CommandList> chainedCommands)
      : ICommandGrid(commandId),
        _position(position),
        _color(color),
        _target(target),
        _chainedCommands(std::move(chainedCommands)) {}

  Point2Int Position() const { return _position; }
  ElementColor Color() const { return _color; }
  IBattleEnemyHero* Target() const { return _target; }
  CommandList& ChainedCommands() const { return *_chainedCommands; }
  List<const CommandList*> ChainedLists() const override { return {_chainedCommands.get()}; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _position;
  ElementColor _color;
  IBattleEnemyHero* _target;
  Ref<CommandList> _chainedCommands;
};

class CommandPlayerAttackBlockedByItem final : public ICommandGrid {
 public:
  static constexpr ClassDescription kClass{"CommandPlayerAttackBlockedByItem",
                                           &ICommandGrid::kClass};

  CommandPlayerAttackBlockedByItem(std::uint64_t commandId, Point2Int projectileStartingPosition,
                                   ElementColor color, Point2Int targetPosition,
                                   Ref<CommandList> chainedCommands)
      : ICommandGrid(commandId),
        _projectileStartingPosition(projectileStartingPosition),
        _color(color),
        _targetPosition(targetPosition),
        _chainedCommands(std::move(chainedCommands)) {}

  Point2Int ProjectileStartingPosition() const { return _projectileStartingPosition; }
  ElementColor Color() const { return _color; }
  Point2Int TargetPosition() const { return _targetPosition; }
  CommandList& ChainedCommands() const { return *_chainedCommands; }
  List<const CommandList*> ChainedLists() const override { return {_chainedCommands.get()}; }
  void AppendFields(std::string& text) const override;

 private:
  Point2Int _projectileStartingPosition;
  ElementColor _color;
  Point2Int _targetPosition;
  Ref<CommandList> _chainedCommands;
};

}  // namespace Brannick::Core::Battle
