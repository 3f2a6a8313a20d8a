#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/events/event_data.h"
#include "model/events/milestones.h"

namespace Brannick::Model {

// The milestones of one event.
class EventMilestonesBase : public EventDataComponent {
 public:
  using List = QuestMilestones::List;

  const List& Milestones() const;
  bool AllMilestonesCollected() const;

 protected:
  using Test = std::function<bool(const Tables::StaticMilestoneEntity&)>;

  using EventDataComponent::EventDataComponent;

  // Whether any unclaimed milestone passes the test.
  bool IsAnyReadyToClaim(const Test& isReached) const;
  // Claims all unclaimed milestones that pass the test. If there are none, sends no request and
  // doesn't call `onFinish`.
  void Claim(ServiceLocator& services, const Test& isReached, AnswerHandler onFinish) const;

 private:
  mutable List _milestones;
  mutable uint32_t _version = 0;  // version of QuestMilestones from which the list was made
};

// Milestones that need a certain score.
class EventMilestonesData final : public EventMilestonesBase {
 public:
  explicit EventMilestonesData(EventSource event) : EventMilestonesBase(std::move(event)) {}

  // Returns the next milestone and `offset` more. If all are reached, returns the last one.
  List GetClosestMilestones(uint64_t score, int32_t offset) const;
  // The score of the next milestone, or 1 if there are no milestones.
  uint32_t NextGoal(uint64_t score) const;
  // Returns the milestones up to the score that unlocks the ranking, and `offset` more.
  List GetMilestonesBeforeLock(int32_t offset) const;
  uint32_t LastMilestoneCollectedPoints() const;

  bool IsAnyMilestoneReadyToClaim(uint64_t score) const;
  void ClaimAll(ServiceLocator& services, uint64_t score, AnswerHandler onFinish) const;
};

// Milestones for collecting new heroes. Each milestone sets the number, colour and stars of the
// heroes that it needs, and counts them separately.
class CollectHeroesEventMilestonesData final : public EventMilestonesBase {
 public:
  explicit CollectHeroesEventMilestonesData(EventSource event)
      : EventMilestonesBase(std::move(event)) {}

  // The first element belongs to milestone 1.
  Tables::Vector<uint8_t> RequiredAmount() const { return _event.Row.CollectHeroAmount(); }
  Tables::Vector<uint8_t> RequiredStars() const { return _event.Row.CollectHeroStars(); }
  Tables::Vector<Tables::HeroColor> RequiredColors() const { return _event.Row.CollectHeroColor(); }
  // The next three functions return 0, or the colour Red, if the event sets no value for the
  // milestone.
  uint8_t GetRequiredAmountForMilestone(uint8_t milestoneNo) const;
  uint8_t GetRequiredStarsForMilestone(uint8_t milestoneNo) const;
  Tables::HeroColor GetRequiredColorForMilestone(uint8_t milestoneNo) const;

  bool IsAnyMilestoneReadyToClaim() const;
  void ClaimAll(ServiceLocator& services, AnswerHandler onFinish) const;

 private:
  Test IsReached() const;
};

}  // namespace Brannick::Model
