#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "model/actions/player_actions.h"
#include "model/events/event_data.h"
#include "model/events/milestones.h"

namespace Brannick::Model {

// The track of rewards of one event.
class EventMilestonesBase : public EventDataComponent {
 public:
  using List = QuestMilestones::List;

  const List& Milestones() const;
  bool AllMilestonesCollected() const;

 protected:
  using Test = std::function<bool(const Tables::StaticMilestoneEntity&)>;

  using EventDataComponent::EventDataComponent;

  // Whether the player can claim any of those that pass the test.
  bool IsAnyReadyToClaim(const Test& isReached) const;
  // Claims all of them. When there is none nothing is sent, and nobody is told.
  void Claim(ServiceLocator& services, const Test& isReached, AnswerHandler onFinish) const;

 private:
  mutable List _milestones;
  mutable uint32_t _version = 0;  // of all milestones, when these were taken from them
};

// Its steps take a score.
class EventMilestonesData final : public EventMilestonesBase {
 public:
  explicit EventMilestonesData(EventSource event) : EventMilestonesBase(std::move(event)) {}

  // The next goal and so many after it; the last one of all when everything is reached.
  List GetClosestMilestones(uint64_t score, int32_t offset) const;
  // The score of that goal; 1 without steps.
  uint32_t NextGoal(uint64_t score) const;
  // Up to the score at which the ranking opens, and so many after that.
  List GetMilestonesBeforeLock(int32_t offset) const;
  uint32_t LastMilestoneCollectedPoints() const;

  bool IsAnyMilestoneReadyToClaim(uint64_t score) const;
  void ClaimAll(ServiceLocator& services, uint64_t score, AnswerHandler onFinish) const;
};

// Each of its steps takes so many new heroes of a kind, and has a score of its own.
class CollectHeroesEventMilestonesData final : public EventMilestonesBase {
 public:
  explicit CollectHeroesEventMilestonesData(EventSource event)
      : EventMilestonesBase(std::move(event)) {}

  // These begin with step 1.
  Tables::Vector<uint8_t> RequiredAmount() const { return _event.Row.CollectHeroAmount(); }
  Tables::Vector<uint8_t> RequiredStars() const { return _event.Row.CollectHeroStars(); }
  Tables::Vector<Tables::HeroColor> RequiredColors() const { return _event.Row.CollectHeroColor(); }
  // 0, and red, for a step that has nothing set.
  uint8_t GetRequiredAmountForMilestone(uint8_t milestoneNo) const;
  uint8_t GetRequiredStarsForMilestone(uint8_t milestoneNo) const;
  Tables::HeroColor GetRequiredColorForMilestone(uint8_t milestoneNo) const;

  bool IsAnyMilestoneReadyToClaim() const;
  void ClaimAll(ServiceLocator& services, AnswerHandler onFinish) const;

 private:
  Test IsReached() const;
};

}  // namespace Brannick::Model
