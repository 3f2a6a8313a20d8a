#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "battle/combat/skills/skill_behaviour.h"
#include "battle/combat/skills/skill_interface.h"
#include "battle/engine/core/command.h"

namespace Brannick::Core::Battle {

class CommandChangeComboMultiplier final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandChangeComboMultiplier", &ICommand::kClass};

  CommandChangeComboMultiplier(std::uint64_t commandId, std::int32_t comboNumber, double value)
      : ICommand(commandId), _comboNumber(comboNumber), _value(value) {}

  std::int32_t ComboNumber() const { return _comboNumber; }
  double Value() const { return _value; }
  void AppendFields(std::string& text) const override;

 private:
  std::int32_t _comboNumber;
  double _value;
};

class CommandChangeGoal final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandChangeGoal", &ICommand::kClass};

  CommandChangeGoal(std::uint64_t commandId, IGoal* goal, std::uint32_t howManyDecrease)
      : ICommand(commandId), _goal(goal), _howManyDecrease(howManyDecrease) {}

  IGoal* Goal() const { return _goal; }
  std::uint32_t HowManyDecrease() const { return _howManyDecrease; }
  void AppendFields(std::string& text) const override;

 private:
  IGoal* _goal;
  std::uint32_t _howManyDecrease;
};

class CommandChangeLeftMoves final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandChangeLeftMoves", &ICommand::kClass};

  CommandChangeLeftMoves(std::uint64_t commandId, std::int64_t leftMoves)
      : ICommand(commandId), _leftMoves(leftMoves) {}

  std::int64_t LeftMoves() const { return _leftMoves; }
  void AppendFields(std::string& text) const override;

 private:
  std::int64_t _leftMoves;
};

class CommandChangeMovesCounter final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandChangeMovesCounter", &ICommand::kClass};

  CommandChangeMovesCounter(std::uint64_t commandId, std::uint64_t movesCounter)
      : ICommand(commandId), _movesCounter(movesCounter) {}

  std::uint64_t MovesCounter() const { return _movesCounter; }
  void AppendFields(std::string& text) const override;

 private:
  std::uint64_t _movesCounter;
};

class CommandChangeWave final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandChangeWave", &ICommand::kClass};

  CommandChangeWave(std::uint64_t commandId, std::int64_t currentWaveNumber, std::int64_t maxWaves,
                    IEnemiesWave* wave)
      : ICommand(commandId),
        _currentWaveNumber(currentWaveNumber),
        _maxWaves(maxWaves),
        _wave(wave) {}

  std::int64_t CurrentWaveNumber() const { return _currentWaveNumber; }
  std::int64_t MaxWaves() const { return _maxWaves; }
  IEnemiesWave* Wave() const { return _wave; }
  void AppendFields(std::string& text) const override;

 private:
  std::int64_t _currentWaveNumber;
  std::int64_t _maxWaves;
  IEnemiesWave* _wave;
};

// Closes the list of an action.
class CommandLast final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandLast", &ICommand::kClass};

  explicit CommandLast(std::uint64_t commandId) : ICommand(commandId) {}

  void AppendFields(std::string&) const override {}
};

class CommandLose final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandLose", &ICommand::kClass};

  explicit CommandLose(std::uint64_t commandId) : ICommand(commandId) {}

  void AppendFields(std::string&) const override {}
};

class CommandWin final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandWin", &ICommand::kClass};

  explicit CommandWin(std::uint64_t commandId) : ICommand(commandId) {}

  void AppendFields(std::string&) const override {}
};

// Stands for nothing.
class CommandNone final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandNone", &ICommand::kClass};

  explicit CommandNone(std::uint64_t commandId) : ICommand(commandId) {}

  void AppendFields(std::string&) const override {}
};

