#pragma once

#include <cstdint>
#include <optional>

#include "server/world.h"

// Events begin anew every few days, each time under another id. The rows of the sample game say
// what they are, and `EventRounds` how long each takes.
namespace Brannick::Server {

struct EventRound {
  Tables::StaticEventEntity Row;  // but for its id and its times
  std::int64_t StartTs = 0;
  std::int64_t EndTs = 0;
  std::uint64_t BestScore = 0;  // of the others, at its end

  bool IsOpen(std::int64_t now) const { return StartTs <= now && now < EndTs; }
};

// Also one that is long over.
std::optional<EventRound> FindEvent(const World& world, std::uint64_t eventId);

// With the player's own times: those for new players last so many hours from the moment on at which
// he began.
std::optional<EventRound> FindEvent(const World& world, const Records::PlayerEventRefT& record);

// The table that clients get has the rounds of now and the next ones. Call it before each request.
void UpdateEventTable(World& world);

}  // namespace Brannick::Server
