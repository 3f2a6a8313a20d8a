#pragma once

#include <cstdint>
#include <optional>

#include "server/world.h"

// Events start again every few days, each time as a new round with another id. The sample game's
// table of events describes them, and `EventRounds` says how long their rounds last.
namespace Brannick::Server {

struct EventRound {
  // Describes the event. All rounds share this row, so its id and times may differ from those of
  // the round.
  Tables::StaticEventEntity Row;
  std::int64_t StartTs = 0;
  std::int64_t EndTs = 0;
  std::uint64_t BestScore = 0;  // of the made-up players, at the end of the round

  bool IsOpen(std::int64_t now) const { return StartTs <= now && now < EndTs; }
};

// Also finds rounds that ended long ago.
std::optional<EventRound> FindEvent(const World& world, std::uint64_t eventId);

// Returns the round with the player's own times: an event for new players starts when the player
// joins it, and lasts a fixed number of hours.
std::optional<EventRound> FindEvent(const World& world, const Records::PlayerEventRefT& record);

// Puts the current and the next round of each event into the table that clients get. Call this
// before each request.
void UpdateEventTable(World& world);

}  // namespace Brannick::Server
