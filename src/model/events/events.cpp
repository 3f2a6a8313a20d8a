/*
 * Decides which limited-time events are running, joined, locked or shown to the player. The list
 * queries go through Select, which applies the settings switch before any event is tested, and
 * they differ in how they combine time, progress and level requirements. GetAllEventsToShow merges
 * two of these lists, and GetSummonEvent searches the merged result.
 */
#include "model/events/events.h"

#include <algorithm>

#include "data/tables/static/game_settings.h"
#include "model/events/summon_event.h"

namespace Brannick::Model {
namespace {

const Data::RegisteredObject<EventsCache> registered;

}  // namespace

// CustomEndTs is left alone, so it still replaces the end after an update. Callers that hold the
// previous data keep that old object.
void PlayerEvent::UpdateData(Data::DataRoot& dataRoot, const Tables::StaticEventEntity& row) {
  _row = row;
  HeaderId = row.HeaderId();
  _data = EventData::Create({&dataRoot, row});
}

bool PlayerEvent::IsActive(ITimestampProvider* clock) const {
  if (!clock) return true;
  const int64_t now = clock->GetTimeSeconds();
  // The end is exclusive: an event from 100 to 200 is active from 100 to 199. Without data or a
  // custom end both bounds are 0, so no time qualifies.
  return StartTs() <= now && now < EndTs();
}

template <class Test>
EventsCache::List EventsCache::Select(const Test& test) {
  List selected;
  if (_dataRoot.GameSettings().EventsEnabled() == 0) return selected;
  for (const auto& [id, event] : Data())
    if (test(*event)) selected.push_back(event);
  return selected;
}

EventsCache::Event EventsCache::GetEvent(uint64_t eventId) {
  return _dataRoot.GameSettings().EventsEnabled() == 0 ? nullptr : Find(eventId);
}

EventsCache::List EventsCache::GetAllActive(ITimestampProvider* clock) {
  return Select(
      [&](const PlayerEvent& event) { return event.HaveReference() && event.IsActive(clock); });
}

EventsCache::List EventsCache::GetActiveAndLockedEvents(ITimestampProvider* clock) {
  if (!clock) return {};
  return Select([&](const PlayerEvent& event) {
    const EventData& data = *event.Data();
    // Failing only the minimum means that the player can still grow into the event.
    return data.HasWelcomePopup() && event.IsActive(clock) && !data.IsMeetMinRequirements() &&
           data.IsMeetMaxRequirements();
  });
}

bool EventsCache::IsNewbieEventActive(ITimestampProvider* clock) {
  return std::ranges::any_of(GetAllActive(clock),
                             [](const Event& event) { return event->IsNewbie(); });
}

EventsCache::List EventsCache::GetAllEventsToShow(ITimestampProvider* clock) {
  List events = GetAllActive(clock);
  // This is determined before the locked events are added, so a locked newbie event alone doesn't
  // hide the others.
  const bool isForNewbies =
      std::ranges::any_of(events, [](const Event& event) { return event->IsNewbie(); });
  for (const Event& event : GetActiveAndLockedEvents(clock)) {
    // An event can be both joined and locked. Both lists share the cache's pointers, so comparing
    // pointers finds the duplicate.
    if (std::ranges::find(events, event) == events.end()) events.push_back(event);
  }
  if (isForNewbies) std::erase_if(events, [](const Event& event) { return !event->IsNewbie(); });
  return events;
}

EventsCache::List EventsCache::GetAllActiveWithoutReference(ITimestampProvider* clock,
                                                            bool includeNewbieEvents) {
  return Select([&](const PlayerEvent& event) {
    return (includeNewbieEvents || !event.IsNewbie()) && event.IsActive(clock) &&
           !event.HaveReference() && event.Data()->IsMeetRequirements();
  });
}

EventsCache::Event EventsCache::GetEventThatWillBeOverSoon(ITimestampProvider* clock) {
  const List active = GetAllActive(clock);
  // If several events end at the same time, the first in the list wins.
  const auto first =
      std::ranges::min_element(active, {}, [](const Event& event) { return event->EndTs(); });
  return first == active.end() ? nullptr : *first;
}

std::shared_ptr<SummonEventData> EventsCache::GetSummonEvent(uint16_t summonId,
                                                             ITimestampProvider* clock) {
  for (const Event& event : GetAllEventsToShow(clock)) {
    auto data = std::dynamic_pointer_cast<SummonEventData>(event->Data());
    // The shown events include locked ones that the player may not have joined, hence the check
    // for a reference.
    if (data && data->SummonId() == summonId && event->HaveReference()) return data;
  }
  return nullptr;
}

}  // namespace Brannick::Model