class CommandSetAutoBattle final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandSetAutoBattle", &ICommand::kClass};

  CommandSetAutoBattle(std::uint64_t commandId, std::int32_t uniqueId, bool enable)
      : ICommand(commandId), _uniqueId(uniqueId), _enable(enable) {}

  std::int32_t UniqueId() const { return _uniqueId; }
  bool Enable() const { return _enable; }
  void AppendFields(std::string& text) const override;

 private:
  std::int32_t _uniqueId;
  bool _enable;
};

class CommandSuddenDeath final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandSuddenDeath", &ICommand::kClass};

  CommandSuddenDeath(std::uint64_t commandId, bool affectAllies, bool affectEnemies)
      : ICommand(commandId), _affectEnemies(affectEnemies), _affectAllies(affectAllies) {}

  bool AffectEnemies() const { return _affectEnemies; }
  bool AffectAllies() const { return _affectAllies; }
  void AppendFields(std::string& text) const override;

 private:
  bool _affectEnemies;
  bool _affectAllies;
};

class CommandUseSkill final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandUseSkill", &ICommand::kClass};

  // What one effect did.
  struct SkillData {
    Ref<ISkillBehaviour> SkillBehaviour;
    List<ISkillTarget*> Targets;
    Ref<CommandList> ChainedCommands;
  };

  CommandUseSkill(std::uint64_t commandId, Ref<ISkill> skill, ISkillCaster* caster,
                  List<SkillData> skillsData, bool isSilent)
      : ICommand(commandId),
        _skill(std::move(skill)),
        _caster(caster),
        _skillsData(std::move(skillsData)),
        _isSilent(isSilent) {}

  ISkill* Skill() const { return _skill.get(); }
  ISkillCaster* Caster() const { return _caster; }
  const List<SkillData>& SkillsData() const { return _skillsData; }
  List<const CommandList*> ChainedLists() const override {
    List<const CommandList*> lists;
    for (const SkillData& data : _skillsData)
      lists.push_back(data.ChainedCommands.get());
    return lists;
  }
  bool IsSilent() const { return _isSilent; }
  void AppendFields(std::string& text) const override;

 private:
  Ref<ISkill> _skill;
  ISkillCaster* _caster;
  List<SkillData> _skillsData;
  bool _isSilent;
};

class CommandUsedBattleConsumable final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandUsedBattleConsumable", &ICommand::kClass};

  CommandUsedBattleConsumable(std::uint64_t commandId, IBattleConsumableItem* item,
                              std::uint32_t usageLeft)
      : ICommand(commandId), _item(item), _usageLeft(usageLeft) {}

  IBattleConsumableItem* Item() const { return _item; }
  std::uint32_t UsageLeft() const { return _usageLeft; }
  void AppendFields(std::string& text) const override;

 private:
  IBattleConsumableItem* _item;
  std::uint32_t _usageLeft;
};

// For the debug view of the scene; it has no id.
class CommandLog final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandLog", &ICommand::kClass};

  enum class Level : std::int32_t { Info = 0, Warning = 1, Error = 2 };

  CommandLog(std::string log, Level importanceLevel)
      : ICommand(0), _log(std::move(log)), _importanceLevel(importanceLevel) {}

  const std::string& Log() const { return _log; }
  Level ImportanceLevel() const { return _importanceLevel; }
  void AppendFields(std::string& text) const override;

 private:
  std::string _log;
  Level _importanceLevel;
};

// The records of one refill, played together.
class CommandGroupCreateAndMove final : public ICommand {
 public:
  static constexpr ClassDescription kClass{"CommandGroupCreateAndMove", &ICommand::kClass};

  CommandGroupCreateAndMove(std::uint64_t commandId, Ref<CommandList> commands)
      : ICommand(commandId), _commands(std::move(commands)) {}

  CommandList& Commands() const { return *_commands; }
  List<const CommandList*> ChainedLists() const override { return {_commands.get()}; }
  void AppendFields(std::string& text) const override;

 private:
  Ref<CommandList> _commands;
};

}  // namespace Brannick::Core::Battle
