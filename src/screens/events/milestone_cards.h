#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Model {
class CollectHeroesEventData;
class QuestMilestone;
class SummonEventData;
}  // namespace Brannick::Model
namespace Platform {
class Label;
}

// Cards for the milestones of events.
namespace Brannick::Ui {

class DynamicProgressBar;
class MultiSwitch;
class SmallRewardEntryBehaviour;

struct EventMilestoneData {
  explicit EventMilestoneData(std::shared_ptr<Model::QuestMilestone> milestone);
  virtual ~EventMilestoneData() = default;

  std::shared_ptr<Model::QuestMilestone> Milestone;
  bool Claimed;
};

struct CollectHeroesEventMilestoneData : EventMilestoneData {
  using Event = std::shared_ptr<Model::CollectHeroesEventData>;
  CollectHeroesEventMilestoneData(std::shared_ptr<Model::QuestMilestone> milestone, Event event)
      : EventMilestoneData(std::move(milestone)), EventData(std::move(event)) {}

  Event EventData;
};

struct SummonEventMilestoneData : EventMilestoneData {
  using Event = std::shared_ptr<Model::SummonEventData>;
  SummonEventMilestoneData(std::shared_ptr<Model::QuestMilestone> milestone, Event event,
                           bool animate)
      : EventMilestoneData(std::move(milestone)), EventData(std::move(event)), Animate(animate) {}

  Event EventData;
  bool Animate;  // if true, the card is hidden until StartAnimation reveals it
};

class EventMilestoneCollectionSlot : public BasicGridCollectionSlot<EventMilestoneData> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  struct Goal {
    std::string Description;
    uint64_t Reached = 0;
    uint32_t Required = 0;
  };
  virtual Goal GoalOf(const EventMilestoneData& data) const = 0;
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  Platform::Handle<Platform::Label> _description;
  Platform::Handle<Platform::Label> _progressLabel;
  Platform::Handle<DynamicProgressBar> _progress;
  std::vector<Platform::Handle<SmallRewardEntryBehaviour>> _rewards;
  Platform::Handle<MultiSwitch> _claimed;
};

// The card of a milestone that requires a number of heroes of one element.
class CollectHeroesEventMilestoneCollectionSlot : public EventMilestoneCollectionSlot {
 protected:
  Goal GoalOf(const EventMilestoneData& data) const override;
};

// The card of a milestone that requires a number of summons.
class SummonEventMilestoneCollectionSlot : public EventMilestoneCollectionSlot {
 public:
  static constexpr std::string_view DESCRIPTION_SINGLE_SUMMON_TAG = "T_EVENT_SUMMON_DESC_SINGLE";
  static constexpr std::string_view DESCRIPTION_MULTI_SUMMON_TAG = "T_EVENT_SUMMON_DESC_MULTI";

  // Reveals the card if it is still hidden.
  void StartAnimation();

 protected:
  Goal GoalOf(const EventMilestoneData& data) const override;
  void SetupItem(const ConfigPointer& config, const ItemPointer& item) override;

 private:
  // Set at run time, not by layouts.
  bool _animate = false;
  Platform::Tween _reveal;
};

template <class Slot>
using EventMilestonesCollection = CollectionOf<Slot>;

}  // namespace Brannick::Ui
