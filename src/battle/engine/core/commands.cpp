#include <type_traits>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"

// The texts of records in logs.
namespace Brannick::Core::Battle {

namespace {

void AppendValue(std::string& text, const CommandRefreshColorItemIcons::Group& group);
void AppendValue(std::string& text, const Invoker& invoker);

template <typename T>
void AppendValue(std::string& text, const T& value) {
  if constexpr (std::is_same_v<T, bool>) {
    text += value ? "true" : "false";
  } else if constexpr (std::is_same_v<T, std::string>) {
    text += value;
  } else if constexpr (std::is_arithmetic_v<T>) {
    text += std::to_string(value);
  } else if constexpr (Base::NamedEnum<T>) {
    text += Base::EnumText(value);
  } else if constexpr (std::is_enum_v<T>) {
    text += std::to_string(static_cast<std::int64_t>(value));
  } else if constexpr (requires { value.ToString(); }) {
    text += value.ToString();
  } else if constexpr (requires { value->ToString(); }) {
    text += value ? value->ToString() : "none";
  } else if constexpr (requires { value->Class(); }) {
    text += value ? value->Class().name : "none";
  } else if constexpr (requires { value.has_value(); }) {
    if (value) {
      AppendValue(text, *value);
    } else {
      text += "none";
    }
  } else if constexpr (requires { value.size(); }) {
    text += '[';
    for (const auto& each : value) {
      if (text.back() != '[') text += ", ";
      AppendValue(text, each);
    }
    text += ']';
  } else {
    text += value ? "set" : "none";
  }
}

void AppendValue(std::string& text, const CommandRefreshColorItemIcons::Group& group) {
  AppendValue(text, group.ColorItems);
  text += " icon ";
  AppendValue(text, group.BombIconType);
}

void AppendValue(std::string& text, const Invoker& invoker) {
  if (ISkillCaster* const caster = invoker.Caster()) {
    text += caster->ToString();
  } else if (invoker.Status()) {
    AppendValue(text, invoker.Status());
  } else if (invoker.Behaviour()) {
    AppendValue(text, invoker.Behaviour());
  } else {
    text += "battle";
  }
}

template <typename T>
void AppendField(std::string& text, std::string_view name, const T& value) {
  text += ' ';
  text += name;
  text += ':';
  AppendValue(text, value);
}

// Stand around each chained record until the whole text is there and its lines are moved in once.
constexpr char kChainedRecord = '\1';
constexpr char kChainedRecordEnd = '\2';

void AppendRecord(std::string& text, const ICommand& command) {
  text += command.Class().name;
  command.AppendFields(text);
}

void AppendField(std::string& text, std::string_view, const Ref<CommandList>& chained) {
  for (const Ref<ICommand>& command : *chained) {
    text += kChainedRecord;
    AppendRecord(text, *command);
    text += kChainedRecordEnd;
  }
}

// Chained records get lines of their own, further in.
std::string MoveChainedRecordsIn(std::string_view marked) {
  std::string text;
  text.reserve(marked.size());
  std::size_t depth = 0;
  for (const char letter : marked) {
    if (letter == kChainedRecordEnd) {
      --depth;
      continue;
    }
    const bool isChained = letter == kChainedRecord;
    if (isChained) ++depth;
    text += isChained ? '\n' : letter;
    if (text.back() == '\n') text.append(2 * depth, ' ');
  }
  return text;
}

void AppendField(std::string& text, std::string_view,
                 const List<CommandUseSkill::SkillData>& skillsData) {
  for (const CommandUseSkill::SkillData& data : skillsData) {
    AppendField(text, "SkillBehaviour", data.SkillBehaviour);
    AppendField(text, "Targets", data.Targets.size());
    AppendField(text, "ChainedCommands", data.ChainedCommands);
  }
}

}  // namespace

std::string ICommand::ToString() const {
  std::string marked;
  AppendRecord(marked, *this);
  return MoveChainedRecordsIn(marked);
}

template <typename T>
void CommandItemBase<T>::AppendFields(std::string& text) const {
  AppendField(text, "Items", _items);
}

template <typename T>
void ICommandItemMove<T>::AppendFields(std::string& text) const {
  CommandItemBase<T>::AppendFields(text);
  AppendField(text, "EndPosition", _endPosition);
}

template class CommandItemBase<IItem>;
template class CommandItemBase<ColorItem>;
template class CommandItemBase<BombBase>;
template class ICommandItemMove<IItem>;
template class ICommandItemMove<ColorItem>;
template class ICommandItemMove<BombBase>;

void CommandHeroBase::AppendFields(std::string& text) const {
  AppendField(text, "Hero", _hero);
}

void CommandChangeComboMultiplier::AppendFields(std::string& text) const {
  AppendField(text, "ComboNumber", _comboNumber);
  AppendField(text, "Value", _value);
}

void CommandChangeGoal::AppendFields(std::string& text) const {
  AppendField(text, "Goal", _goal);
  AppendField(text, "HowManyDecrease", _howManyDecrease);
}

void CommandChangeLeftMoves::AppendFields(std::string& text) const {
  AppendField(text, "LeftMoves", _leftMoves);
}

void CommandChangeMovesCounter::AppendFields(std::string& text) const {
  AppendField(text, "MovesCounter", _movesCounter);
}

void CommandChangeWave::AppendFields(std::string& text) const {
  AppendField(text, "CurrentWaveNumber", _currentWaveNumber);
  AppendField(text, "MaxWaves", _maxWaves);
  AppendField(text, "Wave", _wave);
}

void CommandSetAutoBattle::AppendFields(std::string& text) const {
  AppendField(text, "UniqueId", _uniqueId);
  AppendField(text, "Enable", _enable);
}

void CommandSuddenDeath::AppendFields(std::string& text) const {
  AppendField(text, "AffectEnemies", _affectEnemies);
  AppendField(text, "AffectAllies", _affectAllies);
}

void CommandUseSkill::AppendFields(std::string& text) const {
  AppendField(text, "Skill", _skill);
  AppendField(text, "Caster", _caster);
  AppendField(text, "SkillsData", _skillsData);
  AppendField(text, "IsSilent", _isSilent);
}

void CommandUsedBattleConsumable::AppendFields(std::string& text) const {
  AppendField(text, "Item", _item);
  AppendField(text, "UsageLeft", _usageLeft);
}

void CommandLog::AppendFields(std::string& text) const {
  AppendField(text, "Log", _log);
  AppendField(text, "ImportanceLevel", _importanceLevel);
}

void CommandGroupCreateAndMove::AppendFields(std::string& text) const {
  AppendField(text, "Commands", _commands);
}

void CommandPlayerAttack::AppendFields(std::string& text) const {
  AppendField(text, "Position", _position);
  AppendField(text, "Color", _color);
  AppendField(text, "Target", _target);
  AppendField(text, "ChainedCommands", _chainedCommands);
}

void CommandPlayerAttackBlockedByItem::AppendFields(std::string& text) const {
  AppendField(text, "ProjectileStartingPosition", _projectileStartingPosition);
  AppendField(text, "Color", _color);
  AppendField(text, "TargetPosition", _targetPosition);
  AppendField(text, "ChainedCommands", _chainedCommands);
}

void CommandDestroyItem::AppendFields(std::string& text) const {
  CommandItemBase<IItem>::AppendFields(text);
  AppendField(text, "Position", _position);
  AppendField(text, "ChainedCommands", _chainedCommands);
}

void CommandRotateDiodeBomb::AppendFields(std::string& text) const {
  AppendField(text, "IsBlockingAnimation", _isBlockingAnimation);
  CommandDestroyItem::AppendFields(text);
}

void CommandCreateItem::AppendFields(std::string& text) const {
  CommandItemBase<IItem>::AppendFields(text);
  AppendField(text, "Position", _position);
  AppendField(text, "NeedMoveAnimation", _needMoveAnimation);
  AppendField(text, "InstantShow", _instantShow);
}

void CommandImpulseItem::AppendFields(std::string& text) const {
  CommandItemBase<IItem>::AppendFields(text);
  AppendField(text, "ImpulsePoint", _impulsePoint);
  AppendField(text, "Type", _type);
}

void CommandMatchColorItems::AppendFields(std::string& text) const {
  ICommandItemMove<ColorItem>::AppendFields(text);
  AppendField(text, "Color", _color);
}

void CommandRefreshColorItemIcons::AppendFields(std::string& text) const {
  CommandItemBase<ColorItem>::AppendFields(text);
  AppendField(text, "Groups", Groups());
}

void CommandRemoveItem::AppendFields(std::string& text) const {
  CommandItemBase<IItem>::AppendFields(text);
  AppendField(text, "Position", _position);
}

void CommandWrongClickOnGrid::AppendFields(std::string& text) const {
  CommandItemBase<IItem>::AppendFields(text);
  AppendField(text, "Position", _position);
}

void CommandCanUseSkill::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "CanUseSkill", _canUseSkill);
}

void CommandChangeAccuracy::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
}

void CommandChangeAttackPower::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ColorChange", _colorChange);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
}

void CommandChangeAttackRate::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
}

void CommandChangeCriticalChance::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
}

void CommandChangeDefensePower::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ColorChange", _colorChange);
  AppendField(text, "SkillChange", _skillChange);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
}

void CommandChangeHealth::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ChangeHealthType", _changeHealthType);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
  AppendField(text, "Invoker", _invoker);
}

void CommandChangeMana::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "ChangeValue", _changeValue);
  AppendField(text, "CurrentValue", _currentValue);
  AppendField(text, "ChangedByUseSkill", _changedByUseSkill);
}

void CommandEnemyAttack::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "Target", _target);
  AppendField(text, "IsLastAttacker", _isLastAttacker);
  AppendField(text, "ChainedCommands", _chainedCommands);
}

void CommandRefreshStatuses::AppendFields(std::string& text) const {
  CommandHeroBase::AppendFields(text);
  AppendField(text, "Statuses", _statuses);
}

}  // namespace Brannick::Core::Battle
