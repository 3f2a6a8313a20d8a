#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "data/root/data_cache.h"
#include "model/events/event_data.h"

namespace Brannick::Model {

class SummonEventData;

// An event that runs for a limited time, as long as the game knows it. One that was made from
// nothing shows a header, and is over.
class PlayerEvent final {
 public:
  void UpdateData(Data::DataRoot& dataRoot, const Tables::StaticEventEntity& row);

  uint64_t HeaderId = 0;
  std::optional<int64_t> CustomEndTs;  // counts in place of the event's own

  // Null for one that was made from nothing.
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
  // Whether the player takes part.
  bool HaveReference() const { return _data && _data->Progress(); }
  int64_t StartTs() const { return _data ? _data->StartTs() : 0; }
  int64_t EndTs() const { return CustomEndTs ? *CustomEndTs : _data ? _data->EndTs() : 0; }
  // Always without a clock.
  bool IsActive(ITimestampProvider* clock) const;

 private:
  Tables::StaticEventEntity _row;
  std::shared_ptr<EventData> _data;
};

// The event's own data; null for another kind of event, and for none.
template <class Kind>
std::shared_ptr<Kind> DataOf(const std::shared_ptr<PlayerEvent>& event) {
  return event ? std::dynamic_pointer_cast<Kind>(event->Data()) : nullptr;
}

// All events. The game's settings can switch them off: then there is none. Clocks may be null, and
// then nothing is over.
class EventsCache final : public Data::ArrayDataCache<Tables::StaticEvents, PlayerEvent,
                                                      &Tables::StaticEventEntity::Id> {
 public:
  using Event = std::shared_ptr<PlayerEvent>;
  using List = std::vector<Event>;

  explicit EventsCache(Data::DataRoot& dataRoot) : ArrayDataCache(dataRoot) {}

  // Null when there is none.
  Event GetEvent(uint64_t eventId);
  // Those in which the player takes part.
  List GetAllActive(ITimestampProvider* clock);
  // Those that welcome the player before he may take part. None without a clock.
  List GetActiveAndLockedEvents(ITimestampProvider* clock);
  bool IsNewbieEventActive(ITimestampProvider* clock);
  // What the home screen lists. As long as there is an event for new players, there is no other.
  List GetAllEventsToShow(ITimestampProvider* clock);
  // Those in which the player may take part, but doesn't: the server has not told yet.
  List GetAllActiveWithoutReference(ITimestampProvider* clock, bool includeNewbieEvents);
  // Null when none is active.
  Event GetEventThatWillBeOverSoon(ITimestampProvider* clock);
  // The event that counts these summons; null when there is none.
  std::shared_ptr<SummonEventData> GetSummonEvent(uint16_t summonId, ITimestampProvider* clock);

 private:
  // In the order of the table, where each round takes the place of the last one.
  template <class Test>
  List Select(const Test& test);
};

}  // namespace Brannick::Model
