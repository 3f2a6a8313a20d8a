#include "model/events/collect_heroes_event.h"

#include "model/events/events.h"
#include "model/events/events_progress.h"

namespace Brannick::Model {
namespace {

CollectBadgeConfig Badge(Data::DataRoot& dataRoot, CollectHeroesEventMilestonesData& milestones) {
  Ostrel::Core::EventsContainer events;
  events.Subscribe(dataRoot.PlayerMilestones().DataUpdatedEvent, true);
  events.Subscribe(dataRoot.EventsProgressCache().DataUpdatedEvent, true);
  events.Subscribe(dataRoot.EventsCache().DataUpdatedEvent, true);
  return {
      .Events = std::move(events),
      .DoneDelegate = {&milestones, &CollectHeroesEventMilestonesData::IsAnyMilestoneReadyToClaim}};
}

}  // namespace

CollectHeroesEventData::CollectHeroesEventData(const EventSource& event)
    : EventData(event),
      MilestonesData(std::make_shared<CollectHeroesEventMilestonesData>(event)),
      HomeBadgeData(std::make_shared<EventHomeBadgeData>(event, Badge(Root(), *MilestonesData))) {}

}  // namespace Brannick::Model
