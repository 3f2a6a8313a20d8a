/*
 * Turns a row of the event table and a round length in days into numbered rounds with their own
 * ids and times. UpdateEventTable writes such rounds into the table for clients, and FindEvent
 * works the other way, from an id back to the row and times. Both use StartOf, so they agree on
 * when a round starts.
 */
#include "server/event_calendar.h"

#include <algorithm>

#include "data/tables/static/events_generated.h"
#include "server/calendar.h"

namespace Brannick::Server {
namespace {

// A round's id is its number times this, plus the event's id, which must stay below 1000: round 20
// of event 5 is 20005.
constexpr std::uint64_t kIdsOfRound = 1000;

const Schema::EventRoundT* RoundsOf(const World& world, std::uint64_t kind) {
  return FindRecord(world.OwnData.EventRounds,
                    [&](const auto& each) { return each.Event == kind; });
}

std::int64_t StartOf(const Schema::EventRoundT& rounds, std::uint64_t number) {
  return (static_cast<std::int64_t>(number) * rounds.Days + rounds.FirstDay) * kDay;
}

// Inverse of StartOf. With FirstDay 1 and Days 3, day 62 gives (62 - 1) / 3 = 20, and round 20
// starts on day 61. Days must not be 0, which callers check first.
std::uint64_t NumberAt(const Schema::EventRoundT& rounds, std::int64_t now) {
  return static_cast<std::uint64_t>((DayNumber(now) - rounds.FirstDay) / rounds.Days);
}

}  // namespace

std::optional<EventRound> FindEvent(const World& world, std::uint64_t eventId) {
  const std::uint64_t kind = eventId % kIdsOfRound;
  const auto* const rounds = RoundsOf(world, kind);
  if (const auto row = FindById(world.Events, kind); row && rounds && rounds->Days != 0) {
    const std::int64_t start = StartOf(*rounds, eventId / kIdsOfRound);
    return EventRound{*row, start, start + rounds->Days * kDay, rounds->BestScore};
  }
  // Events without repeating rounds keep their plain id, so it is looked up whole.
  const auto row = FindById(world.Data.Get<Tables::StaticEvents>(), eventId);
  if (!row) return std::nullopt;
  return EventRound{*row, row->StartTs(), row->EndTs(), rounds ? rounds->BestScore : 0};
}

std::optional<EventRound> FindEvent(const World& world, const Records::PlayerEventRefT& record) {
  auto round = FindEvent(world, record.EventId);
  if (round && round->Row.NewbieFixedOrder() != 0) {
    constexpr std::int64_t kHour = 60 * 60;
    round->StartTs = record.StartedTs;
    // The player's time may be cut short, but never runs past the end of the round.
    round->EndTs = std::min(round->EndTs, record.StartedTs + round->Row.Duration() * kHour);
  }
  return round;
}

void UpdateEventTable(World& world) {
  const std::int64_t now = world.Now();
  // Rounds change only at the start of a day, so one rebuild a day is enough.
  if (DayNumber(now) == world.EventTableDay) return;
  world.EventTableDay = DayNumber(now);
  Records::StaticEventsT events;
  // Starts from the unchanged table, not from the one written below, whose ids already contain
  // round numbers.
  const auto& bytes = world.Events.ByteBuffer();
  flatbuffers::GetRoot<Records::StaticEvents>(bytes.data())->UnPackTo(&events);
  std::vector<std::unique_ptr<Records::StaticEventEntityT>> rows;
  for (const auto& row : events.Collection) {
    const auto* const rounds = RoundsOf(world, row->Id);
    if (!rounds || rounds->Days == 0) {
      rows.push_back(std::make_unique<Records::StaticEventEntityT>(*row));
      continue;
    }
    const std::uint64_t current = NumberAt(*rounds, now);
    for (const std::uint64_t number : {current, current + 1}) {
      auto round = std::make_unique<Records::StaticEventEntityT>(*row);
      round->Id = number * kIdsOfRound + row->Id;
      round->StartTs = StartOf(*rounds, number);
      round->EndTs = round->StartTs + rounds->Days * kDay;
      rows.push_back(std::move(round));
    }
  }
  events.Collection = std::move(rows);
  flatbuffers::FlatBufferBuilder builder;
  builder.Finish(Records::StaticEvents::Pack(builder, &events));
  const auto span = builder.GetBufferSpan();
  world.Data.Replace("StaticEvents", Bytes(span.begin(), span.end()));
}

}  // namespace Brannick::Server
