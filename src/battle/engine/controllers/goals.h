#pragma once

#include <cstdint>
#include <span>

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

}  // namespace Brannick::Core::Battle
