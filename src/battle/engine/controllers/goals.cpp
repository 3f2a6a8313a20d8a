#include "battle/engine/controllers/goals.h"

#include <algorithm>

#include "battle/combat/heroes/hero.h"
#include "battle/engine/core/battle_commands.h"
#include "battle/engine/core/commands_gatherer.h"
#include "battle/engine/core/hero_commands.h"
#include "battle/engine/grid/constructor_data.h"
#include "battle/engine/grid/item.h"

namespace Brannick::Core::Battle {

Goal::Goal(List<const ClassDescription*> types, std::int64_t howMany)
    : _types(std::move(types)), _isTypeGoal(true), _current(howMany), _howMany(howMany) {}

Goal::Goal(ItemList items, std::int64_t howMany)
    : _items(std::move(items)), _isTypeGoal(false), _current(howMany), _howMany(howMany) {}

void Goal::DecreaseGoal(std::uint32_t howMany) {
  _current = std::max<std::int64_t>(_current - howMany, 0);
}

bool Goal::IsGoalTypeMatch(const ClassDescription& type) const {
  return std::ranges::any_of(_types, [&](const ClassDescription* each) { return type.Is(*each); });
}

bool Goal::IsGoalItemMatch(const ItemBase& item) const {
  return std::ranges::any_of(_items, [&](const Ref<ItemBase>& each) {
    return ItemEqualityComparer::Equals(each.get(), &item);
  });
}

void Goals::DecreaseGoals(CommandsGatherer& commandsGatherer) {
  List<const CommandHeroDie*> deaths;
  ForEachRecord(commandsGatherer.Commands(), [&](const ICommand& command) {
    const auto* const die = command.As<CommandHeroDie>();
    if (die && die->CommandId() > _lastDeath) deaths.push_back(die);
  });
  for (const CommandHeroDie* const die : deaths) {
    _lastDeath = std::max(_lastDeath, die->CommandId());
    DecreaseGoal(commandsGatherer, die->Hero->Class(), 1);
  }
}

void Goals::DecreaseGoalsWithItemRemoved(CommandsGatherer& commandsGatherer, const ItemBase& item) {
  DecreaseGoal(commandsGatherer, item, 1);
}

bool Goals::AreGoalsReached() const {
  return std::ranges::all_of(_goalsList, [](const Goal* goal) { return goal->IsGoalReached(); });
}

void Goals::DecreaseGoal(CommandsGatherer& commandsGatherer, const ClassDescription& type,
                         std::uint32_t howMany) {
  for (Goal* const goal : _goalsList) {
    if (!goal->IsTypeGoal() || !goal->IsGoalTypeMatch(type)) continue;
    goal->DecreaseGoal(howMany);
    commandsGatherer.Record<CommandChangeGoal>(goal, howMany);
    return;
  }
}

void Goals::DecreaseGoal(CommandsGatherer& commandsGatherer, const ItemBase& item,
                         std::uint32_t howMany) {
  for (Goal* const goal : _goalsList) {
    if (!goal->IsItemGoal() || !goal->IsGoalItemMatch(item)) continue;
    goal->DecreaseGoal(howMany);
    commandsGatherer.Record<CommandChangeGoal>(goal, howMany);
    return;
  }
}

}  // namespace Brannick::Core::Battle
