#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/animation/tween.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Model {
class EventData;
class EventMilestonesBase;
class QuestMilestone;
}  // namespace Brannick::Model
namespace Platform {
class Label;
}

// The steps of events that are shown as cards.
namespace Brannick::Ui {

class DynamicProgressBar;
class MultiSwitch;
class SmallRewardEntryBehaviour;

struct EventMilestoneData {
  std::shared_ptr<Model::QuestMilestone> Milestone;
  std::shared_ptr<Model::EventData> EventData;
  bool Claimed = false;
  bool Animate = false;  // waits unseen until it is revealed
};
// In their order.
std::vector<std::shared_ptr<EventMilestoneData>> MilestoneCards(
    const std::shared_ptr<Model::EventData>& event, const Model::EventMilestonesBase& track,
    bool animate = false);

class EventMilestoneCollectionSlot : public BasicGridCollectionSlot<EventMilestoneData> {
 public:
  void StartAnimation();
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

  // At run time.
  bool _animate = false;
  Platform::Tween _reveal;
};

// So many heroes of a colour.
class CollectHeroesEventMilestoneCollectionSlot : public EventMilestoneCollectionSlot {
 protected:
  Goal GoalOf(const EventMilestoneData& data) const override;
};

// So many summons.
class SummonEventMilestoneCollectionSlot : public EventMilestoneCollectionSlot {
 protected:
  Goal GoalOf(const EventMilestoneData& data) const override;
};

using CollectHeroesMilestonesCollection = CollectionOf<CollectHeroesEventMilestoneCollectionSlot>;
using SummonMilestonesCollection = CollectionOf<SummonEventMilestoneCollectionSlot>;

}  // namespace Brannick::Ui
