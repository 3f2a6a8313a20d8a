#pragma once

#include <cstdint>
#include <span>
#include <utility>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// A goal of a battle: to kill a number of heroes of some classes, or to destroy a number of some
// items.
class Goal final {
 public:
  // A goal to kill heroes of these classes, or of classes that derive from them.
  Goal(List<const ClassDescription*> types, std::int64_t howMany);
  // A goal to destroy items that are equal to one of these.
  Goal(ItemList items, std::int64_t howMany);

  std::span<const ClassDescription* const> Types() const { return _types; }
  std::span<const Ref<ItemBase>> Items() const { return _items; }
  std::int64_t Current() const { return _current; }  // the number still to be killed or destroyed
  std::int64_t HowMany() const { return _howMany; }
  bool IsTypeGoal() const { return _isTypeGoal; }
  bool IsItemGoal() const { return !_isTypeGoal; }
  void DecreaseGoal(std::uint32_t howMany);
  bool IsGoalReached() const { return _current < 1; }
  bool IsGoalTypeMatch(const ClassDescription& type) const;
  bool IsGoalItemMatch(const ItemBase& item) const;

 private:
  List<const ClassDescription*> _types;
  ItemList _items;
  bool _isTypeGoal;
  std::int64_t _current;
  std::int64_t _howMany;
};

class Goals final {
 public:
  explicit Goals(List<Goal*> goalsList) : _goalsList(std::move(goalsList)) {}

  std::span<Goal* const> GoalsList() const { return _goalsList; }
  bool HasGoals() const { return !_goalsList.empty(); }
  // Counts the deaths that were recorded since the last call.
  void DecreaseGoals(CommandsGatherer& commandsGatherer);
  void DecreaseGoalsWithItemRemoved(CommandsGatherer& commandsGatherer, const ItemBase& item);
  bool AreGoalsReached() const;

 private:
  // Only the first goal that matches is decreased, even if it is already reached.
  void DecreaseGoal(CommandsGatherer& commandsGatherer, const ClassDescription& type,
                    std::uint32_t howMany);
  void DecreaseGoal(CommandsGatherer& commandsGatherer, const ItemBase& item,
                    std::uint32_t howMany);

  List<Goal*> _goalsList;
  std::uint64_t _lastDeath = 0;  // the record id of the last death that was counted
};

}  // namespace Brannick::Core::Battle
