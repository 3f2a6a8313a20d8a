/*
 * Creates the milestones and the home badge of an event, and gives the badge a callback that makes
 * its config on demand. Nothing is subscribed during construction, since the badge only stores the
 * callback.
 */
#include "model/events/collect_heroes_event.h"

#include "model/events/events.h"
#include "model/events/events_progress.h"

namespace Brannick::Model {

CollectHeroesEventData::CollectHeroesEventData(const EventSource& event)
    : EventData(event),
      MilestonesData(std::make_shared<CollectHeroesEventMilestonesData>(event)),
      HomeBadgeData(std::make_shared<EventHomeBadgeData>(
          event, EventHomeBadgeData::MakeConfig(this, &CollectHeroesEventData::Badge))) {}

CollectBadgeConfig CollectHeroesEventData::Badge() const {
  // Built anew on each call, because it is moved into the config and couldn't be used a second
  // time.
  Ostrel::Core::EventsContainer events;
  events.Subscribe(Root().PlayerMilestones().DataUpdatedEvent, true);
  events.Subscribe(Root().EventsProgressCache().DataUpdatedEvent, true);
  events.Subscribe(Root().EventsCache().DataUpdatedEvent, true);
  return {.Events = std::move(events),
          .DoneDelegate = {MilestonesData.get(),
                           &CollectHeroesEventMilestonesData::IsAnyMilestoneReadyToClaim}};
}

}  // namespace Brannick::Model
