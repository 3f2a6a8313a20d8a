#include <type_traits>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/controllers/consumables.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/grid_commands.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/core/item_commands.h"

// Converts records to text for logs.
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

// These two characters mark the beginning and end of each chained record in a text.
// IndentChainedRecords replaces them with line breaks and indentation.
constexpr char kChainedRecord = '\1';
constexpr char kChainedRecordEnd = '\2';

void AppendRecord(std::string& text, const ICommand& command) {
  text += command.Class().name;
  command.AppendFields(text);
}

void AppendChained(std::string& text, const CommandList& chained) {
  for (const Ref<ICommand>& command : chained) {
    text += kChainedRecord;
    AppendRecord(text, *command);
    text += kChainedRecordEnd;
  }
}

// Puts each chained record (an event that belongs to another one) on its own, indented line.
std::string IndentChainedRecords(std::string_view marked) {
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

}  // namespace

std::string ICommand::ToString() const {
  std::string marked;
  AppendRecord(marked, *this);
  return IndentChainedRecords(marked);
}

template <typename T>
void AppendField(std::string& text, std::string_view name, const T& value) {
  if constexpr (std::is_same_v<T, Ref<CommandList>>) {
    AppendChained(text, *value);
  } else if constexpr (std::is_same_v<T, List<CommandUseSkill::SkillData>>) {
    for (const CommandUseSkill::SkillData& data : value) {
      AppendField(text, "SkillBehaviour", data.SkillBehaviour);
      AppendField(text, "Targets", data.Targets.size());
      AppendChained(text, *data.ChainedCommands);
    }
  } else {
    text += ' ';
    text += name;
    text += ':';
    AppendValue(text, value);
  }
}

// Every type of field needs a line here. Otherwise, records with such a field cause a linker error.
template void AppendField(std::string&, std::string_view, const bool&);
template void AppendField(std::string&, std::string_view, const std::int32_t&);
template void AppendField(std::string&, std::string_view, const std::uint32_t&);
template void AppendField(std::string&, std::string_view, const std::int64_t&);
template void AppendField(std::string&, std::string_view, const std::uint64_t&);
template void AppendField(std::string&, std::string_view, const double&);
template void AppendField(std::string&, std::string_view, const std::string&);
template void AppendField(std::string&, std::string_view, const ChangeHealthType&);
template void AppendField(std::string&, std::string_view, const CommandLog::Level&);
template void AppendField(std::string&, std::string_view, const ElementColor&);
template void AppendField(std::string&, std::string_view, const std::optional<ElementColor>&);
template void AppendField(std::string&, std::string_view, const ImpulseType&);
template void AppendField(std::string&, std::string_view, const Point2Int&);
template void AppendField(std::string&, std::string_view, const Invoker&);
template void AppendField(std::string&, std::string_view, IBattleHero* const&);
template void AppendField(std::string&, std::string_view, IBattleEnemyHero* const&);
template void AppendField(std::string&, std::string_view, ISkillCaster* const&);
template void AppendField(std::string&, std::string_view, BattleConsumableItem* const&);
template void AppendField(std::string&, std::string_view, EnemiesWave* const&);
template void AppendField(std::string&, std::string_view, Goal* const&);
template void AppendField(std::string&, std::string_view, const Ref<ISkill>&);
template void AppendField(std::string&, std::string_view, const Ref<CommandList>&);
template void AppendField(std::string&, std::string_view, const List<Ref<IStatus>>&);
template void AppendField(std::string&, std::string_view, const List<CommandUseSkill::SkillData>&);
template void AppendField(std::string&, std::string_view, const RecordedItems<ItemBase>&);
template void AppendField(std::string&, std::string_view, const RecordedItems<ColorItem>&);
template void AppendField(std::string&, std::string_view, const RecordedItems<BombBase>&);
template void AppendField(std::string&, std::string_view,
                          const List<CommandRefreshColorItemIcons::Group>&);

}  // namespace Brannick::Core::Battle
