#pragma once

#include <memory>
#include <vector>

#include "app/contract/scene_object.h"
#include "framework/core/events/weak_event.h"
#include "platform/frame/routine.h"
#include "platform/scene/handle.h"
#include "ui/toolkit/lists/grid_collection.h"

namespace Brannick::Model {
class EventMilestonesData;
class PlayerEvent;
}  // namespace Brannick::Model
namespace Ostrel::Vantic {
class OstrelImage;
}
namespace Platform {
class Graphic;
class Label;
}  // namespace Platform

namespace Brannick::Ui {

class CollectBadge;
class EventScoreImageGetter;
class GenericTimerBehaviour;
class MultiSwitch;
class ProgressBar;

// An event on the home tab. It leads to the event's screen, or to its welcome as long as the player
// doesn't take part.
class EventHomeCardBehaviour : public SceneObject {
 public:
  void Setup(const std::shared_ptr<Model::PlayerEvent>& event);
  void OnClick();

  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;

 private:
  void Refresh() const;
  void OpenEventPanel() const;

  Platform::Handle<MultiSwitch> _switch;  // on as long as it runs
  Platform::Handle<GenericTimerBehaviour> _timer;
  Platform::Handle<Ostrel::Vantic::OstrelImage> _banner;
  Platform::Handle<Platform::Label> _name;
  Platform::Handle<MultiSwitch> _progressSwitch;  // on if it has milestones
  Platform::Handle<ProgressBar> _progressBar;
  Platform::Handle<Platform::Graphic> _progressBarColor;
  Platform::Handle<Platform::Label> _label;
  Platform::Handle<EventScoreImageGetter> _score;
  Platform::Handle<MultiSwitch> _allMilestoneCollected;
  Platform::Handle<CollectBadge> _badge;

  // At run time.
  std::shared_ptr<Model::PlayerEvent> _playerEvent;
  std::shared_ptr<Model::EventMilestonesData> _milestonesData;
};

class EventGridCollectionSlot : public BasicGridCollectionSlot<Model::PlayerEvent> {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void SetupItem(const ConfigPointer& config, const ItemPointer& event) override;

 private:
  Platform::Handle<EventHomeCardBehaviour> _slot;
};
using EventGridCollection = ShortCollectionOf<EventGridCollectionSlot>;

// The running events. Asks the server for those that it hasn't told yet, once for each.
class EventsSectionBehaviour : public SceneObject {
 public:
  struct EventsSectionUpdatedEventArgs : Ostrel::Core::EventArgs {
    explicit EventsSectionUpdatedEventArgs(int32_t eventsCount) : EventsCount(eventsCount) {}
    int32_t EventsCount;
  };

  int32_t EventsCount() const { return _eventsCount; }
  void Describe(Platform::Fields& fields) override;

  Ostrel::Core::BevitorWeakEvent<EventsSectionUpdatedEventArgs> EventsSectionUpdatedEvent;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Setup();
  void UpdateEvents();
  Platform::Routine WatchClock();

  Platform::Handle<EventGridCollection> _grid;

  // At run time.
  int32_t _eventsCount = 0;
  bool _waitingForResponse = false;
  std::vector<uint64_t> _askedFor;
};

// The events stand in two columns, of which the second one begins with the third event.
class EventsColumns : public SceneObject {
 public:
  void Describe(Platform::Fields& fields) override;

 protected:
  void CustomAwake() override;
  void CustomOnEnable() override;

 private:
  void Show(int32_t eventsCount) const;

  Platform::Handle<EventsSectionBehaviour> _events;
  Platform::Handle<TemplateSpawnerHelper> _spawner;
  Platform::Handle<MultiSwitch> _leftColumn;
  Platform::Handle<MultiSwitch> _rightColumn;
};

}  // namespace Brannick::Ui
