#pragma once

#include <cstdint>
#include <span>
#include <utility>

#include "battle/engine/core/class_description.h"
#include "battle/engine/core/forward.h"

namespace Brannick::Core::Battle {

// Something to do a number of times: kill heroes of some classes, or destroy some items.
class IGoal {
 public:
  virtual std::span<const ClassDescription* const> Types() const = 0;
  virtual std::span<const Ref<IItem>> Items() const = 0;
  virtual std::int64_t Current() const = 0;  // still to do
  virtual std::int64_t HowMany() const = 0;
  virtual bool IsTypeGoal() const = 0;
  virtual bool IsItemGoal() const = 0;
  virtual void DecreaseGoal(std::uint32_t howMany) = 0;
  virtual bool IsGoalReached() const = 0;
  virtual bool IsGoalTypeMatch(const ClassDescription& type) const = 0;
  virtual bool IsGoalItemMatch(const IItem& item) const = 0;

 protected:
  ~IGoal() = default;
};

class IGoals {
 public:
  virtual std::span<IGoal* const> GoalsList() const = 0;
  virtual bool HasGoals() const = 0;
  virtual void DecreaseGoals(ICommandsGatherer& commandsGatherer) = 0;
  virtual void DecreaseGoalsWithItemRemoved(ICommandsGatherer& commandsGatherer,
                                            const IItem& item) = 0;
  virtual bool AreGoalsReached() const = 0;

 protected:
  ~IGoals() = default;
};

class Goal final : public IGoal {
 public:
  // To kill heroes of these classes, or of classes that derive from them.
  Goal(List<const ClassDescription*> types, std::int64_t howMany);
  // To destroy items like these.
  Goal(ItemList items, std::int64_t howMany);

  std::span<const ClassDescription* const> Types() const override { return _types; }
  std::span<const Ref<IItem>> Items() const override { return _items; }
  std::int64_t Current() const override { return _current; }
  std::int64_t HowMany() const override { return _howMany; }
  bool IsTypeGoal() const override { return _isTypeGoal; }
  bool IsItemGoal() const override { return !_isTypeGoal; }
  void DecreaseGoal(std::uint32_t howMany) override;
  bool IsGoalReached() const override { return _current < 1; }
  bool IsGoalTypeMatch(const ClassDescription& type) const override;
  bool IsGoalItemMatch(const IItem& item) const override;

 private:
  List<const ClassDescription*> _types;
  ItemList _items;
  bool _isTypeGoal;
  std::int64_t _current;
  std::int64_t _howMany;
};

class Goals final : public IGoals {
 public:
  explicit Goals(List<IGoal*> goalsList) : _goalsList(std::move(goalsList)) {}

  std::span<IGoal* const> GoalsList() const override { return _goalsList; }
  bool HasGoals() const override { return !_goalsList.empty(); }
  // Counts the deaths on record since the last call.
  void DecreaseGoals(ICommandsGatherer& commandsGatherer) override;
  void DecreaseGoalsWithItemRemoved(ICommandsGatherer& commandsGatherer,
                                    const IItem& item) override;
  bool AreGoalsReached() const override;

 private:
  // Only the first goal that matches counts, even when it is reached already.
  void DecreaseGoal(ICommandsGatherer& commandsGatherer, const ClassDescription& type,
                    std::uint32_t howMany);
  void DecreaseGoal(ICommandsGatherer& commandsGatherer, const IItem& item, std::uint32_t howMany);

  List<IGoal*> _goalsList;
  std::uint64_t _lastDeath = 0;  // the id of the last death that counted
};

}  // namespace Brannick::Core::Battle
