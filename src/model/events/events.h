#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "data/root/data_cache.h"
#include "model/events/event_data.h"

namespace Brannick::Model {

class SummonEventData;

// An event that runs for a limited time. A default-constructed object stands for an event that has
// ended. It has no data, but the caller can set its HeaderId.
class PlayerEvent final {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticEventEntity& row);

  uint64_t HeaderId = 0;
  std::optional<int64_t> CustomEndTs;  // replaces the event's own end

  // Null if the object was default-constructed.
  const std::shared_ptr<EventData>& Data() const { return _data; }
  template <class Component>
  std::shared_ptr<Component> GetComponent() const {
    if (!_data) return nullptr;
    for (const auto& component : _data->GetComponents()) {
      if (auto found = std::dynamic_pointer_cast<Component>(component)) return found;
    }
    return nullptr;
  }

  uint64_t Id() const { return _row.Id(); }
  uint64_t BannerId() const { return _row.BannerId(); }
  uint64_t BackgroundId() const { return _row.BackgroundId(); }
  bool IsNewbie() const { return _row.NewbieFixedOrder() != 0; }
  // Whether the player takes part in the event.
  bool HaveReference() const { return _data && _data->Progress(); }
  int64_t StartTs() const { return _data ? _data->StartTs() : 0; }
  int64_t EndTs() const { return CustomEndTs ? *CustomEndTs : _data ? _data->EndTs() : 0; }
  // Returns true if `clock` is null.
  bool IsActive(ITimestampProvider* clock) const;

 private:
  Tables::StaticEventEntity _row;
  std::shared_ptr<EventData> _data;
};

// Returns the event's data, or null if the event is null or of another kind.
template <class Kind>
std::shared_ptr<Kind> DataOf(const std::shared_ptr<PlayerEvent>& event) {
  return event ? std::dynamic_pointer_cast<Kind>(event->Data()) : nullptr;
}

// All events. If the game's settings disable events, the functions below return none. Without a
// clock, all events count as active.
class EventsCache final : public Data::ArrayDataCache<Tables::StaticEvents, PlayerEvent,
                                                      &Tables::StaticEventEntity::Id> {
 public:
  using Event = std::shared_ptr<PlayerEvent>;
  using List = std::vector<Event>;

  explicit EventsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null if there is none.
  Event GetEvent(uint64_t eventId);
  // The active events in which the player takes part.
  List GetAllActive(ITimestampProvider* clock);
  // The active events with a welcome popup for which the player's campaign level is still too low.
  // None if `clock` is null.
  List GetActiveAndLockedEvents(ITimestampProvider* clock);
  bool IsNewbieEventActive(ITimestampProvider* clock);
  // The events on the home screen. While an event for new players is active, all others are hidden.
  List GetAllEventsToShow(ITimestampProvider* clock);
  // The active events in which the player can take part, but for which the server hasn't sent a
  // record yet.
  List GetAllActiveWithoutReference(ITimestampProvider* clock, bool includeNewbieEvents);
  // Null if no event is active.
  Event GetEventThatWillBeOverSoon(ITimestampProvider* clock);
  // The event for which these summons count, or null.
  std::shared_ptr<SummonEventData> GetSummonEvent(uint16_t summonId, ITimestampProvider* clock);

 private:
  // Returns the events that pass the test, in the order in which their ids first appeared.
  template <class Test>
  List Select(const Test& test);
};

}  // namespace Brannick::Model
